// Walking to what is out of reach, and acting there.
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "engine/core/lookup.h"
#include "events/pandora.h"
#include "map/rest_spot.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/controls.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

void AutoAttackProc::Follow(Errand errand, u32 index, SceneObject* target, f32 reach, bool skill) {
  if (!target) return;
  _errand = errand, _index = index, _goesOn = false;
  _rest = {};
  _walkingTo.reset();
  FollowingTarget = target;
  the<AttackManager>().AttackDistance = reach;
  the<AttackManager>().IsAttackSkill = skill;
}
void AutoAttackProc::BeingFollowTarget(u32 unit, SceneObject* o, f32 reach, bool skill) {
  Follow(Errand::Attack, unit, o, reach, skill);
}
void AutoAttackProc::Fight(WorldUnit& foe) {
  if (_goesOn && _index == foe.ID && FollowingTarget.get() == foe.object) return;
  Follow(Errand::Attack, foe.ID, foe.object, INFINITY, false);  // how near it has to be, the first try tells
  _goesOn = true;
}
void AutoAttackProc::BeingFollowMiningArea(u16 area, SceneObject* o, f32 reach, bool skill) {
  Follow(Errand::Mine, area, o, reach, skill);
}
void AutoAttackProc::BeingFollowItem(u32 item, SceneObject* o) { Follow(Errand::Loot, item, o, 1, false); }
void AutoAttackProc::BeingFollowNPC(u32 unit, SceneObject* o, f32 reach) { Follow(Errand::Talk, unit, o, reach, false); }
void AutoAttackProc::BeingFollowRest(AI_Rest* rest, SceneObject* o, f32 reach, bool skill) {
  if (!rest) return;
  Follow(Errand::Rest, 0, o, reach, skill);
  _rest = rest;
}

f32 AutoAttackProc::DistanceFor(Errand errand, Vec3 me, Vec3 goal) {
  switch (errand) {
    case Errand::Mine: return WorldData::Distance2(me, goal) - 1;  // from its edge
    case Errand::Talk: return f32(WorldData::DistanceToInt(me, goal));
    case Errand::Rest: return WorldData::Distance2(me, goal);
    default: return WorldData::DistanceFloor(me, goal);
  }
}

bool AutoAttackProc::IsOver(const SceneObject& target) const {
  if (_errand == Errand::Rest) return !target.activeInHierarchy();
  auto* unit = ViewportManager::FindUnit(_index);
  return _errand == Errand::Attack && !(unit && unit->IsLive);
}
void AutoAttackProc::FollowTarget() {
  auto* me = ViewportManager::GetPlayerMine();
  SceneObject* target = FollowingTarget.get();
  if (!me || !target || IsOver(*target)) return StopFollowing();
  auto& attack = the<AttackManager>();
  Vec3 goal = target->position();
  f32 distance = DistanceFor(_errand, me->Position(), goal);
  if (distance > attack.AttackDistance) return WalkTo(target, distance);
  if (_errand == Errand::Attack) Strike(*me, goal);
  else if (!me->IsMove) Arrive();
}

void AutoAttackProc::Strike(WorldPlayer& me, Vec3 goal) {
  auto& attack = the<AttackManager>();
  const Spawned foe = FollowingTarget;
  const bool goesOn = _goesOn && !the<AutoAttack>().IsAutoAttack;
  const bool acts = attack.ProcessAttack(_index, attack.IsAttackSkill, goal);  // when it acts, the way is over
  if (!goesOn) return;
  _goesOn = true;  // it may have begun anew, nearer
  if (acts) FollowingTarget = foe;
  else if (!me.IsMove && !attack.IsOpenTo(*ViewportManager::FindUnit(_index))) StopFollowing();
}

// Beside a tile where nobody can stand ways may end at its corner, and over corners no blow reaches.
static bool walkRoundCorner(WorldPlayer& me, Vec3 goal) {
  const Vec3 here = me.Position();
  for (Vec3 side : {Vec3{goal.x, 0, here.z}, Vec3{here.x, 0, goal.z}})
    if (WorldManager::IsWalkZone(side.x, side.z, 0) && me.FindPath(side, std::nullopt)) return true;
  return false;
}
void AutoAttackProc::WalkTo(SceneObject* target, f32 distance) {
  auto& me = *ViewportManager::GetPlayerMine();
  Vec3 goal = target->position();
  constexpr f32 kOnTheSpot = 0.5f;  // ways end in the middle of a tile, and none leads nearer within one
  if (_errand == Errand::Rest && !me.IsMove && (distance <= kOnTheSpot || me.IsSameCoordinate(goal)))
    the<AttackManager>().AttackDistance = distance;
  if ((me.IsMove && _walkingTo == goal) || !me.IsPathFindingEnabled()) return;
  Vec3 end = _errand == Errand::Mine ? moveTowards(me.Position(), {goal.x, me.Position().y, goal.z}, distance) : goal;
  _walkingTo = goal;
  const bool isOneOfMany = the<AutoAttack>().IsAutoAttack && isAnyOf(_errand, {Errand::Attack, Errand::Loot});
  constexpr i32 kDetour = 24;  // tiles
  if (me.FindPath(end, std::nullopt) && !(isOneOfMany && me.GetPathLenght() > kDetour)) return;
  constexpr f32 kCorner = 1.5f;
  if (isAnyOf(_errand, {Errand::Attack, Errand::Loot}) && distance < kCorner && walkRoundCorner(me, goal)) return;
  if (isOneOfMany) return GiveUp();
  _walkingTo.reset();          // it tries again
  constexpr f32 kEarshot = 2;  // whom no way leads nearer to, as behind a counter, is talked to from here
  if (_errand == Errand::Talk && distance <= kEarshot) the<AttackManager>().AttackDistance = kEarshot;
}

void AutoAttackProc::GiveUp() {
  ViewportManager::GetPlayerMine()->SetMoving(false);
  StopFollowing();
  if (_errand == Errand::Loot) return the<LootManager>().Deny(_index);
  the<AutoAttack>().PassOver(_index);
  ViewportManager::RemoveTarget(_index);
}

void AutoAttackProc::Arrive() {
  Errand errand = std::exchange(_errand, Errand::None);
  StopFollowing();  // the act may begin another way
  switch (errand) {
    case Errand::Mine: return the<PandoraManager>().RequestData(u16(_index));
    case Errand::Loot: return the<LootManager>().Loot(_index, false);
    case Errand::Talk: return ViewportManager::NpcTalk(_index);
    case Errand::Rest: return ViewportManager::OnClickRest(_rest.get());
    default: return;
  }
}
