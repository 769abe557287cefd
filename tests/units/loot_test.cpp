#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "engine/platform/input.h"
#include "items/inventory.h"
#include "social/chat_manager.h"
#include "tests/units/fixture.h"
#include "units/controls.h"
#include "units/loot_manager.h"
#include "units/loot_object.h"

using enum PacketCode;

struct LootTest : WorldTest {
  LootManager& loot = the<LootManager>();
  std::vector<std::string> events, messages;

  LootTest() {
    loot.Init();
    the<ChatManager>().OnAddEventMessage.on(&owner, [this](const std::string& s, Color) { messages.push_back(s); });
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
  loot.UpdateDisplayNameStatus(true);
  drop(9, Item::kZen);
  loot.UpdateDisplayZen(false);
  EXPECT_FALSE(loot.GetLootData(9)->LootObject->NameObject->active());
  EXPECT_TRUE(second->NameObject->active());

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

TEST_F(LootTest, TwoFindsThatAreTouchedOneAfterTheOtherAreBothTaken) {
  stand(10.5f, 12.5f);
  for (u32 index : {7, 8}) drop(index);
  for (u32 index : {7, 8, 8}) loot.Loot(index, true);
  frames(5);
  EXPECT_EQ(sent(ITEM_LOOT), 1u);
  game("ITEM_LOOT u8 0 u32 7");
  frames(5);
  ASSERT_EQ(sent(ITEM_LOOT), 2u);
  EXPECT_EQ(InPacket(0, received(ITEM_LOOT).back()).GetUInt32(), 8u);
}

TEST_F(LootTest, WhatCouldNotBeHadHoldsNobodyUp) {
  enum Answer { kNothing = 1, kOfAnother, kFull, kNotNow };
  stand(10.5f, 12.5f);
  for (u32 index : {3, 4, 5, 6, 7, 8}) drop(index);
  auto asked = [&] {
    const size_t before = sent(ITEM_LOOT);
    loot.AutoLoot();
    return sent(ITEM_LOOT) > before ? InPacket(0, received(ITEM_LOOT).back()).GetUInt32() : 0;
  };
  auto answer = [&](i32 result) { game(str("ITEM_LOOT u8 ", result)); };
  EXPECT_EQ(asked(), 3u);
  frames(1, 5.1);  // the server says nothing to that
  for (auto& [index, result] : {std::pair{4u, kNothing}, {5u, kNotNow}}) {
    EXPECT_EQ(asked(), index);
    answer(result);
  }
  EXPECT_EQ(asked(), 6u);
  answer(kOfAnother);
  EXPECT_EQ(asked(), 7u);
  answer(kFull);
  EXPECT_EQ(asked(), 0u);
  constexpr u16 kJewel = 7181, kCoin = 7453;
  game(str("STORAGE_ITEM_UPDATE u8 1 3 u16 ", kJewel, " u8 0 u16 4 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0"));
  EXPECT_EQ(asked(), 0u) << "a larger pile is no free place";
  game(str("CURRENCY_LIST u8 1 u16 ", kCoin, " i64 0 0"));
  for (u16 item : {Item::kZen, kCoin, kJewel}) {
    drop(9, item);
    EXPECT_EQ(asked(), 9u) << "all money has room in a full bag, and so has what there is a pile of";
    game("ITEM_LOOT u8 0 u32 9");
  }
  InventoryManager::Instance()->RemoveItem(3);
  EXPECT_EQ(asked(), 8u);
  answer(kOfAnother);

  auto byHand = [&] {
    const size_t before = sent(ITEM_LOOT);
    loot.LootClosestItem();
    return sent(ITEM_LOOT) > before ? InPacket(0, received(ITEM_LOOT).back()).GetUInt32() : 0;
  };
  drop(9);
  for (u32 next : {9, 3, 4, 5, 6, 7, 8}) {
    EXPECT_EQ(byHand(), next) << "what was denied comes last";
    frames(1);
    answer(kOfAnother);
  }
  frames(1, 31);
  EXPECT_EQ(asked(), 3u) << "after a while it is tried again";
}

TEST_F(LootTest, AFullPileInAFullBagIsTriedOnce) {
  static constexpr u16 kJewel = 7181;
  auto own = [this](i32 amount) {
    game(str("STORAGE_ITEM_UPDATE u8 1 3 u16 ", kJewel, " u8 0 u16 ", amount, " u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0"));
  };
  stand(10.5f, 12.5f);
  own(255);
  for (u32 index : {4, 5, 6}) {
    drop(index, kJewel);
    loot.AutoLoot();
    game("ITEM_LOOT u8 3");
  }
  EXPECT_EQ(sent(ITEM_LOOT), 1u);
  own(254);
  loot.AutoLoot();
  EXPECT_EQ(sent(ITEM_LOOT), 2u);
}

TEST_F(LootTest, WhyTheHuntCanHaveNothingIsToldOnce) {
  the<AutoAttack>().Init();
  stand(10.5f, 12.5f);
  auto& hunt = the<AutoAttack>();
  auto refuse = [this](i32 result) { game(str("ITEM_LOOT u8 ", result)); };
  for (i32 hunts : {1, 2}) {
    hunt.StartStopAutoAttack(true);
    for (u32 index : {1, 2, 3, 4}) {
      drop(index);
      loot.AutoLoot();
      refuse(index == 4 ? 4 : 2);
    }
    EXPECT_EQ(messages.size(), size_t(2 * hunts)) << "that they are another's, and that it can't be now";
  }
  loot.Loot(1, false);
  refuse(2);
  EXPECT_EQ(messages.size(), 5u) << "whoever asks himself reads it";
}

TEST_F(LootTest, AKeyTakesWhatLiesNearby) {
  object("hands")->add<MoveController>();
  auto press = [&] {
    the<Input>().setKey(Key::Space, true);
    frames(1);
    the<Input>().setKey(Key::Space, false);
    the<Input>().endFrame();
    return sent(ITEM_LOOT);
  };
  drop(7);
  stand(20.5f, 12.5f);
  EXPECT_EQ(press(), 0u);
  stand(12.5f, 12.5f);
  EXPECT_EQ(press(), 1u);
}

TEST_F(LootTest, FromAfarThePlayerWalksThereFirst) {
  drop(7);
  auto walksAfter = [&](u32 index) {
    AutoAttackProc::StopFollowing();
    loot.Loot(index, true);
    SceneObject* goal = AutoAttackProc::Instance()->FollowingTarget.get();
    AutoAttackProc::StopFollowing();
    return goal && goal == loot.GetLootData(7)->LootObject->object;
  };
  EXPECT_TRUE(walksAfter(7));
  EXPECT_FALSE(walksAfter(8)) << "unknown";
  stand(12.5f, 12.5f);
  EXPECT_TRUE(walksAfter(7));
  EXPECT_EQ(sent(ITEM_LOOT), 0u);
  stand(11.9f, 12.9f);  // on the tile beside it
  EXPECT_FALSE(walksAfter(7));
  EXPECT_EQ(sent(ITEM_LOOT), 1u);
}
