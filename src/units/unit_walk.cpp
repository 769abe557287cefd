#include "app/audio_manager.h"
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
  if (IsMe()) ToPlayer()->SendStopMotion();
  if (IsMe() && !isTold) TriggerOnChangeCoordinate();
  if (steps) steps->EndMovementSound();
}

void WorldUnit::UpdateMovement() {
  auto isThere = [this] {
    Vec3 way = MovementTarget - Position();
    return dot(way, way) < 1e-10f;
  };
  if (!IsLive || (IsMe() && WorldManager::IsLoading())) return SetMoving(false);
  if (IsTranslated || !_isLoopAnimation || IsImmobilized()) return;  // then no step could be told either
  for (f32 way = f32(Time::delta()) * _movementSpeed;;) {            // what is left at a point leads on to the next
    if (isThere()) {
      if (IsUsingPath) TriggerOnChangeCoordinate();
      if (!IsMove) return;
      if (PathList.empty()) {
        if (!IsMe() || IsUsingPath || !StickController::IsMoving()) SetMoving(false);
        return;
      }
      MovementTarget = WorldManager::GetHeight(PathList.front());
      PathList.erase(PathList.begin());
      if (!isThere()) LookAt(MovementTarget.x, MovementTarget.z, true);
      if (IsMe()) ToPlayer()->SendWalk(MovementTarget);
    }
    const Vec3 from = Position();
    object->setPosition(moveTowards(from, MovementTarget, way));
    if (!isThere()) return;
    way = std::max(way - distance(from, Position()), 0.f);
  }
}
