// Rows of the tables of options that items carry.
#pragma once
#include "data/defines.h"

namespace Database {

struct ItemOption {
  u8 Type = 0, Value = 0;
};
struct ItemExcellent {
  i32 UniqueId = 0;
  u8 Type = 0;  // 5: grows with the item's level
  i32 Value1 = 0, Value2 = 0;
};
struct ItemSetOption {
  using Pairs = std::array<std::array<i32, ItemDefine::MAX_ANCIENT_OPTION_PER_GROUP>, ItemDefine::MAX_ANCIENT_OPTION>;
  Pairs Option{}, Value{};
  std::array<i32, ItemDefine::MAX_ANCIENT_EXTRA_OPTION> ExtraOption{}, ExtraValue{};
  std::array<i32, ItemDefine::MAX_ANCIENT_FULL_OPTION> FullOption{}, FullValue{};
};
struct ItemSetType {
  u16 Id = 0;
  std::array<u16, 3> AncientId{};  // sets it belongs to; 0: none
};
struct ItemPVP {
  u8 OptionId1 = 0;
  i32 OptionValue1 = 0;
  u8 OptionId2 = 0;
  i32 OptionValue2 = 0;
};
struct ItemMasteryBonus {
  i32 Id = 0;
  u8 Type = 0;
  i32 Value = 0;
};
struct ItemSealedMastery {
  u16 Id = 0, TargetId = 0;
  u8 Luck = 0, Excellent = 0, Ancient = 0, UpgradeType = 0;
};

template <class T>
T valueAt(const std::vector<T>& values, i32 level) {  // 0 where the row has none
  return level >= 0 && size_t(level) < values.size() ? values[size_t(level)] : T();
}

struct ItemHarmony {
  i32 UniqueId = 0;
  u8 Type = 0, Id = 0, MinLevel = 0;
  std::array<i32, ItemDefine::MAX_HARMONY_LEVEL> Value{};
};
struct ItemHarmonyEnhanced {
  i32 UniqueId = 0, Type = 0, Id = 0, ValueType = 0;
  std::vector<i32> Values;
  i32 GetValue(i32 level) const { return valueAt(Values, level); }
};
struct ItemSocket {
  u8 Id = 0, Type = 0, SubType = 0, ValueType = 0;
  std::vector<f32> Values;
  f32 GetValue(i32 level) const { return valueAt(Values, level); }
};
struct ItemSocketBonus {
  u8 ValueType = 0;
  f32 Value = 0;
};
struct ItemSocketSeed {
  u16 Id = 0;
  u8 Type = 0, Level = 0;
};

struct ItemPentagram {
  u8 Rank = 0;
  std::vector<u8> OptionList;
};
struct ItemPentagramOption {
  struct ItemPentagramOptionCondition {
    u8 Quelt = 0, Rank = 0, Level = 0;
  };
  std::vector<ItemPentagramOptionCondition> Conditions;
};
struct ItemQuelt {
  i32 Id = 0;
  u16 Item = 0;
  u8 Kind = 0, Rank = 0, Option = 0;
  u16 SuccessRate = 0;
  struct ItemQueltLevelData {
    i32 Value = 0;
    u16 SuccessRate = 0;
  };
  std::array<ItemQueltLevelData, ItemDefine::MAX_QUELT_LEVEL> LevelData{};
  i32 GetValue(i32 level) const { return level >= 0 && level < ItemDefine::MAX_QUELT_LEVEL ? LevelData[size_t(level)].Value : 0; }
};

struct OptionValue {
  i32 Option = 0, Value = 0;
};
struct ItemEarring {
  using OptionData = OptionValue;
  u16 Id = 0;
  u8 Group = 0, Link = 0;
  std::vector<OptionData> Options;
};
struct ItemEarringBonus {
  using BonusData = OptionValue;
  i32 Id = 0;
  u8 Link1 = 0, Link2 = 0;
  std::vector<BonusData> Options;
  const BonusData* GetBonusData(i32 index) const {
    return index >= 0 && size_t(index) < Options.size() ? &Options[size_t(index)] : nullptr;
  }
};
struct ItemGuardianOptionValue {
  u8 Type = 0, Id = 0, FormulaId = 0, ValueType = 0;
  i32 Condition = 0;
};
struct ItemGuardianEliteOptionValue {
  i32 Type = 0, Group = 0;
  std::array<u8, ItemDefine::MAX_GUARDIAN_ELITE_OPTIONS> Id{}, FormulaId{}, ValueType{};
};

struct ItemWingValues {
  u16 Damage = 0, DamageAdd = 0, Absorb = 0, AbsorbAdd = 0;
};
struct ItemWingsGradedOption {
  i32 Id = 0;
  std::vector<i32> Values;
  i32 OptionCount() const { return i32(Values.size()); }
  i32 GetValue(i32 level) const { return valueAt(Values, level); }
  i32 GetMaxValue() const { return GetValue(OptionCount() - 1); }
};
struct ItemWingsElementalOptions {
  i32 Id = 0;
  u8 Type = 0;
  std::vector<i32> Values;
  i32 GetValue(i32 level) const { return valueAt(Values, level); }
};

}  // namespace Database
