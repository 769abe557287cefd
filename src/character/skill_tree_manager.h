// The master skill tree: its entries and points as the server sent them, and what they are worth.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;

struct SkillTreeData {
  u8 Position = 0, Section = 0;                  // Position: counted across the pages
  u8 Points = 0, MaxLevel = 0;                   // Points: taken by one addition
  u8 LinkFlag = 0;                               // the arrow it draws
  u16 RequiredID1 = 0, RequiredID2 = 0, ID = 0;  // skills
  i32 FormulaID = 0;
  u8 Level = 0;
};

class SkillTreeManager : public Thing {  // the<SkillTreeManager>()
 public:
  Signal<i32> OnUpdatePoints;
  Signal<> OnUpdateData;
  Signal<u8, u8, u8> OnUpdateLevel;  // section, position, level
  Signal<InPacket&> OnQuestStatus;   // after the points

  SkillTreeManager();
  i32 GetPoints() const { return _points; }
  const std::vector<SkillTreeData>& GetData() const { return _data; }
  const SkillTreeData* GetData(i32 section, i32 position) const;
  const SkillTreeData* GetData(i32 skill) const;
  bool HasSkill(i32 skill) const { return GetData(skill); }  // in the tree, also without a point
  bool HasSkill(i32 skill, i32 level) const;
  i32 GetLevel(i32 skill) const;
  f32 GetValue(i32 skill) const;
  i32 AddedPoints() const;
  void UpdateLevel(u8 section, u8 position, u8 level);
  bool IsSkillComplete(i32 skill) const;
  bool IsRowComplete(i32 section, i32 row) const;
  bool IsSlotEnabled(u8 section, u8 position) const;
  std::string BuildToolTip(const SkillTreeData&, i32 addedPoints, bool preview) const;

  void HandleData(InPacket&);
  void HandleList(InPacket&);

 private:
  i32 _points = 0;
  std::vector<SkillTreeData> _data;
};
