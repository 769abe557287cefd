#include "engine/core/object.h"
#include "net/network_manager.h"

namespace {
// Stands on what shows that an answer is awaited: a lost link brings none.
struct UIServerWait : Component {
  void onCreate() override {
    NetworkManager::Get().OnDisconnect.on(this, [this] { object->setActive(false); });
  }
};
COMPONENT(UIServerWait, Component)
}  // namespace
