#include "map/doors.h"

#include "character/character_manager.h"
#include "combat/auto_attack_proc.h"
#include "data/utilities.h"
#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "map/rest_spot.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "ui/manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

CONTENT_COMPONENT(AI_SimpleDoor, Component, _audioClipEvent, _openAudioClip, ToRotate, _distance, _speed)
CONTENT_COMPONENT(AI_GateDoor, Component, Renderer, ToMove, _distance, _speed, _translateX)
CONTENT_COMPONENT(AI_AnimatedGate, Component, _audioClipEvent, _animator, _openAudioClip, _closeAudioClip, _distance)
CONTENT_COMPONENT(AI_Rest, Component, Type, _collider)

static f32 distanceOnGround(const Component& c, f32 x, f32 z) { return WorldData::Distance2(c.object->position(), {x, 0, z}); }
template <class Door>
static void followPlayer(Door* d) {
  the<WorldManager>().OnUpdateCoordinate.on(d, &Door::HandleUpdatePosition);
}

// ---- swinging -----------------------------------------------------------------------------------------------------
void AI_SimpleDoor::onCreate() {
  Init();
  followPlayer(this);
}
void AI_SimpleDoor::Init() {
  if (!ToRotate) ToRotate = object;
  _closed = _rotation = ToRotate->localRotation();
  _closedEuler = eulerOf(_closed);
  _currentAction = Action::Closed;
}
f32 AI_SimpleDoor::RotateY() const {
  f32 yaw = eulerOf(object->localRotation()).y;
  if (yaw < 0) yaw += 360;
  return yaw > 0 && yaw <= 180 ? 90 : -90;
}
void AI_SimpleDoor::HandleUpdatePosition(f32 x, f32 z) {
  if (!object->activeInHierarchy()) return;
  bool near = distanceOnGround(*this, x, z) <= _distance;
  if (near && _currentAction == Action::Closed) {
    Init();  // it may have been placed since
    _currentAction = Action::Opening;
    _rotation = euler(RotateY(), _closedEuler.x, _closedEuler.z);
    _audioClipEvent->RaiseEvent(_openAudioClip);
  } else if (!near && _currentAction == Action::Opened) {
    _currentAction = Action::Closing;
    _rotation = _closed;
  }
}
void AI_SimpleDoor::onFrame() {
  if (_currentAction != Action::Opening && _currentAction != Action::Closing) return;
  Quat now = ToRotate->localRotation(), to = _rotation;
  constexpr f32 kThere = 0.99999f;  // roundings keep it from ever being exactly 1
  if (std::abs(now.x * to.x + now.y * to.y + now.z * to.z + now.w * to.w) < kThere)
    return ToRotate->setLocalRotation(slerp(now, to, f32(Time::delta()) * _speed));
  ToRotate->setLocalRotation(to);
  _currentAction = _currentAction == Action::Opening ? Action::Opened : Action::Closed;
}

// ---- sliding ------------------------------------------------------------------------------------------------------
void AI_GateDoor::onCreate() {
  if (!Renderer) Renderer = object->inside<MeshRenderer>(true);
  Init();
  followPlayer(this);
}
void AI_GateDoor::Init() { _closed = _need = ToMove->localPosition(); }
void AI_GateDoor::onEnable() { ObjectUtil::SetStatic(object, false); }
bool AI_GateDoor::IsIn(f32 x, f32 z, f32 distance) const {
  if (!Renderer) return false;
  Box3 b = Renderer->bounds();
  return WorldData::Distance2(b.max, {x, 0, z}) <= distance || WorldData::Distance2(b.min, {x, 0, z}) <= distance;
}
void AI_GateDoor::HandleUpdatePosition(f32 x, f32 z) { _need.x = _closed.x - (IsIn(x, z, _distance) ? _translateX : 0); }
void AI_GateDoor::onFrame() {
  if (Vec3 at = ToMove->localPosition(); at != _need)
    ToMove->setLocalPosition(moveTowards(at, _need, f32(Time::delta()) * _speed));
}

// ---- animated -----------------------------------------------------------------------------------------------------
static const struct {
  i32 Open = stateHash("Open"), Close = stateHash("Close");
} AIGateAnimation;

void AI_AnimatedGate::onCreate() { followPlayer(this); }
void AI_AnimatedGate::onEnable() { _animator->restart(AIGateAnimation.Close); }
void AI_AnimatedGate::HandleUpdatePosition(f32 x, f32 z) { distanceOnGround(*this, x, z) <= _distance ? Open() : Close(); }
void AI_AnimatedGate::Open() {
  if (!std::exchange(_closed, false)) return;
  _animator->restart(AIGateAnimation.Open);
  _audioClipEvent->RaiseEvent(_openAudioClip);
}
void AI_AnimatedGate::Close() {
  if (std::exchange(_closed, true)) return;
  _animator->restart(AIGateAnimation.Close);
  _audioClipEvent->RaiseEvent(_closeAudioClip);
}

// ---- rest spots ---------------------------------------------------------------------------------------------------
void AI_Rest::onCreate() { _collider->onClick.on(this, &AI_Rest::OnClick); }
void AI_Rest::OnClick() {
  WorldPlayer* me = ViewportManager::GetPlayerMine();
  if (!UIManager::IsAllowedToClickObject() || !me || !me->IsLive || the<CharacterManager>().IsTeleporting || me->IsMount())
    return;
  if (WorldData::Distance2(me->Position(), object->position()) <= 0) return ViewportManager::OnClickRest(this);
  AutoAttackProc::BeingFollowRest(this, object, 0, false);
}
