#include "upgrade/windows/item_upgrade.h"

#include "data/defines.h"
#include "items/windows/common_item_info.h"
#include "tests/upgrade/fixture.h"

using Tab = UIItemUpgradeTab;

struct ItemUpgradeTest : UpgradeTest {
  UIItemUpgrade& upgrade = make<UIItemUpgrade>("item-upgrade");
  UIWindow& window = *upgrade._window;
  UIItemSlot& picked = make<UIItemSlot>("item-slot");

  void open(i32 slot, const std::string& what, u8 storage = 1) {
    game(str("STORAGE_ITEM_UPDATE u8 ", i32(storage), " ", slot, what));
    picked.Assign(StorageManager::GetItem(storage, slot, false));
    picked.m_SlotGroup = storage, picked.RealSlot = slot;
    kItemUpgrade->RaiseEvent(&picked);
  }
  void turnTo(i32 tab) { upgrade._tabs[size_t(tab)]->set(true); }
  i32 tab() const {
    for (i32 t = 0; t < Tab::Count; ++t)
      if (upgrade._tabs[size_t(t)]->isOn) return t;
    return Tab::None;
  }
  bool canUpgrade() const { return upgrade._upgradeButton->interactable; }
  std::string seen(sv part) { return shown(at(window, part)); }
};

TEST_F(ItemUpgradeTest, OpensOnTheFirstWayThatTheItemAllows) {
  const std::pair<u32, i32> cases[] = {{tabs({Tab::LEVEL, Tab::HARMONY_BONUS}), Tab::LEVEL},
                                       {tabs({Tab::HARMONY_BONUS, Tab::PVP}), Tab::HARMONY_BONUS},
                                       {tabs({Tab::SEED, Tab::SOCKET_EXPANSION}), Tab::SEED},
                                       {0, Tab::None}};
  for (auto [flags, first] : cases) {
    open(4, flagged(3, 5, flags));
    EXPECT_EQ(tab(), first);
    for (i32 t = 0; t < Tab::Count; ++t) EXPECT_EQ(upgrade._tabs[size_t(t)]->object->active(), (flags >> (16 + t) & 1) != 0) << t;
  }
}

TEST_F(ItemUpgradeTest, ALevelIsAskedForPaidAndTold) {
  open(4, flagged(3, 5, tabs({Tab::LEVEL, Tab::OPTION})));
  EXPECT_EQ(asked(PacketCode::ITEM_LEVEL_UPGRADE_REQUIREMENTS), (std::vector<Bytes>{{1, 4}}));
  const auto now = upgrade._slotCurrent->GetItem(), next = upgrade._slotNext->GetItem();
  EXPECT_EQ(next->level, 6);
  EXPECT_EQ(next->durability - now->durability, next->max_durability - now->max_durability);
  EXPECT_FALSE(canUpgrade());  // the costs are on their way
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 1001 u8 95 i32 0 u8 0 0");
  EXPECT_FALSE(canUpgrade());
  game("CURRENCY_UPDATE u16 7183 i64 1001 0");
  EXPECT_TRUE(canUpgrade());
  EXPECT_EQ(upgrade._cost->_priceText->color, Color()) << "no longer too much";
  game("CURRENCY_UPDATE u16 7183 i64 1000 0");
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 1000 u8 95 i32 0 u8 0 0 u16 7181 i32 2");
  EXPECT_FALSE(canUpgrade());
  game("STORAGE_ITEM_UPDATE u8 1 5" + item(7181, 2));
  game("STORAGE_ITEM_UPDATE u8 1 6" + item(7221));
  EXPECT_TRUE(canUpgrade());
  upgrade._talismanOfLuck->_toggle->set(true);
  EXPECT_EQ(upgrade._cost->_successRateText->text, "Success 100%");  // and not 105
  upgrade.HandleClickUpgrade();
  upgrade.HandleClickUpgrade();  // busy by now
  EXPECT_EQ(asked(PacketCode::ITEM_LEVEL_UPGRADE), (std::vector<Bytes>{{1, 4, 1, 0}}));
  EXPECT_TRUE(bag.IsBusy(4));
  window.Hide();
  EXPECT_TRUE(bag.IsBusy(4));
  game("ITEM_LEVEL_UPGRADE u8 7 1 4");
  EXPECT_FALSE(bag.IsBusy(4));
  EXPECT_EQ(told(), "591 ");
}

