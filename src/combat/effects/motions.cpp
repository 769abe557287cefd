// Idle motions of effects, and what they do to the camera.
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/object.h"
#include "units/viewport_manager.h"

namespace {
struct IdleMotion : Component {  // all of a kind move in step
  void StartEffect() { _runs = true; }
  void StopEffect() { _runs = false; }
  void onEnable() override { StartEffect(); }
  void onDisable() override { StopEffect(); }

 protected:
  bool _runs = false;
};
COMPONENT(IdleMotion, Component, StartEffect, StopEffect)

struct PingPong1DEffect : IdleMotion {  // turns to and fro
  f32 _angle = 60, _speed = 50;         // degrees, and degrees a second
  void onFrame() override {
    const f32 whole = 2 * _angle, gone = whole > 0 ? f32(std::fmod(Time::now() * _speed, f64(2 * whole))) : 0;
    if (_runs) object->setLocalRotation(euler(whole - std::abs(gone - whole) - _angle, 0, 0));
  }
};
CONTENT_COMPONENT(PingPong1DEffect, IdleMotion, _angle, _speed)

struct SinNoise1DEffect : IdleMotion {  // floats up and down
  f32 _heightScale = 0.05f, _xScale = 2;
  void onFrame() override {
    Vec3 at = object->localPosition();
    at.y = _heightScale * f32(std::sin(Time::now() * _xScale));
    if (_runs) object->setLocalPosition(at);
  }
};
CONTENT_COMPONENT(SinNoise1DEffect, IdleMotion, _heightScale, _xScale)

struct ShakeIt : Component {  // the ground, when the effect appears
  f32 Delay = 0, RepeatTime = 0;
  i32 RepeatCount = 0;  // 0: once
  void onEnable() override { start(ShakeC()); }
  void onDisable() override { stopRoutines(); }
  Routine ShakeC() {
    const f64 end = Time::now() + RepeatTime * f32(RepeatCount);
    if (Delay > 0) co_await seconds(Delay);
    if (RepeatCount <= 0) ViewportManager::ShakeCamera();
    for (; Time::now() < end; co_await seconds(RepeatTime)) ViewportManager::ShakeCamera();
  }
};
CONTENT_COMPONENT(ShakeIt, Component, Delay, RepeatTime, RepeatCount)

struct BeatIt : Component {
  void onEnable() override { ViewportManager::BeatCamera(false, false); }
};
CONTENT_COMPONENT(BeatIt, Component)
}  // namespace
