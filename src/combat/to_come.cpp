// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "world/world_player.h"

// ---- effects
void SkillManager::LaunchSkill(u16, WorldUnit*, WorldUnit*, Vec3, i32) {}
void SkillManager::LaunchSkillInitial(u16, WorldUnit*, WorldUnit*, Vec3) {}
void SkillProcessor::LaunchArrow(WorldUnit*, WorldUnit*, u16, bool) {}
void SkillProcessor::ProcessChainSkill(InPacket&) {}
