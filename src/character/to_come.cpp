// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"

SkillTreeManager::SkillTreeManager() {}
const SkillTreeData* SkillTreeManager::GetData(i32) const { return nullptr; }
bool SkillTreeManager::HasSkill(i32, i32) const { return false; }
i32 SkillTreeManager::GetLevel(i32) const { return 0; }
f32 SkillTreeManager::GetValue(i32) const { return 0; }

SkillTreeMajesticManager::SkillTreeMajesticManager() {}
i32 SkillTreeMajesticManager::GetDamage(i32) const { return 0; }
i32 SkillTreeMajesticManager::GetAdditionalDamage(i32) const { return 0; }
i32 SkillTreeMajesticManager::GetDistance(i32) const { return 0; }
i32 SkillTreeMajesticManager::GetAttackSpeed(i32) const { return 0; }
bool SkillTreeMajesticManager::HasCooldownRemoved(i32) const { return false; }
