// The raised bridge before the Ember Gate: it falls when its guards are defeated, and lies in the road from then on.
#include "engine/core/clock.h"
#include "events/redspire.h"

namespace {
struct AI_RedspireBridge : Component {
  Vec3 _rotation{90, 180, 0};  // once it has fallen
  f32 _rotationSpeed = 2;      // seconds that it takes
  f32 _removeTime = 1;         // seconds until the road takes its place
  Ref<SceneObject> _renderer;

  void onCreate() override {
    _raised = object->localRotation();
    auto* arena = Redspire::Instance();
    if (!arena) return;
    arena->OnBridgeFall.on(this, [this] { _fall = start(FallC()); });
    arena->OnState.on(this, [this, arena] {
      if (!_fall.running() && arena->State != ArenaState::PLAYEND) Refresh();  // it lies there until the next round
    });
  }
  void onEnable() override { Refresh(); }
  void onDisable() override { stopRoutines(); }  // its part of the map is far away

 private:
  void Refresh() {
    auto* arena = Redspire::Instance();
    const bool isRaised = !arena || arena->State != ArenaState::PLAYING || arena->SubState <= Redspire::MONSTER_KILL;
    if (isRaised) object->setLocalRotation(_raised);
    Show(isRaised);
  }
  void Show(bool on) {
    if (_renderer) _renderer->setActive(on);
  }
  Routine FallC() {
    const Quat from = object->localRotation(), to = euler(_rotation.y, _rotation.x, _rotation.z);
    for (f32 left = _rotationSpeed; left > 0;) {
      left -= f32(Time::delta());
      object->setLocalRotation(slerp(from, to, 1 - std::max(left, 0.f) / _rotationSpeed));
      co_await nextFrame();
    }
    co_await seconds(_removeTime);
    Show(false);
  }
  Quat _raised;
  RoutineHandle _fall;
};
CONTENT_COMPONENT(AI_RedspireBridge, Component, _rotation, _rotationSpeed, _removeTime, _renderer)
}  // namespace
