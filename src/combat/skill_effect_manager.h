// What skills leave on those whom they hit, beside the burst of the hit itself: a table in content/unit-effects/managers.
#pragma once
#include "engine/core/object.h"

struct SkillEffectData {
  u16 ID = 0;           // of the skill
  bool Follow = false;  // it goes with whom it is on
  std::string Spawn;
};
RECORD(SkillEffectData, ID, Follow, Spawn)

struct SkillEffectManager : Component {
  std::vector<SkillEffectData> Effects;
  static SkillEffectManager* Instance();  // loaded when it is asked for; none: the content has no such table
  void RunEffect(u16 skill, SceneObject& target) const;
};
