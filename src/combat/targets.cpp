// Whom the local player may attack, and whom it attacks without having chosen.
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/battle_rules.h"
#include "combat/skill_rules.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "social/party_manager.h"
#include "ui/keys.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

bool AttackManager::IsAttackable(const WorldPlayer* player) const {
  constexpr u8 kOutlaw = 5;  // from here on everybody may
  if (!player || player->IsPvP()) return true;
  if (WorldManager::World() == WorldData::kSinkingRing) return BattleRules::IsRingOpen();
  if (the<PartyManager>().IsPartyMember(player->ID)) return false;
  return player->PKLevel >= kOutlaw || IsPVP || Keys::IsHeld(KeyUse::Fight);
}
bool AttackManager::IsFoe(WorldUnit& unit) const {
  auto* creature = unit.ToCreature();
  const bool isMine = creature && creature->IsSummoned && creature->_masterIndex == the<UserManager>().Index;
  return (unit.Type == WorldObjectType::Creature && !isMine) || (unit.ToPlayer() && IsAttackable(unit.ToPlayer()));
}
i32 AttackManager::GetAttackRange() const {
  constexpr i32 kByHand = 8;
  auto& hunt = the<AutoAttack>();
  if (!hunt.IsAutoAttack) return kByHand;
  auto& ranges = AutoAttackSettings::AttackRange;
  return hunt.AttackRange < ranges.size() ? ranges[hunt.AttackRange] : 1;
}

bool AttackManager::UpdateAutoTarget(u16 skill) {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return false;
  auto& hunt = the<AutoAttack>();
  if (ViewportManager::Target() != ViewportManager::kNone) {
    auto* unit = ViewportManager::FindUnit(ViewportManager::Target());
    bool tooFar = unit && hunt.IsAutoAttack && WorldData::DistanceFloor(me->Position(), unit->Position()) > f32(GetAttackRange());
    auto* creature = unit ? unit->ToCreature() : nullptr;
    if (!unit || tooFar) ViewportManager::SetTarget(ViewportManager::kNone);
    else if (SkillRules::IsMarkedFor(skill, *unit) && !(hunt.IsAutoAttack && creature && creature->IsSummoned)) return true;
  }
  if (ViewportManager::IsManualTarget()) return true;
  enum : u8 { kNearest, kWeakest };
  WorldUnit* next = !hunt.IsAutoAttack || hunt.TargetType == kNearest ? ViewportManager::GetNearestTarget(skill)
                    : hunt.TargetType == kWeakest                     ? ViewportManager::GetLowestHPTarget(skill)
                                                                      : nullptr;
  if (next) ViewportManager::SetTarget(next->ID);
  return next;
}
bool AttackManager::ChooseFoe(u16 skill) {
  auto* me = ViewportManager::GetPlayerMine();
  auto* chosen = ViewportManager::FindUnit(ViewportManager::Target());
  if (me && !me->IsSafe() && chosen && !IsFoe(*chosen)) ViewportManager::SetTarget(ViewportManager::kNone);
  return UpdateAutoTarget(skill);
}
