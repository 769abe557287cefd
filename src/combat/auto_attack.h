// Hunting by itself: whether it is on, and all its settings. Fields that are an index stand for a row of AutoAttackSettings.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
struct Item;

namespace AutoAttackFlag {  // of LootFlag, and of the options as the server keeps them
enum : u32 {
  AUTO_ATTACK_LOOT_FLAG_ALL = 0x1,
  AUTO_ATTACK_LOOT_FLAG_JEWELS = 0x2,
  AUTO_ATTACK_LOOT_FLAG_ZEN = 0x4,
  AUTO_ATTACK_LOOT_FLAG_EXCELLENT = 0x8,
  AUTO_ATTACK_LOOT_FLAG_ANCIENT = 0x10,
  AUTO_ATTACK_LOOT_FLAG_SELECTED = 0x20,  // ItemList
  AUTO_ATTACK_LOOT_FLAG_FYRL = 0x40,

  AUTO_ATTACK_SKILL_2_FLAG_WITHIN_RANGE = 0x1,  // each further skill has the next four bits
  AUTO_ATTACK_SKILL_2_FLAG_ATTACKING_ME = 0x2,
  AUTO_ATTACK_SKILL_2_FLAG_MONSTERS_2 = 0x4,
  AUTO_ATTACK_SKILL_2_FLAG_MONSTERS_3 = 0x8,
  AUTO_ATTACK_SKILL_2_FLAG_MONSTERS_4 = 0xC,
  AUTO_ATTACK_REGULAR_ATTACK = 0x10000,
  AUTO_ATTACK_ELITE_HP = 0x20000,
  AUTO_ATTACK_ELITE_MP = 0x40000,
  AUTO_ATTACK_PET_CHANGE = 0x80000,
  AUTO_ATTACK_RETURN_TO_SPOT = 0x100000
};
}  // namespace AutoAttackFlag

struct AutoAttackSkill {  // when one of the skills 2 to 5 is used
  u16 Delay = 0;          // seconds between two uses
  u8 BasicCondition = 0;  // 0 always, 1 monsters within range, 2 monsters attacking me
  u8 SubCondition = 0;    // at least one more than this many
};

namespace AutoAttackSettings {
constexpr std::array<u8, 8> AttackRange{1, 2, 3, 4, 5, 6, 7, 8}, LootRange = AttackRange;  // tiles
constexpr std::array<u8, 6> ReturnToOriginalPositionTime{0, 3, 10, 20, 30, 45};            // seconds; 0: never
}  // namespace AutoAttackSettings

struct AutoAttackChoices {  // of one character
  static constexpr size_t MaxSkill = 5, MaxBuff = 5, MaxBuffItem = 5, MaxSkillData = 4;
  u8 AttackRange = 7, ReturnToOriginalPositionTime = 2;
  u8 TargetType = 0;  // 1 the weakest, else the nearest
  bool RegularAttack = true, ReturnToSpot = false, UseEliteHP = false, UseEliteMP = false, AutoPetChange = false;
  u8 UsePotionPercent = 50, LootRange = 7;
  u32 LootFlag = 1;
  u8 AutoRepairPercent = 50, AutoRepairPetPercent = 50, AutoHealingPercent = 50, AutoPartyHealingPercent = 50;
  std::array<u16, MaxSkill> Skill{};  // the first is the main one; 0: none
  std::array<u16, MaxBuff> Buff{};
  std::array<u16, MaxBuffItem> BuffItem{0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF, 0xFFFF};  // 0xFFFF: none
  u8 ManagerUsageTime = 0;
  std::array<AutoAttackSkill, MaxSkillData> SkillData{};  // of the skills after the main one
  std::vector<i32> ItemList;                              // that are picked up
  bool IsTold = false;                                    // the server has said what it keeps
};

class AutoAttack : public Thing, public AutoAttackChoices {  // the<AutoAttack>()
 public:
  AutoAttack();
  bool IsAutoAttack = false;
  bool IsEnabled = true;               // the server allows it here
  std::vector<i32> AvailableItemList;  // that may be picked up
  std::map<u16, f64> LastSkillUse;     // game clock

  Signal<bool> OnUpdateStatus, OnSetEnabled;
  Signal<> OnTold;  // for the first time

  void Init();
  void StartStopAutoAttack(bool on);
  void StartStopAutoAttack() { StartStopAutoAttack(!IsAutoAttack); }
  u8 GetAttackRange() const { return rowOr(AutoAttackSettings::AttackRange, AttackRange, 1); }  // tiles
  u8 GetLootRange() const { return rowOr(AutoAttackSettings::LootRange, LootRange, 1); }
  u8 GetTimeToGoBack() const {  // seconds
    return rowOr(AutoAttackSettings::ReturnToOriginalPositionTime, ReturnToOriginalPositionTime, 0);
  }
  static bool IsHealer(u8 baseClass) { return baseClass == 2 || baseClass == 12; }
  bool IsLootFlag(u32 flag) const { return LootFlag & flag; }
  void ModifyLootFlag(u32 flag, bool add) { LootFlag = add ? LootFlag | flag : LootFlag & ~flag; }
  bool IsLootable(const Item&, f32 x, f32 z) const;
  void PassOver(u32 unit);  // no way leads there: it is left alone for a while
  bool IsPassedOver(u32 unit) const;
  void SaveData();
  void HandleData(InPacket&);
  void HandleState(InPacket&);
  void HandleManager(InPacket&);

 private:
  std::map<u32, f64> _passedOver;  // units; until when
  template <size_t N>
  static constexpr u8 rowOr(const std::array<u8, N>& rows, u8 index, u8 other) {
    return index < N ? rows[index] : other;
  }
};
