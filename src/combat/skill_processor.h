// Arrows of bows and crossbows, and chains that jump from unit to unit.
#pragma once
#include "engine/core/math.h"

class InPacket;
struct WorldUnit;

namespace SkillProcessor {
void LaunchArrow(WorldUnit* source, WorldUnit* target, u16 skill, bool initial);
void ProcessChainSkill(InPacket&);
}  // namespace SkillProcessor
