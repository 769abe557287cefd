// A button of the HUD with a panel of more buttons below it: open until one of them is used, or somewhere else is touched.
#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer.h"

namespace {
struct UIHudMenu : Component {
  Need<SceneObject> _panel;

  void onCreate() override {
    std::vector<Button*> buttons;
    _panel->all(buttons, true);
    for (auto* b : buttons) b->onClick.on(this, [this] { _panel->setActive(false); });
  }
  void onFrame() override {
    const bool pressed = the<Input>().button(0) || !the<Input>().touches().empty();
    if (std::exchange(_pressed, pressed) || !pressed || !_panel->active()) return;
    auto* touched = the<Pointers>().hit(the<Pointers>().place());
    if (!touched || touched->above<UIHudMenu>() != this) _panel->setActive(false);
  }
  void Toggle() { _panel->setActive(!_panel->active()); }

 private:
  bool _pressed = false;
};
COMPONENT(UIHudMenu, Component, _panel, Toggle)
}  // namespace
