// What the tables and texts call of the layers above them, see assets/open_ends.h.
#pragma once
#include "assets/above.h"

namespace Above {
inline OpenEnd<void(const std::string& language)> SendLanguage{"Sender.SendLanguage", "net"};
inline OpenEnd<bool(i32 classId)> IsClassAllowed{"CharacterManager.IsClassAllowed", "character"};
inline OpenEnd<bool(i32 skill)> HasSkill{"SkillTreeManager.HasSkill", "character"};
inline OpenEnd<i32(i32 skill)> GetSkillLevel{"SkillTreeManager.GetLevel", "character"};
inline OpenEnd<f32(i32 skill)> GetSkillValue{"SkillTreeManager.GetValue", "character"};
inline OpenEnd<bool(i32 skill)> HasCooldownRemoved{"SkillTreeMajesticManager.HasCooldownRemoved", "character"};
}  // namespace Above
