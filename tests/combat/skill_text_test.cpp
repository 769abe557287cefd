#include "character/character_manager.h"
#include "combat/skill_tooltip.h"
#include "data/database.h"
#include "items/wardrobe.h"
#include "tests/units/in_world.h"
#include "units/equipment_data.h"

namespace {
struct SkillTextTest : InWorldTest {
  SkillTextTest() { enter(0, 10.5f, 10.5f); }
};

TEST_F(SkillTextTest, LevelsMakeItDearerAndValuesStronger) {
  auto* ring = DatabaseManager::GetSkillInfo(i32(10));
  ASSERT_TRUE(ring);
  Skill skill{.Id = 10, .Level = 3, .Learned = true, .AddValue = 10};
  std::string text = SkillToolTipManager::Build(skill, false, true, 0, true);
  EXPECT_NE(text.find(str("Mana ", ring->Mana + 15 * ring->Mana / 100, "<")), std::string::npos) << text;
  EXPECT_NE(text.find(str("Damage ", ring->Damage + ring->Damage / 10, "<")), std::string::npos) << text;
  EXPECT_EQ(SkillToolTipManager::Build(Skill{.Id = 60000}, true, true, 0, false), "");
}

TEST_F(SkillTextTest, WhatThePlayerLacksIsTold) {
  the<CharacterManager>().UpdateLevel(1);
  Skill skill{.Id = 10, .Learned = true, .EquipmentRequirement = 8, .MountRequirement = 1};
  std::string text = SkillToolTipManager::Build(skill, true, true, 0, false);
  for (const char* need : {"Needs level ", "Needs the mount ", "Needs a shield"}) {
    EXPECT_NE(text.find(need), std::string::npos) << text;
    EXPECT_EQ(SkillToolTipManager::Build(skill, true, true, 0, true).find(need), std::string::npos) << "a preview";
  }
}

TEST_F(SkillTextTest, APreviewHasNothingOfTheViewer) {
  auto text = [] { return SkillToolTipManager::Build(Skill{.Id = 10, .Learned = true}, false, true, 0, true); };
  const std::string before = text();
  WardrobeManager::Instance()->AddItem(EquipmentType::MOUNT, std::make_shared<Item>(Item::Get(13, 4)));
  EXPECT_EQ(text(), before) << "on this horse one reaches further";
}
}  // namespace