TEST_F(ItemUpgradeTest, ResultsHaveTheOrderOfTheirKind) {
  struct Case {
    i32 tab;
    const char* result;
    const char* refusal;
    const char* text;
  };
  const Case cases[] = {{Tab::PVP, "ITEM_PVP_UPGRADE u8 0 1 4 0", "ITEM_PVP_UPGRADE u8 4 1 4", "588 "},
                        {Tab::EARRING_LEVEL, "UPGRADE_EARRING_LEVEL u8 1 4 0 0", "UPGRADE_EARRING_LEVEL u8 1 4 4", "588 "},
                        {Tab::MASTERY, "ITEM_MASTERY_UPGRADE u8 1 4 0 0", "ITEM_MASTERY_UPGRADE u8 1 4 4", ""}};
  for (auto& c : cases) {
    open(4, flagged(3, 5, tabs({c.tab})));
    bag.SetBusy(4, true);
    game(c.refusal);
    EXPECT_EQ(told(), c.text);
    EXPECT_FALSE(bag.IsBusy(4));
    EXPECT_EQ(result(window), 0);
    game(c.result);
    EXPECT_EQ(result(window), 1875);
  }
}

TEST_F(ItemUpgradeTest, TheCostsOfAnotherTabAreNotShown) {
  open(4, flagged(3, 5, tabs({Tab::LEVEL, Tab::OPTION})));
  turnTo(Tab::OPTION);
  EXPECT_EQ(tab(), Tab::OPTION);  // and no other
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 10 u8 95 i32 0 u8 0 0");
  EXPECT_FALSE(canUpgrade());
  game("ITEM_OPTION_UPGRADE_REQUIREMENTS u8 60 i32 7 u8 0");
  EXPECT_TRUE(canUpgrade());
  EXPECT_EQ(seen("cost"), "Costs 0 gold|Success 60%|Reward points +7|");
}

TEST_F(ItemUpgradeTest, TheCostsOfAnotherItemAreNeitherShownNorPaid) {
  for (i32 slot : {4, 5}) open(slot, flagged(3, 5, tabs({Tab::LEVEL})));
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 10 u8 95 i32 0 u8 0 0");
  EXPECT_FALSE(canUpgrade());
  EXPECT_EQ(seen("cost").find("95%"), std::string::npos) << seen("cost");
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 20 u8 60 i32 0 u8 0 0");
  EXPECT_TRUE(canUpgrade());
  EXPECT_NE(seen("cost").find("60%"), std::string::npos) << seen("cost");
}

TEST_F(ItemUpgradeTest, TheBonusOfHarmonyIsAskedForOnce) {
  open(4, flagged(3, 5, tabs({Tab::HARMONY_BONUS})));
  EXPECT_EQ(asked(PacketCode::HARMONY_ENHANCED_REQUIREMENTS), (std::vector<Bytes>{{1, 4, 2}}));
  game("HARMONY_ENHANCED_REQUIREMENTS u8 60 i32 0 u8 0 i64 10");
  EXPECT_TRUE(canUpgrade());
  upgrade._harmonyBonusLow->set(true);
  EXPECT_FALSE(canUpgrade()) << "it has another price";
  EXPECT_EQ(asked(PacketCode::HARMONY_ENHANCED_REQUIREMENTS).back(), (Bytes{1, 4, 1}));
}

TEST_F(ItemUpgradeTest, WhatCannotBeUndoneIsAskedFirst) {
  open(4, flagged(3, 5, tabs({Tab::LEVEL, Tab::MYSTERIOUS_STONE})));
  game("ITEM_LEVEL_UPGRADE_REQUIREMENTS i64 10 u8 95 i32 0 u8 0 1");
  upgrade.HandleClickUpgrade();
  EXPECT_FALSE(bag.IsBusy(4));
  EXPECT_TRUE(asked(PacketCode::ITEM_LEVEL_UPGRADE).empty());
  upgrade._agreePanel->OnClickAgree();
  EXPECT_EQ(asked(PacketCode::ITEM_LEVEL_UPGRADE).size(), 1u);
  game("ITEM_LEVEL_UPGRADE u8 1 1 4");

  turnTo(Tab::MYSTERIOUS_STONE);
  game("ITEM_MYS_UPGRADE_REQUIREMENTS u8 60 i32 7 u8 0");
  upgrade.HandleClickUpgrade();
  EXPECT_TRUE(bag.IsBusy(4));
  ASSERT_EQ(questions().size(), 1u);
  questions()[0]->Cancel();
  EXPECT_FALSE(bag.IsBusy(4));
  upgrade.HandleClickUpgrade();
  questions().at(0)->Accept();
  EXPECT_EQ(asked(PacketCode::ITEM_MYS_UPGRADE), (std::vector<Bytes>{{1, 4}}));
}

