// Arrows of bows and crossbows, and chains that jump from unit to unit.
#pragma once
#include "engine/core/math.h"

class InPacket;
struct WorldUnit;

struct ArrowShot {
  Vec3 from;
  Quat turn;
  f32 delay = 0;               // seconds
  std::string floorHitEffect;  // left where it meets the ground; only without a target
};

namespace SkillProcessor {
void LaunchArrow(WorldUnit* source, WorldUnit* target, u16 skill, bool initial);
void LaunchArrow(WorldUnit* source, WorldUnit* target, u16 skill, ArrowShot);  // nothing without a bow or crossbow
void ProcessChainSkill(InPacket&);
}  // namespace SkillProcessor
