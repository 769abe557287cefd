// Skills as the player knows them.
#pragma once
#include "engine/core/math.h"

struct Skill {
  u16 Id = 0;
  u8 Level = 0;          // each makes it 5 % dearer in mana and stamina
  bool Learned = false;  // else known, but grey
  bool UseUpgrade = false;
  i32 AddValue = 0;
  u8 EquipmentRequirement = 0, MountRequirement = 0;  // numbers of rules, see skill_rules.h
};

struct CooldownData {  // seconds by Time::wall()
  u16 Id = 0;
  f64 StartTime = 0, EndTime = 0;
  f64 RemainTime() const;  // negative once it is over
};

namespace SkillRank {
Color GetColor(i32 rank);  // 0 is clear
}
