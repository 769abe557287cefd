#include "tests/items/fixture.h"

namespace {
std::string values(const Item& i) {
  std::string all;
  auto add = [&all](sv name, auto... v) {
    if ((v || ...)) all += str(all.empty() ? "" : ", ", name), ((all += str(" ", v)), ...);
  };
  add("damage", i.damage_min, i.damage_max);
  add("power", i.WizardryPower, i.CursePower, i.PetPower);
  add("defence", i.defense, i.defense_success_rate);
  add("lasts", i.max_durability);
  add("level", i.required_level);
  add("stats", i.required_stat[0], i.required_stat[1], i.required_stat[2], i.required_stat[3], i.required_stat[4]);
  add("set", i.AncientOptionID, i.ancient_stat_value);
  for (auto [type, value] : i.OptionMap) all += str(", option ", i32(type), ":", value);
  return all;
}
}  // namespace

TEST_F(StorageTest, WhatAnItemIsWorthFollowsFromItsRow) {
  struct Case {
    u16 id;
    u8 level, excellent, ancient, option;
    i32 durability;
    const char* expected;
  };
  constexpr u16 kBlade = Item::Get(0, 3), kHelm = Item::Get(7, 1), kMace = Item::Get(2, 6);
  const Case cases[] = {
      {kBlade, 13, 0, 0, 0, 92, "damage 141 167, lasts 92, level 120, stats 355 122 0 0 0"},
      {kBlade, 13, 0, 0, 0, 46, "damage 70 83, lasts 92, level 120, stats 355 122 0 0 0"},
      {kBlade, 13, 0, 0, 0, 3, "damage 14 16, lasts 92, level 120, stats 355 122 0 0 0"},
      {kBlade, 13, 0, 0, 0, 0, "lasts 92, level 120, stats 355 122 0 0 0"},
      {kBlade, 0, 1, 0, 2, 75, "damage 127 153, lasts 75, level 120, stats 324 110 0 0 0, option 0:2"},
      {kBlade, 0, 1, 0, 255, 75, "damage 127 153, lasts 75, level 120, stats 314 110 0 0 0, option 0:255"},  // it may get one
      {kHelm, 5, 0, 0x21, 0, 80, "defence 71 39, lasts 80, level 110, stats 251 53 0 0 0, set 1 10"},
      {kMace, 0, 0, 0x21, 0, 60, "damage 96 112, lasts 60, level 160, stats 222 0 87 0 0"},  // of no set
      {kMace, 0, 1, 0, 0, 75, "damage 111 127, lasts 75, level 160, stats 290 0 110 0 0"},
      {Item::Get(6, 0), 3, 0, 0, 0, 37, "defence 11 19, lasts 37, level 12, stats 35 0 0 0 0"},
      {Item::Get(5, 0), 11, 0, 0, 0, 67, "damage 66 76, power 85 0 0, lasts 67, level 100, stats 47 0 0 213 0"},
      {Item::Get(12, 3), 10, 0, 0, 3, 217, "defence 55 0, lasts 217, level 250, option 0:3"},
      {Item::Get(12, 3), 10, 32, 0, 3, 217, "defence 55 0, lasts 217, level 250, option 6:3"},
      {Item::Get(12, 474), 11, 0, 0, 0, 255, "defence 178 0, lasts 255, level 600"},
      {Item::Get(13, 8), 0, 0, 0, 2, 50, "lasts 50, level 20, option 6:2"},
      {Item::Get(13, 3), 0, 0, 0, 7, 255, "lasts 255, level 90, option 9:5, option 10:50, option 11:5"},
      {Item::Get(13, 5), 0, 0, 0, 0, 255, "lasts 255, stats 0 0 0 0 185"},
      {Item::Get(14, 113), 0, 0, 0, 0, 1, ""},
  };
  for (auto& c : cases) {
    Item i(c.id);
    i.level = c.level, i.excellent = c.excellent, i.ancient = c.ancient, i.Option = c.option, i.durability = c.durability;
    i.Convert();
    EXPECT_EQ(values(i), c.expected) << Item::GetName(i, true, false);
    i.Convert();
    EXPECT_EQ(values(i), c.expected) << "the second time";
  }
}

TEST_F(StorageTest, WhoMayUseAnItem) {
  struct Case {
    u16 id;
    u8 classId;
    i32 level;
    const char* stats;
    bool expected;
  };
  constexpr u16 kBlade = Item::Get(0, 3), kMasterwork = Item::Get(0, 70);
  const Case cases[] = {
      {kBlade, 1, 120, "240 87 0 0 0", true},          {kBlade, 1, 119, "240 87 0 0 0", false},
      {kBlade, 1, 120, "239 87 0 0 0", false},         {kBlade, 1, 120, "240 86 0 0 0", false},
      {kBlade, 0, 120, "240 87 0 0 0", false},                                                        // not for this class
      {kMasterwork, 1, 400, "410 150 0 0 0", true},    {kMasterwork, 1, 400, "0 150 0 260 0", true},  // strength or energy
      {kMasterwork, 1, 400, "409 150 0 259 0", false}, {60000, 1, 400, "900 900 900 900 900", false},
  };
  for (auto& c : cases) {
    character(c.classId, c.level, c.stats);
    Item i(c.id);
    i.Convert();
    EXPECT_EQ(i.Available, c.expected) << c.id << " of class " << i32(c.classId) << ", level " << c.level << ": " << c.stats;
  }
}

TEST_F(StorageTest, HarmonyMakesWeaponsLighter) {
  Item blade(Item::Get(0, 3));
  blade.harmony = 0x32;
  blade.Convert();
  const i32 lighter = 240 - blade.required_stat[0];
  EXPECT_EQ(lighter, DatabaseManager::GetItemHarmony(1, 3)->Value[2]);
  EXPECT_GT(lighter, 0);
  blade.HarmonyBonus = 30, blade.HarmonyValid = true;
  blade.Convert();
  EXPECT_EQ(blade.required_stat[0], 0);
}
