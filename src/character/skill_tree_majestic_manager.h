// The majestic skill tree: levels as the server sent them; which slots there are, the tables say for each class.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;

struct SkillTreeMajesticData {
  u8 Type = 0;  // 0 a skill, 1 a stat
  u8 Position = 0, Section = 0, Level = 0;
};

class SkillTreeMajesticManager : public Thing {  // the<SkillTreeMajesticManager>()
 public:
  Signal<i32> OnUpdatePoints;
  Signal<> OnUpdateData;
  Signal<u8, u8, u8, u8> OnAddData;  // type, section, position, level
  Signal<InPacket&> OnQuestStatus;   // after the points

  SkillTreeMajesticManager();
  i32 GetPoints() const { return _points; }
  const std::vector<SkillTreeMajesticData>& GetData() const { return _data; }
  const SkillTreeMajesticData* GetData(i32 type, i32 section, i32 position) const;
  i32 GetLevel(i32 type, i32 section, i32 position) const;
  void AddData(u8 type, u8 section, u8 position, u8 level, bool notify);
  void ResetData();
  bool HasSkill(i32 section, i32 skill, i32 level) const;
  bool IsSkillComplete(i32 section, i32 skill, i32 level) const;
  bool IsLinkedComplete(i32 section, i32 id) const;
  bool IsEnabled(i32 section, i32 position) const;
  bool IsStatSlotEnabled(i32 section, i32 position) const;
  i32 GetTypePoints(i32 type) const;

  // What the tree adds to one skill.
  i32 GetDamage(i32 skill) const;
  i32 GetAdditionalDamage(i32 skill) const;
  i32 GetDistance(i32 skill) const;
  i32 GetAttackSpeed(i32 skill) const;
  bool HasCooldownRemoved(i32 skill) const;
  std::string BuildToolTip(u8 classId, u8 type, u8 section, u8 position, i32 level, i32 added, bool preview) const;

  void HandleData(InPacket&);
  void HandleList(InPacket&);

 private:
  i32 _points = 0;
  std::vector<SkillTreeMajesticData> _data;
};
