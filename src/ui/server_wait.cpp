#include "ui/server_wait.h"

#include "engine/core/log.h"
#include "net/network_manager.h"

COMPONENT(UIServerWait, Component)

void UIServerWait::Show(SceneObject& spinner, const Thing& whoWaits, bool on) {
  if (on) spinner.setActive(true);  // the component may be made only now
  auto* wait = spinner.get<UIServerWait>();
  if (!wait) {
    if (on) throw std::runtime_error(str(spinner.path(), " is no server-spinner"));
    return;
  }
  wait->_waiting.set(whoWaits, on);
  spinner.setActive(wait->_waiting);
}
void UIServerWait::onCreate() {
  NetworkManager::Get().OnDisconnect.on(this, [this] { object->setActive(false); });
}
void UIServerWait::onFrame() {
  if (!_waiting) object->setActive(false);
}
