#include "app/audio_manager.h"
#include "combat/attack_manager.h"
#include "engine/core/clock.h"
#include "map/world_manager.h"
#include "units/controls.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

void WorldUnit::ClearPath() {
  PathList.clear();
  IsUsingPath = false;
}

bool WorldUnit::IsImmobilized() const {
  constexpr u16 buffs[] = {BuffID::Rooted, BuffID::Stun, BuffID::Restriction, BuffID::Sleep, BuffID::Binding};
  return std::ranges::any_of(buffs, [this](u16 b) { return HasBuff(b); });
}
bool WorldUnit::IsMoveAllowed() const { return IsLive && !IsTranslated && _isLoopAnimation && !IsImmobilized(); }

static PlayerSteps stepsOfMe() {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return {};
  return {true, me->IsSwiming(), me->IsFlying(), MovementSound(me->GetMovementSound())};
}
void WorldUnit::SetMoving(bool move) {
  if (IsMove == move || (move && !IsLive)) return;
  const bool isTold = IsUsingPath && PathList.empty() && length(MovementTarget - Position()) < 1e-5f;  // that it is here
  MovementTarget = Position();
  IsMove = move;
  if (!move) ClearPath();
  GoOn();
  auto* steps = IsMe() ? AudioManager::Instance() : nullptr;
  if (move) {
    if (steps) steps->BeginMovementSound(stepsOfMe);
    return;
  }
  _movementType = 0;
  if (IsMe()) ToPlayer()->SendStopMotion();
  if (IsMe() && !isTold) TriggerOnChangeCoordinate();
  if (steps) steps->EndMovementSound();
}

void WorldUnit::UpdateMovement() {
  auto isThere = [this] {
    Vec3 way = MovementTarget - Position();
    return dot(way, way) < 1e-10f;
  };
  bool stops = IsMe() && _movementType == 1 && the<AttackManager>().IsAttackButton();
  if (stops || WorldManager::IsLoading() || !IsLive) return SetMoving(false);
  if (IsTranslated || !_isLoopAnimation || IsImmobilized()) return;  // then no step could be told either
  if (isThere()) {
    if (IsUsingPath) TriggerOnChangeCoordinate();
    if (!PathList.empty()) {
      MovementTarget = WorldManager::GetHeight(PathList.front());
      PathList.erase(PathList.begin());
      if (!isThere()) LookAt(MovementTarget.x, MovementTarget.z, true);
      if (IsMe()) ToPlayer()->SendWalk(MovementTarget);
    } else if (!IsMe() || !StickController::IsMoving()) {
      return SetMoving(false);
    }
    if (isThere()) return;
  }
  object->setPosition(moveTowards(Position(), MovementTarget, f32(Time::delta()) * _movementSpeed));
}
