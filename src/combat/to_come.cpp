// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "combat/attack_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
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

// ---- effects
void SkillManager::LaunchSkill(u16, WorldUnit*, WorldUnit*, Vec3, i32) {}
void SkillManager::LaunchSkillInitial(u16, WorldUnit*, WorldUnit*, Vec3) {}
void SkillProcessor::LaunchArrow(WorldUnit*, WorldUnit*, u16, bool) {}
void SkillProcessor::ProcessChainSkill(InPacket&) {}

// ---- attacks
AttackManager::AttackManager() {}
bool AttackManager::ProcessAttack(u32, bool, Vec3) { return false; }
void AttackManager::RestoreAttackSettings() {}
bool AttackManager::IsAttackable(const WorldPlayer*) const { return false; }
i32 AttackManager::GetAttackRange() const { return 8; }
bool AttackManager::UpdateAutoTarget(u16) { return false; }
