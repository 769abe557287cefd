// What a skill is and does, in words.
#pragma once
#include "combat/skill.h"

struct SkillToolTipManager {
  static std::string Build(const Skill&, bool name, bool description, i32 classId, bool preview);
};
