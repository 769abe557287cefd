// Whom the local player has chosen, and whom it might.
#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "combat/battle_rules.h"
#include "combat/skill_rules.h"
#include "engine/physics/colliders.h"
#include "map/rest_spot.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/npc_manager.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

void ViewportManager::SetTarget(u32 index) {
  u32 old = std::exchange(self()._target, index);
  self().OnTarget.raise(index);
  if (old != index) {
    if (auto* unit = FindUnit(old)) unit->DestroyTargetMark();
    if (auto* unit = FindUnit(index)) unit->CreateTargetMark();
  }
  if (index == kNone) self()._isManualTarget = false;
}
void ViewportManager::RemoveTarget(u32 index) {
  if (index != kNone && Target() == index) SetTarget(kNone);
}

WorldUnit* ViewportManager::FindUnitAt(const Ray& ray) {
  auto hit = the<Colliders>().nearest(ray);
  auto* unit = hit ? hit->collider->object->above<WorldUnit>() : nullptr;
  return unit && unit->IsLive && !unit->IsMe() ? unit : nullptr;
}

// ---- people to talk to
static void talkTo(WorldPlayer& me, WorldCreature& npc) {
  the<PlayerIntent>().Stop();
  me.SetDirection(npc.Position(), false);
  NpcManager::NpcTalk(&npc);
}
static constexpr i32 kTalk = 2;  // tiles
bool ViewportManager::IsOutOfEarshot(const WorldUnit& npc) {
  auto* me = GetPlayerMine();
  return me && WorldData::DistanceToInt(me->Position(), npc.Position()) > kTalk && WorldManager::IsWall(me, &npc);
}
void ViewportManager::ClickOnTarget(ObjectBase* clicked) {
  auto* me = GetPlayerMine();
  auto* npc = clicked && clicked->Type == WorldObjectType::NPC ? clicked->ToCreature() : nullptr;
  if (!me || !me->IsLive || !npc || IsOutOfEarshot(*npc)) return;
  i32 far = WorldData::DistanceToInt(me->Position(), npc->Position());
  if (far >= kTalk && !WorldManager::IsWall(me, npc)) {
    AutoAttackProc::BeingFollowNPC(npc->ID, npc->object, 1);
    return;
  }
  talkTo(*me, *npc);
}
void ViewportManager::NpcTalk(u32 index) {
  auto* me = GetPlayerMine();
  auto* npc = FindCreature(index);
  if (me && me->IsLive && npc && npc->Type == WorldObjectType::NPC) talkTo(*me, *npc);
}

void ViewportManager::OnClickRest(AI_Rest* rest) {
  auto* me = GetPlayerMine();
  if (!rest || !me || !me->IsLive || the<CharacterManager>().IsTeleporting) return;
  the<PlayerIntent>().Stop();
  me->SetState(u8(ActionID::Rest1 + u16(rest->Type)));
  if (rest->Type == RestType::SitChair || rest->Type == RestType::Lean)
    me->SetDirection(yawOf(rest->object->rotation() * Vec3{0, 0, 1}), false);
  me->PlayIdle();
  auto plays = [me](i32 first, i32 last) { return me->CurrentAction >= first && me->CurrentAction <= last; };
  if (plays(325, 332) || plays(389, 392)) SendAction(me->State, me->LootAtDirection);  // others see the same pose
}

// ---- whom to attack
static bool isMonster(WorldUnit& unit) {
  auto* creature = unit.ToCreature();
  return creature && !creature->IsSummoned && creature->Type == WorldObjectType::Creature;
}
// Of all within reach the one with the lowest number; whom `numberOf` gives none is left out.
template <class F>
static WorldUnit* lowestOf(u16 skill, F numberOf) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return nullptr;
  auto& hunt = the<AutoAttack>();
  const bool hasPeace = BattleRules::HasPeace();
  f32 reach = hunt.IsAutoAttack ? f32(the<AttackManager>().GetAttackRange()) : INFINITY;
  WorldUnit* best = nullptr;
  f32 lowest = INFINITY;
  for (auto& [index, unit] : ViewportManager::Units()) {
    if (!unit || unit.get() == me || !unit->IsLive || !SkillRules::IsMarkedFor(skill, *unit)) continue;
    if (hunt.IsPassedOver(index) || (hasPeace && unit->IsSafe())) continue;
    f32 far = WorldData::DistanceFloor(me->Position(), unit->Position());
    std::optional<f32> number = far <= reach ? numberOf(*unit, far) : std::nullopt;
    if (!number || *number >= lowest || WorldManager::IsWall(me, unit.get())) continue;
    best = unit.get();
    lowest = *number;
  }
  return best;
}
WorldUnit* ViewportManager::GetNearestTarget(u16 skill) {
  return lowestOf(skill, [hunts = the<AutoAttack>().IsAutoAttack](WorldUnit& unit, f32 far) {
    bool allowed = unit.ToPlayer() ? !hunts && the<AttackManager>().IsAttackable(unit.ToPlayer()) : isMonster(unit);
    return allowed ? std::optional(far) : std::nullopt;
  });
}
WorldUnit* ViewportManager::GetLowestHPTarget(u16 skill) {
  return lowestOf(skill, [](WorldUnit& unit, f32) { return isMonster(unit) ? std::optional(f32(unit.HP)) : std::nullopt; });
}
void ViewportManager::GetMonstersNearMe(i32& around, i32& attacking) {
  auto* me = GetPlayerMine();
  if (!me) return;
  for (auto& [index, unit] : Units()) {
    if (!unit || !unit->IsLive || !isMonster(*unit)) continue;
    if (WorldData::DistanceFloor(me->Position(), unit->Position()) >= f32(the<AttackManager>().GetAttackRange())) continue;
    ++around;
    attacking += unit->LastTarget == me->ID;
  }
}
