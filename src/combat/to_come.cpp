// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "combat/skill_manager.h"
#include "world/world_player.h"

// ---- the skill book
f64 CooldownData::RemainTime() const { return 0; }
SkillManager::SkillManager() {}
std::vector<Skill> SkillManager::GetSortedList() const { return {}; }
const Skill* SkillManager::GetSkill(i32) const { return nullptr; }
void SkillManager::UpdateSkill(const Skill&) {}
void SkillManager::SelectSkill(u16) {}
void SkillManager::BindSkill(u16) {}
void SkillManager::BindSkill(i32, u16) {}
SkillManager::Requirement SkillManager::IsRequiredStat(u16, bool) const { return Requirement::ERROR; }
bool SkillManager::IsAllowedToUseSkill(u16) { return false; }
const CooldownData* SkillManager::GetSkillCooldown(i32) const { return nullptr; }
void SkillManager::SetSkillCooldown(u16) {}
void SkillManager::SetSkillCooldown(u16, f32) {}
bool SkillManager::IsSkillCooldown(i32) const { return false; }
i32 SkillManager::GetSkillDistance(i32) const { return 0; }

// ---- attacks
AttackManager::AttackManager() {}
bool AttackManager::ProcessAttack(u32, bool, Vec3) { return false; }
void AttackManager::RestoreAttackSettings() {}
bool AttackManager::IsAttackable(const WorldPlayer*) const { return false; }
i32 AttackManager::GetAttackRange() const { return 8; }
bool AttackManager::UpdateAutoTarget(u16) { return false; }

// ---- hunting
void AutoAttack::StartStopAutoAttack(bool) {}
bool AutoAttack::IsLootable(const Item&, f32, f32) const { return true; }
void AutoAttack::SaveData() {}
void AutoAttackProc::BeingFollowTarget(u32, SceneObject*, f32, bool) {}
void AutoAttackProc::BeingFollowMiningArea(u16, SceneObject*, f32, bool) {}
void AutoAttackProc::BeingFollowItem(u32, SceneObject*) {}
void AutoAttackProc::BeingFollowNPC(u32, SceneObject*, f32) {}
void AutoAttackProc::BeingFollowRest(AI_Rest*, SceneObject*, f32, bool) {}
COMPONENT(AutoAttackProc, Component)
