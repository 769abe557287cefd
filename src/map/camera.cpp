#include "map/camera.h"

#include "combat/attack_manager.h"
#include "data/settings.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"
#include "map/world_manager.h"
#include "ui/manager.h"
#include "units/controls.h"
#include "units/viewport_manager.h"

COMPONENT(MainCamera, Component, _camera)
COMPONENT(CameraFollow, Component)
COMPONENT(CameraZoom, Component, _camera, _overlayCameras, _zoomStateEvent, _minFOV, _maxFOV, _appliedZoom, _fovIncrease,
          _fovSpeed)
COMPONENT(CameraBeat, Component, _camera)
COMPONENT(CameraShake, Component, shakeMagnetude, shakeTime)

static constexpr f32 kUsualView = 25;  // degrees

void MainCamera::onCreate() {
  the<WorldManager>().OnSetBackgroundColor.on(this, [this](Color c) { _camera->background = c; });
}

void CameraFollow::onCreate() { the<ViewportManager>().OnCreateMe.on(this, &CameraFollow::HandleCreateTransform); }
void CameraFollow::onLateFrame() {
  if (!_follow) return;
  object->setLocalPosition(_follow->position() + kOffset);
  object->setLocalRotation(euler(-45, 45, 0));
}

// ---- zoom
void CameraZoom::onCreate() {
  _zoomEnabled = SettingsManager::GetBool(SettingId::ZoomEnabled);
  if (_zoomStateEvent)
    _zoomStateEvent->OnEventRaised.on(this, [this](bool on) {
      _zoomEnabled = on;
      if (!on) _camera->fieldOfView = _appliedZoom = kUsualView;
    });
  _camera->fieldOfView = kUsualView;
}
bool CameraZoom::IsPinch() {
  auto& touches = the<Input>().touches();
  return touches.size() == 2 && std::ranges::all_of(touches, [](const Touch& t) {
           return t.down && !the<Pointers>().overInterface(Pointers::kFingers + t.id);
         });
}
f32 CameraZoom::Gesture() {
  auto& in = the<Input>();
  auto& touches = in.touches();
  f32 before = std::exchange(_fingersApart, IsPinch() ? distance(touches[0].position, touches[1].position) : 0);
  if (_fingersApart > 0) return before > 0 ? (before > _fingersApart) - f32(before < _fingersApart) : 0;
  return (in.wheel().y < 0) - f32(in.wheel().y > 0);
}
void CameraZoom::onFrame() {
  if (!_zoomEnabled || !UIManager::IsAllowedToClickObject() || StickController::IsMoving() ||
      the<AttackManager>().IsAttackButton())
    return;
  f32 t = clamp01(_fovSpeed * f32(Time::delta())), s = t * t * (3 - 2 * t);
  _appliedZoom = std::clamp(_appliedZoom + _fovIncrease * s * Gesture(), _minFOV, _maxFOV);
  _camera->fieldOfView = mix(_camera->fieldOfView, _appliedZoom, s);
  for (auto& c : _overlayCameras)
    if (c && !c->orthographic) c->fieldOfView = _camera->fieldOfView;
}

// ---- what effects do to it
void ViewportManager::ShakeCamera() {
  if (self()._cameraShake) self()._cameraShake->Shake();
}
void ViewportManager::BeatCamera(bool continuous, bool cancel) {
  if (self()._cameraBeat) self()._cameraBeat->Beat(continuous, cancel);
}

void CameraBeat::onEnable() { the<ViewportManager>()._cameraBeat = this; }
void CameraBeat::onDisable() {
  auto& registered = the<ViewportManager>()._cameraBeat;
  if (registered.get() == this) registered = {};
  _isBeating = false;
}
void CameraBeat::Beat(bool continuous, bool cancel) {
  if (cancel) {
    _isBeating = false;
  } else if (!_isBeating) {
    _isBeating = true;
    _isContinuous = continuous;
    _routine.stop();  // a cancelled one may still be waiting
    _routine = start(BeatC());
  }
}
Routine CameraBeat::BeatC() {
  for (int k = 0; _isBeating && (k <= 7 || _isContinuous); ++k) {
    if (k > 0 && k % 4 == 0) {
      co_await seconds(1);
      continue;
    }
    _camera->fieldOfView += k % 2 ? -0.1f : 0.1f;
    co_await seconds(0.25);
  }
  _isBeating = false;
  _camera->fieldOfView = kUsualView;
}

void CameraShake::onEnable() { the<ViewportManager>()._cameraShake = this; }
void CameraShake::onDisable() {
  auto& registered = the<ViewportManager>()._cameraShake;
  if (registered.get() == this) registered = {};
}
void CameraShake::Shake() {
  object->setLocalPosition({});  // the jolts of many, one after the other, would carry the player out of the picture
  _until = Time::now() + shakeTime;
}
void CameraShake::onLateFrame() {  // its object stands at the rig's origin while nothing shakes
  if (_until == 0) return;
  if (Time::now() >= _until) {
    _until = 0;
    return object->setLocalPosition({});
  }
  constexpr f64 kStep = 0.005;  // seconds between two jolts; they add up
  Vec3 at = object->localPosition();
  auto jolt = [this] { return the<Chance>().between(-shakeMagnetude, shakeMagnetude); };
  for (i32 i = std::min(i32(Time::delta() / kStep), 20); i > 0; --i) at += {jolt(), jolt(), 0};
  object->setLocalPosition(at);
}
