// Rows of the tables of classes, skills, skill trees, class quests and buffs.
#pragma once
#include "engine/core/thing.h"

struct Sprite;

namespace Database {

struct Character {
  i32 Id = 0, Name = 0;  // Name, Description: general texts
  std::array<i32, 5> Stat{};
  i32 Description = 0;
};
struct Buff {
  u16 Id = 0, Item = 0;
  Ref<Sprite> Icon;
};

struct SkillInfo {
  u16 ID = 0;
  i32 Level = 0, Damage = 0, Mana = 0, Stamina = 0, Distance = 0;
  f32 Cooldown = 0;  // seconds
  i32 RequiredLevel = 0;
  std::array<i32, 5> RequiredStat{};
  u8 ElementalAttribute = 0, Type = 0;
  u16 BaseID = 0;                 // the skill it derives from; 0: none
  std::vector<u8> RequiredClass;  // for each class the change-up step it needs; 0: never
  u8 SkillType = 0;
  u16 BuffID = 0;
  u8 TargetType = 0, TargetArea = 0;
  i32 ImprintValue = 0;
  Ref<Sprite> Icon;

  bool IsClassAllowed(u8 classId, u8 changeUp) const;
};
struct SkillFormula {
  u16 Skill = 0;
  u8 Class = 0;
  i32 TextID = 0;
  u8 Type = 0;
};

struct SkillTreeMajesticInfo {
  u8 Class = 0, ID = 0, Section = 0, UIGroup = 0, Position = 0;
  i32 SkillID = 0, BuffID = 0, Rank = 0, FormulaID = 0;  // SkillID -1: a node without a skill
  std::array<i32, 5> LinkSlot{}, LinkLine{};
  i32 RequiredPoints = 0, MaxPoints = 0, ActiveNextPoints = 0;
  std::array<i32, 3> ParentSkill{}, ParentPoints{};
};
struct SkillTreeMajesticStatInfo {
  u8 Class = 0, Section = 0, ID = 0;  // ID: the slot
  i32 SkillID = 0;
  std::array<i32, 3> ConditionPoints{}, RequiredPoints{}, MaxPoints{};
  std::array<i32, 2> StartPoints{}, EndPoints{}, FormulaID{};

  i32 GetCurrentStep(i32 level) const;
  i32 GetWorkingStep(i32 level) const;  // that is being filled; 3: all are full
  i32 GetRealStep(i32 points) const;
  i32 GetFormula(i32 level) const;
};

struct JobQuest {
  i32 Id = 0, NameTextId = 0, DescriptionTextId = 0, RequiredLevel = 0;
  u8 ChangeUp = 0;                // the step it leads to
  std::vector<u8> RequiredClass;  // not 0: the class may take it
  bool IsClassAllowed(u8 classId) const;
  const std::string& Name() const;
  const std::string& Description() const;
};

}  // namespace Database
