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
    if (auto* above = _panel->active() && !_home ? Next(canvas) : nullptr) {  // over large windows, too
      _home = canvas;
      _piece = piece;
      piece->setParent(above, true);
    }
    UIUtility::BringToFront(piece);
  }
  void onLateFrame() override {  // whoever closed it
    if (!_home || _panel->active()) return;
    if (_piece) _piece->setParent(_home.get(), true);
    _home = {};
  }

 private:
  static SceneObject* Next(const SceneObject* canvas) {  // that of the windows
    if (!canvas || !canvas->parent()) return nullptr;
    auto& all = canvas->parent()->children();
    auto next = std::find_if(std::ranges::find(all, canvas), all.end(),
                             [&](auto* o) { return o != canvas && o->template get<Canvas>(); });
    return next == all.end() ? nullptr : *next;
  }
  Ref<SceneObject> _home, _piece;  // while it is unfolded: the canvas where its row belongs, and that row
};
COMPONENT(UIHudPanel, Component, _panel, Toggle)

struct UIHudEntry : Component {  // its press closes the panel
  Need<Button> _button;
  bool _staysOpen = false;  // it does not: what it shows stands beside it
  void onCreate() override {
    _button->onClick.on(this, [this] {
      if (auto* panel = object->above<UIHudPanel>(); panel && !_staysOpen) panel->Close();
    });
  }
};
COMPONENT(UIHudEntry, Component, _button, _staysOpen)
}  // namespace
