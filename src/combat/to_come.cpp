// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "combat/skill_tooltip.h"
#include "data/language.h"
#include "world/world_player.h"

// ---- effects
void SkillManager::LaunchSkill(u16, WorldUnit*, WorldUnit*, Vec3, i32) {}
void SkillManager::LaunchSkillInitial(u16, WorldUnit*, WorldUnit*, Vec3) {}
void SkillProcessor::LaunchArrow(WorldUnit*, WorldUnit*, u16, bool) {}
void SkillProcessor::ProcessChainSkill(InPacket&) {}

// ---- words
std::string SkillToolTipManager::Build(const Skill& s, bool, bool, i32, bool) {
  return LanguageManager::GetText(LanguageFile::SkillName, s.Id);
}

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
