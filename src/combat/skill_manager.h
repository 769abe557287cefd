// The local player's skill book as the server sends it: known skills, the ten bound ones, the selected one, cooldowns.
#pragma once
#include "combat/skill.h"
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
struct WorldUnit;

class SkillManager : public Thing {  // the<SkillManager>()
 public:
  static constexpr u16 kNone = 0xFFFF;  // 0 is the basic attack
  static constexpr i32 kBinds = 10;
  enum class Requirement { OK, ERROR, STAT, LEVEL, MANA, STAMINA, CLASS, EQUIPMENT };

  Signal<> OnSkillInit;        // another list
  Signal<u16, u8> OnSkillAdd;  // id, level
  Signal<u16> OnSkillRemove;
  Signal<> OnSkillBindInit;   // other skills are bound
  Signal<> OnSkillBindState;  // which of them can be used may have changed
  Signal<u16> OnSkillCooldown;
  Signal<u16> OnSkillSelect;

  SkillManager();
  const std::map<i32, Skill>& GetSkills() const { return _skills; }
  std::vector<Skill> GetSortedList() const;  // learned ones first
  i32 GetSkillCount() const { return i32(_skills.size()); }
  const Skill* GetSkill(i32 id) const;
  void AddSkill(const Skill&);
  void UpdateSkill(const Skill&);

  void SelectSkill(u16 id);
  u16 SelectedSkill() const { return _selectedSkill; }

  std::span<const u16, kBinds> GetBinds() const { return _skillBind; }
  i32 GetFreeSkillBindSlot() const;  // −1: none
  void BindSkill(u16 id);            // to the first free slot
  void BindSkill(i32 slot, u16 id);
  void SendSkillBind();
  void SkillBindState() { OnSkillBindState.raise(); }

  Requirement IsRequiredStat(u16 id, bool basic) const;  // basic: without mana, stamina and gear
  bool IsAllowedToUseSkill(u16 id);                      // drinks a potion when only mana is missing
  const CooldownData* GetSkillCooldown(i32 id) const;
  void SetSkillCooldown(u16 id);  // as long as the table says
  void SetSkillCooldown(u16 id, f32 seconds);
  bool IsSkillCooldown(i32 id) const;
  i32 GetSkillDistance(i32 id) const;  // tiles

  void HandleSkillList(InPacket&);
  void HandleSkillUpdate(InPacket&);
  void HandleSkillBind(InPacket&);
  void HandleSkillCooldown(InPacket&);

  // ---- skill_launch.cpp: the effect of a cast. Initial: as the local player's own client foretells it
  static void LaunchSkill(u16 skill, WorldUnit* source, WorldUnit* target, Vec3 at, i32 data);
  static void LaunchSkillInitial(u16 skill, WorldUnit* source, WorldUnit* target, Vec3 at);

 private:
  std::map<i32, Skill> _skills;
  std::map<i32, CooldownData> _skillCooldown;
  std::array<u16, kBinds> _skillBind;
  u16 _selectedSkill = kNone;
};
