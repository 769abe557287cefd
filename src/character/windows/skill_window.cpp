// The window around the list of skills and the trees: it opens on the list.
#include "ui/help.h"
#include "ui/tab.h"

namespace {
struct UISkillWindow : Component {
  Need<UIWindow> _window;
  Need<UIHelp> _help;
  std::vector<Ref<UITab>> _pages;

  void onCreate() override {
    for (i32 part = 1; auto& page : _pages)
      page->onValueChanged.on(this, [this, part = part++](bool on) {
        if (on) _help->SetPartID(part);
      });
    _help->SetPartID(1);
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) _pages.at(0)->Activate();  // whoever wants another page turns to it next
    });
  }
};
COMPONENT(UISkillWindow, Component, _window, _help, _pages)
}  // namespace
