// Says that the link was lost while the client brings the player back, and lets the player give up.
#include "login/reconnect.h"
#include "engine/ui/control.h"
#include "ui/manager.h"

namespace {
struct UIReconnect : Component {
  Need<UIWindow> _window;
  Need<Button> _closeButton;
  Need<Reconnect> _reconnect;

  void onCreate() override {
    _closeButton->onClick.on(this, [this] { _reconnect->Cancel(); });
    _reconnect->OnShow.on(this, [this](bool on) {
      if (auto* ui = UIManager::Instance()) on ? ui->DisableInput(this) : ui->EnableInput(this);
      _window->Toggle(on);
    });
  }
};
COMPONENT(UIReconnect, Component, _window, _closeButton, _reconnect)
}  // namespace