TEST_F(ItemUpgradeTest, FollowsItsItem) {
  open(0, flagged(3, 5, tabs({Tab::LEVEL})), 0);
  game("STORAGE_ITEM_UPDATE u8 0 0" + flagged(3, 6, tabs({Tab::LEVEL})));
  EXPECT_EQ(upgrade._slotNext->GetItem()->level, 7);
  game("STORAGE_ITEM_REMOVE u8 0 0");
  EXPECT_FALSE(window.IsOpen());
  constexpr u32 kBroken = 64;
  open(4, flagged(3, 5, tabs({Tab::LEVEL}) | kBroken, "u8 0 0", " i32 60"));
  EXPECT_FALSE(window.IsOpen());
  EXPECT_EQ(told(), "2243 ");
}

TEST_F(ItemUpgradeTest, WhatWearsDownWhileItIsRefusedCanBeTriedAgain) {
  const std::string worn = flagged(3, 5, tabs({Tab::UPGRADE}));
  auto tell = [&] { game("ITEM_UPGRADE_REQUIREMENTS" + item(4) + " i64 10 u8 60 i32 0 u8 0 0"); };
  open(0, worn, 0);
  tell();
  upgrade.HandleClickUpgrade();
  game("STORAGE_ITEM_UPDATE u8 0 0" + worn);
  game("ITEM_UPGRADE u8 5 0 0");
  EXPECT_EQ(asked(PacketCode::ITEM_UPGRADE_REQUIREMENTS).size(), 2u);
  tell();
  EXPECT_TRUE(canUpgrade());
}

TEST_F(ItemUpgradeTest, Previews) {
  the<ItemDefine>().MAX_OPTION = 4;
  auto next = [](i32 tab, auto change) {
    Item i(3);
    change(i);
    ItemUpgrade::Preview(tab, i, false);
    return i;
  };
  EXPECT_TRUE(next(Tab::OPTION, [](Item&) {}).IsRandomOption);
  EXPECT_EQ(next(Tab::OPTION, [](Item& i) { i.Option = 4; }).Option, 0);
  auto wings = [](u8 level) { return [level](Item& i) { i.WingsElementalOptions = {1}, i.WingsElementalLevel = level; }; };
  EXPECT_EQ(next(Tab::WINGS_ELEMENTAL, wings(14)).WingsElementalLevel, 15);
  EXPECT_TRUE(next(Tab::WINGS_ELEMENTAL, wings(15)).WingsElementalOptions.empty());
  the<ItemDefine>().ClassicHarmony = true;
  EXPECT_EQ(next(Tab::HARMONY_BONUS, [](Item& i) { i.harmony = 0x2C; }).harmony, 0x2D);
  EXPECT_EQ(next(Tab::HARMONY_BONUS, [](Item& i) { i.harmony = 0x2D; }).harmony, 0x2D);
  EXPECT_EQ(next(Tab::SOCKET_EXPANSION, [](Item&) {}).SocketOptions.size(), 1u);
}

// ---- sockets ------------------------------------------------------------------------------------------------------
TEST_F(ItemUpgradeTest, ASeedGoesIntoASocketAndOutOfIt) {
  game("STORAGE_ITEMS u8 1 u8 7" + item(6244) + " u8 8" + item(6245) + " u8 9" + item(6246));
  open(4, flagged(3, 5, tabs({Tab::SEED}), "u8 0 3 3 0 255 0 255 0"));  // the first socket has what 6245 does
  EXPECT_TRUE(usable(*upgrade._seeds->_sockets[1]->object));
  EXPECT_FALSE(usable(*upgrade._seeds->_sockets[3]->object));
  kSocketSelect->RaiseEvent(1);
  game("ITEM_UPGRADE_SEED_SPHERE_LIST u8 1 2");  // the player was faster
  EXPECT_TRUE(asked(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).empty());
  std::vector<UISeedSphereItem*> rows;
  upgrade._seeds->_seedSphereList->all(rows);
  ASSERT_EQ(rows.size(), 1u);
  rows[0]->HandleClick();
  EXPECT_EQ(asked(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS), (std::vector<Bytes>{{1, 1, 7, 1}}));
  EXPECT_EQ(upgrade._slotNext->GetItem()->GetSocketOption(1)->Id, 0);
  game("ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS u8 1 90 i32 0 u8 0");
  upgrade.HandleClickUpgrade();
  EXPECT_EQ(asked(PacketCode::ITEM_SEED_SPHERE_UPGRADE), (std::vector<Bytes>{{1, 1, 4, 1, 7}}));
  game("ITEM_SEED_SPHERE_UPGRADE u8 11 1 1 4");
  EXPECT_EQ(told(), "602 ");
  EXPECT_FALSE(bag.IsBusy(4));

  kSocketSelect->RaiseEvent(0);
  EXPECT_EQ(asked(PacketCode::ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS).at(1), (Bytes{2, 1, 4, 0}));
  game("ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS u8 2 90 i32 0 u8 0");
  upgrade.HandleClickUpgrade();
  EXPECT_EQ(asked(PacketCode::ITEM_SEED_SPHERE_UPGRADE).at(1), (Bytes{2, 1, 4, 0, 0}));
}

