// What the realm gives to those who are new: nothing for ever, nothing in vain.
#include "data/language.h"
#include "items/item_kind.h"
#include "realm/effects.h"
#include "realm/items.h"
#include "realm/realm.h"
#include "realm/world.h"
#include "tests/items/fixture.h"

using enum PacketCode;

struct FirstEvening : StorageTest {
  RealmCharacter& player = account.characters[3];  // of level 7
  FirstEvening() {
    OutPacket(CHARACTER_SELECT).AddUInt32(player.id).Send();
    OutPacket(LOADED_WORLD_SCENE).Send();
    sent(CHARACTER_SELECT);
    settle();
  }
  void put(u8 slot, RealmItem item) {
    player.bag[slot] = std::move(item);
    showItem(**std::ranges::find_if(realm.peers, [](auto& p) { return p->character; }), 1, slot);
    settle();
  }
  void use(u8 slot) { OutPacket(ITEM_USE).AddUInt8(1).AddUInt8(slot).Send(), settle(); }
};

TEST_F(FirstEvening, WhatLiesOnTheSquareIsFoundOnce) {
  addGround(realm);  // answers in place of the fixture
  player.bag.clear(), player.gold = 0;
  const auto all = realm.state.lying;
  ASSERT_FALSE(all.empty());
  i64 worth = 0;
  for (i32 again = 0; again < 2; ++again)
    for (auto& [index, lies] : all) OutPacket(ITEM_LOOT).AddUInt32(index).Send();
  settle();
  pass(15);
  for (auto& [index, lies] : all) OutPacket(ITEM_LOOT).AddUInt32(index).Send();
  settle();
  for (auto& [slot, item] : player.bag) worth += priceOf(realm.tables, item);
  EXPECT_EQ(player.bag.size() + (player.gold > 0), all.size());
  EXPECT_LT(worth + player.gold, 500);
}

TEST_F(FirstEvening, RepairsCostWhatIsMissing) {
  constexpr u8 kWhole = 1, kWorn = 2, kArrows = 3;
  player.bag.clear(), player.gold = 1000;
  put(kWhole, realm.tables.fresh(24, 1, 2));
  put(kWorn, {.id = 24, .durability = 5, .level = 2});
  put(kArrows, {.id = 2063, .durability = 200});
  const i32 greatest = bag.GetItem(kWhole)->max_durability;
  EXPECT_EQ(player.bag[kWhole].durability, greatest);
  EXPECT_FALSE(bag.GetItem(kWhole)->HasChainedId(ItemChainedFlag::REPAIR));
  const i64 price = bag.GetItem(kWorn)->RepairPrice;
  EXPECT_GT(price, 0);
  for (i32 again = 0; again < 2; ++again) OutPacket(ITEM_REPAIR).AddUInt8(1).AddUInt8(255).Send(), settle();
  EXPECT_EQ(player.gold, 1000 - price);
  EXPECT_EQ(bag.GetItem(kWorn)->durability, greatest);
  EXPECT_EQ(player.bag[kArrows].durability, 200);
}

TEST_F(FirstEvening, WhatWasBetteredIsStillWhole) {
  constexpr u16 kRiverstone = 7184, kDuskStone = 7181;
  player.bag = {{1, {.id = kRiverstone, .durability = 50}}, {2, {.id = kDuskStone, .durability = 50}}};
  player.gold = 1'000'000;
  put(0, realm.tables.fresh(24));
  for (i32 tries = 0; tries < 20 && player.bag[0].level < 3; ++tries)
    OutPacket(ITEM_LEVEL_UPGRADE).AddUInt8(1).AddUInt8(0).AddBool(false).AddBool(false).Send(), settle();
  ASSERT_EQ(bag.GetItem(0)->level, 3);
  EXPECT_FALSE(bag.GetItem(0)->HasChainedId(ItemChainedFlag::REPAIR));
}

// Whatever isn't worn says what it is good for; what one would use, can be used.
TEST_F(FirstEvening, EachThingIsGoodForSomething) {
  constexpr u8 kMoney = 54, kScroll = 52, kBox = 55;                                           // families
  constexpr u16 kNobodyHasYet[] = {6214, 6710, 6811, 7190, 7388, 7408, 7409}, kSealed = 7378;  // kSealed: a smith opens it
  player.leftFrom = RealmPlace();
  for (auto& facts : realm.tables.items) {
    if (std::ranges::find(kNobodyHasYet, facts.id) != std::end(kNobodyHasYet) || facts.family == kMoney) continue;
    SCOPED_TRACE(LanguageManager::GetText(LanguageFile::ItemName, facts.id));
    auto* own = DatabaseManager::GetItemToolTip(facts.id);
    const bool isExplained = own && std::ranges::any_of(own->TextList, [](auto& line) {
                               return !LanguageManager::GetText(LanguageFile::ItemToolTipText, line.TextId).empty();
                             });
    EXPECT_TRUE(facts.slot >= 0 || DatabaseManager::GetFyrlInfo(facts.id) || isExplained);
    const bool isForUse = facts.family == kScroll || facts.family == kBox || facts.family == ItemKind2::POTION;
    if (!isForUse || facts.id == kSealed) continue;
    player.bag.clear();
    player.powers = {1, 1, 1, 1};
    put(0, {.id = facts.id});
    EXPECT_TRUE(bag.GetItem(0) && bag.GetItem(0)->HasChainedId(ItemChainedFlag::USABLE));
    use(0);
    EXPECT_TRUE(!player.bag.contains(0) || player.bag[0].id != facts.id);
  }
}

TEST_F(FirstEvening, TheDailyBonusBeginsWithTheFirstDay) {
  std::vector<u8> days;  // 0 later, 1 today, 2 taken
  PacketReceiver::RegisterCallback(DAILY_BONUS_DATA, &owner, [&](InPacket& p) {
    p.Skip(8 + 8 + 1);
    for (i32 left = p.GetInt32(); left > 0; --left) days.push_back(p.GetUInt8()), Item::ConvertFromPacket(p);
  });
  OutPacket(DAILY_BONUS_DATA).Send();
  settle();
  ASSERT_GT(days.size(), 1u);
  EXPECT_EQ(days[0], 1);
  EXPECT_EQ(days[1], 0);
}

TEST_F(FirstEvening, ScrollsWorkForAWhile) {
  Peer& me = **std::ranges::find_if(realm.peers, [](auto& p) { return p->character; });
  player.effects.clear();
  struct Case {
    u16 item;
    Effect effect;
    f32 gain;
  };
  for (auto& c : {Case{7680, kLightFeet, 25}, {7681, kOathOfGrowth, 50}, {7682, kWayHome, 0}}) {
    SCOPED_TRACE(c.item);
    put(0, {.id = c.item, .durability = 2});
    use(0);
    EXPECT_EQ(player.bag[0].durability, 1);
    EXPECT_TRUE(isUnder(me, c.effect));
    EXPECT_EQ(gainBy(me, c.effect), c.gain);
    pass(100'000);
    EXPECT_FALSE(isUnder(me, c.effect));
  }
}
