#include "tests/instead.h"
#include "tests/units/fixture.h"
#include "units/above.h"
#include "units/loot_manager.h"
#include "units/loot_object.h"

using enum PacketCode;

struct LootTest : WorldTest {
  LootManager& loot = the<LootManager>();
  std::vector<std::string> events, messages;
  Instead<void, std::string, u8> chat{Above::AddEventMessage, [this](std::string s, u8) { messages.push_back(s); }};

  LootTest() {
    loot.Init();
    loot.LootAddEvent.on(&owner, [this](const LootData& d) { events.push_back(str("+", d.Index)); });
    loot.LootRemoveEvent.on(&owner, [this](u32 index) { events.push_back(str("-", index)); });
  }
  void drop(u32 index, u16 item = 24, u8 flags = 0) {
    game(str("VIEWPORT_ITEM u32 ", index, " f32 10 12 u8 0 u16 ", item, " u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 ",
             flags));
    frames(2);
  }
};

TEST_F(LootTest, AThingThatIsToldOfAgainTakesTheOldOnesPlace) {
  drop(7);
  Ref<LootObject> first = loot.GetLootData(7)->LootObject;
  ASSERT_TRUE(first);
  EXPECT_TRUE(first->object->active());
  drop(7, 7181, 3);
  EXPECT_EQ(events, (std::vector<std::string>{"-7", "+7", "-7", "+7"}));
  LootObject* second = loot.GetLootData(7)->LootObject.get();
  ASSERT_TRUE(second);
  EXPECT_NE(second->_name->text.find("Dusk Stone x1"), std::string::npos);
  EXPECT_TRUE(second->_particleSystem->active());

  loot.UpdateDisplayNameStatus(false);
  EXPECT_FALSE(second->NameObject->active());

  the<SceneState>().CurrentScene = SceneLoader::kCharacterSelect;
  drop(8);
  EXPECT_FALSE(loot.IsLoot(8));
}

TEST_F(LootTest, OneThatWasTakenWhileItWasLoadedLeavesNothingBehind) {
  game("VIEWPORT_ITEM u32 7 f32 10 12 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
  loot.RemoveLoot(7);
  frames(3);
  for (auto* o : the<Scenes>().all<LootObject>()) EXPECT_FALSE(o->object->activeInHierarchy());
}

TEST_F(LootTest, OnlyOneRequestWaitsForItsAnswer) {
  drop(7);
  loot.Loot(7, false);
  loot.Loot(7, false);
  EXPECT_EQ(sent(ITEM_LOOT), 1u);
  game("ITEM_LOOT u8 3");  // no room: it stays
  EXPECT_EQ(messages.size(), 1u);
  EXPECT_TRUE(loot.IsLoot(7));
  loot.Loot(7, false);
  EXPECT_EQ(sent(ITEM_LOOT), 2u);
  pass(5.1);  // the answer was lost
  EXPECT_TRUE(loot.IsLootAvailable());
  game("ITEM_LOOT u8 0 u32 7");
  EXPECT_FALSE(loot.IsLoot(7));
  game("ITEM_LOOT u8 0 u32 99");
  EXPECT_EQ(events.back(), "-99");
}

TEST_F(LootTest, FromAfarThePlayerWalksThereFirst) {
  std::vector<u32> followed;
  Instead walk(Above::FollowItem, [&](u32 index, SceneObject*) { followed.push_back(index); });
  drop(7);
  loot.Loot(7, true);
  loot.Loot(8, true);  // unknown
  stand(12.5f, 12.5f);
  loot.Loot(7, true);
  EXPECT_EQ(followed, (std::vector<u32>{7, 7}));
  EXPECT_EQ(sent(ITEM_LOOT), 0u);
  stand(11.9f, 12.9f);  // on the tile beside it
  loot.Loot(7, true);
  EXPECT_EQ(followed.size(), 2u);
  EXPECT_EQ(sent(ITEM_LOOT), 1u);
}