TEST_F(ItemUpgradeTest, ASeedThatIsChosenForTheNextItemStaysSo) {
  const std::string socket = flagged(3, 5, tabs({Tab::SEED}), "u8 0 1 255 0");
  game("STORAGE_ITEMS u8 1 u8 7" + item(6244) + " u8 8" + item(6244));
  for (i32 slot : {4, 5}) {
    open(slot, socket);
    game("ITEM_UPGRADE_SEED_SPHERE_LIST u8 1");
    kSocketSelect->RaiseEvent(0);
    kSeedSelect->RaiseEvent(slot + 3);
    if (slot == 4) game("ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS u8 1 90 i32 0 u8 0");
    upgrade.HandleClickUpgrade();
  }
  game("STORAGE_ITEM_REMOVE u8 1 7");
  game("ITEM_SEED_SPHERE_UPGRADE u8 1 1 1 4");
  game("ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS u8 1 90 i32 0 u8 0");
  EXPECT_TRUE(canUpgrade());
}

TEST_F(ItemUpgradeTest, RanksOfAGemAreOpenedOneAfterTheOther) {
  constexpr u16 kGem = 6365;
  struct Case {
    const char* ranks;
    const char* available;
  };
  auto offer = [&](i32 price) {
    game(str("QUELT_UPGRADE_DATA u8 1 0 f32 70 i64 10 u16 7181 i32 1 u8 1 1 f32 80 i64 ", price,
             " u16 7182 i32 1 u8 0 0 f32 70 i64 10 u16 7181 i32 1"));
  };
  for (auto& c : {Case{"u8 0 0", "100"}, Case{"u8 1 1 6 0", "100"}, Case{"u8 1 1 7 0", "110"}, Case{"u8 1 1 10 0", "010"}}) {
    open(4, flagged(kGem, 0, tabs({Tab::QUELT}), c.ranks));
    std::string available;
    for (auto& row : upgrade._gems->_queltSockets) available += usable(*row->object) ? '1' : '0';
    EXPECT_EQ(available, c.available) << c.ranks;
    offer(15);
  }
  kGemRankSelect->RaiseEvent(0);  // as high as it gets
  EXPECT_TRUE(dialogs.empty());
  kGemRankSelect->RaiseEvent(1);
  ASSERT_EQ(questions().size(), 1u);
  offer(20);
  questions()[0]->Accept();  // at a price that is no more
  EXPECT_TRUE(questions().empty() && asked(PacketCode::QUELT_UPGRADE_RANK).empty());
  kGemRankSelect->RaiseEvent(1);
  ASSERT_EQ(questions().size(), 1u);
  open(5, flagged(kGem, 0, tabs({Tab::QUELT}), "u8 1 1 10 0"));
  questions()[0]->Accept();  // about a gem that is chosen no more
  EXPECT_TRUE(questions().empty() && asked(PacketCode::QUELT_UPGRADE_RANK).empty());
  open(4, flagged(kGem, 0, tabs({Tab::QUELT}), "u8 1 1 10 0"));
  kGemRankSelect->RaiseEvent(1);
  EXPECT_TRUE(questions().empty()) << "its price is not known yet";
  offer(20), offer(20);
  kGemRankSelect->RaiseEvent(1);
  questions().at(0)->Accept();
  EXPECT_EQ(asked(PacketCode::QUELT_UPGRADE_RANK), (std::vector<Bytes>{{1, 4, 1}}));
  EXPECT_TRUE(bag.IsBusy(4));
  game("QUELT_UPGRADE_RANK u8 1 4 1 0 1");
  EXPECT_FALSE(bag.IsBusy(4));
  EXPECT_EQ(result(window), 1875);
}
