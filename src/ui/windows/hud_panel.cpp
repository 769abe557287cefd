// A button of the upper row that unfolds others below it.
#include "engine/ui/control.h"
#include "ui/window.h"

namespace {
struct UIHudPanel : Component {
  Need<SceneObject> _panel;

  void onFirstFrame() override { Close(); }  // until then it was active, so that all in it listens
  void Close() { _panel->setActive(false); }
  void Toggle() {
    _panel->setActive(!_panel->active());
    SceneObject *canvas = UIUtility::CanvasAbove(object), *piece = object;
    while (piece->parent() && piece->parent() != canvas) piece = piece->parent();
    UIUtility::BringToFront(piece);
  }
};
COMPONENT(UIHudPanel, Component, _panel, Toggle)

struct UIHudEntry : Component {  // its press closes the panel
  Need<Button> _button;
  void onCreate() override {
    _button->onClick.on(this, [this] {
      if (auto* panel = object->above<UIHudPanel>()) panel->Close();
    });
  }
};
COMPONENT(UIHudEntry, Component, _button)
}  // namespace
