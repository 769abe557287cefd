#include "tests/upgrade/fixture.h"
#include "ui/number_input.h"
#include "upgrade/windows/socket_rows.h"

// ---- seeds --------------------------------------------------------------------------------------------------------
struct SeedMasterTest : UpgradeTest {
  UIWindow& window = make<UIWindow>("seed-master");
  static constexpr const char* kMaking =
      "SEED_MASTER_OPEN u8 80 i32 12 u8 0 i64 300 u8 20 u8 1 0 u16 7181 i32 2 u8 1 u16 6244 1 u8 ";
  bool can(sv button) { return usable(at(window, button)); }
  void amount(i64 n) { window.object->inside<UINumberInput>(true)->SetValue(n, true, true); }
  std::vector<i32> listed() {
    std::vector<UISeedSphereItem*> rows;
    at(window, "seedSphereScroll").all(rows);
    std::vector<i32> slots;
    for (auto* row : rows) slots.push_back(row->_slot->RealSlot);
    return slots;
  }
  void pick(sv cell) { at(window, cell).get<UIItemSlot>()->onLeftClick.raise(at(window, cell).get<UIItemSlot>()); }
};

TEST_F(SeedMasterTest, SeveralAreMadeAtOnce) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 6));
  game(str(kMaking, 0));
  EXPECT_FALSE(at(window, "upgradeToggle").active());
  amount(3);
  EXPECT_TRUE(can("buttonCreate"));
  EXPECT_EQ(shown(at(window, "costCreate")), "Costs 900 gold|Success 80%|Reward points +12|");
  click(window, "buttonCreate");
  EXPECT_EQ(asked(PacketCode::SEED_MASTER_CREATE), (std::vector<Bytes>{{3, 0}}));
  game("SEED_MASTER_CREATE u8 0 u16 1" + item(6244) + " u8 0");
  EXPECT_EQ(result(window), 1875);
  amount(4);  // too little of both
  EXPECT_FALSE(can("buttonCreate"));
  game("SEED_MASTER_CREATE u8 5");
  EXPECT_EQ(told(), "846 ");
}

TEST_F(SeedMasterTest, ASeedRipensByAnotherOfItsLevel) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(6244) + " u8 5" + item(6250) + " u8 7" + item(6245));
  game(str(kMaking, "1 0 60 i32 40 u8 0 i64 250 u8 0"));
  at(window, "upgradeToggle").get<Toggle>()->set(true);
  pick("slotCurrent");
  EXPECT_EQ(listed(), (std::vector<i32>{3, 7}));  // nothing is known of ripe ones
  kSeedMasterSelect->RaiseEvent(3);
  EXPECT_EQ(at(window, "slotNext").get<UIItemSlot>()->GetItem()->Id, 6250);
  pick("slotSacrifice");
  EXPECT_EQ(listed(), (std::vector<i32>{7}));
  EXPECT_FALSE(can("buttonUpgrade"));
  kSeedMasterSelect->RaiseEvent(7);
  EXPECT_TRUE(can("buttonUpgrade"));
  UserManager::StorageItemMove(StorageType::Inventory, 7, StorageType::Inventory, 5);
  click(window, "buttonUpgrade");  // by now another one may lie there
  EXPECT_EQ(sent(PacketCode::SEED_MASTER_UPGRADE), 0u);
  game("STORAGE_ITEM_MOVE u8 0 1 7 1 5");  // refused
  click(window, "buttonUpgrade");
  EXPECT_EQ(asked(PacketCode::SEED_MASTER_UPGRADE), (std::vector<Bytes>{{3, 7}}));
  EXPECT_TRUE(bag.IsBusy(3) && bag.IsBusy(7));
  game("STORAGE_ITEM_REMOVE u8 1 7");
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(6250));
  game("SEED_MASTER_UPGRADE u8 3 7 0 0");
  EXPECT_FALSE(bag.IsBusy(3));
  EXPECT_EQ(at(window, "slotCurrent").get<UIItemSlot>()->GetItem()->Id, 6250);
  EXPECT_FALSE(at(window, "slotSacrifice").get<UIItemSlot>()->IsAssigned());
  EXPECT_FALSE(can("buttonUpgrade"));
}

TEST_F(SeedMasterTest, WhatRipeningHasTakenCannotBeUsedToMakeOne) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 2));
  game(str(kMaking, "1 0 60 i32 40 u8 0 i64 250 u8 0"));
  EXPECT_TRUE(can("buttonCreate"));
  at(window, "upgradeToggle").get<Toggle>()->set(true);
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(7181, 1));
  at(window, "createToggle").get<Toggle>()->set(true);
  EXPECT_EQ(shown(at(window, "materialListCreate")), "1 / 2|");
  EXPECT_FALSE(can("buttonCreate"));
}

TEST_F(SeedMasterTest, ASeedMayRipenAfterTheAnswer) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(6244) + " u8 7" + item(6245));
  game(str(kMaking, "2 0 60 i32 40 u8 0 i64 250 u8 0 1 30 i32 40 u8 0 i64 400 u8 0"));
  at(window, "upgradeToggle").get<Toggle>()->set(true);
  pick("slotCurrent");
  kSeedMasterSelect->RaiseEvent(3);
  pick("slotSacrifice");
  kSeedMasterSelect->RaiseEvent(7);
  click(window, "buttonUpgrade");
  game("SEED_MASTER_UPGRADE u8 3 7 0 0");
  game("STORAGE_ITEM_REMOVE u8 1 7");
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(6250));
  const auto chosen = at(window, "slotCurrent").get<UIItemSlot>()->GetItem();
  EXPECT_TRUE(chosen && chosen->Id == 6250);
  EXPECT_EQ(shown(at(window, "costUpgrade")), "Costs 400 gold|Success 30%|Reward points +40|");
}

TEST_F(SeedMasterTest, AfterAFailureAnotherSeedIsChosen) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(6244) + " u8 7" + item(6245) + " u8 8" + item(6246));
  game(str(kMaking, "1 0 60 i32 40 u8 0 i64 250 u8 0"));
  at(window, "upgradeToggle").get<Toggle>()->set(true);
  game("SEED_MASTER_UPGRADE u8 3 7 1");
  game("STORAGE_ITEM_REMOVE u8 1 7");
  EXPECT_EQ(listed(), (std::vector<i32>{3, 8})) << "of those that are left";
  kSeedMasterSelect->RaiseEvent(3);
  pick("slotSacrifice");
  kSeedMasterSelect->RaiseEvent(8);
  game("SEED_MASTER_UPGRADE u8 5 7 1");
  EXPECT_TRUE(can("buttonUpgrade")) << "these are the next ones";
  at(window, "createToggle").get<Toggle>()->set(true);
  game("SEED_MASTER_UPGRADE u8 3 8 1");
  EXPECT_FALSE(at(window, "seedSpherePanel").active()) << "the player makes new ones by now";
}

// ---- the tesseract ------------------------------------------------------------------------------------------------
struct TesseractTest : UpgradeTest {
  UIWindow& window = make<UIWindow>("tesseract");
  static std::string costs(i32 rate, i32 more, i32 talisman) {
    return str(" u8 0 i64 300 u8 ", rate, " ", more, " i32 5 u8 0 ", talisman, " ", talisman);
  }
  using MarketTest::at;
  static SceneObject& at(SceneObject& o, sv name) { return *o.find(name); }
  std::string rate(sv section) { return shown(at(at(window, section), "successRateText")); }
  TesseractTest() { game("TESSERACT_OPEN"); }
};

TEST_F(TesseractTest, MakesWhatIsChosen) {
  game("TESSERACT_CREATE_SECTION u8 2 u32 7 u16 7181 u32 8 u16 7182");
  EXPECT_EQ(asked(PacketCode::TESSERACT_CREATE_REQUIREMENTS), (std::vector<Bytes>{{7, 0, 0, 0}}));
  game("TESSERACT_APPLY_REQUIREMENTS" + costs(1, 0, 0) + " u32 0");  // of the other section
  EXPECT_EQ(rate("create"), "");
  game("TESSERACT_CREATE_REQUIREMENTS" + item(7181) + costs(120, 0, 0) + " i32 1");
  EXPECT_EQ(rate("create"), "Success 100%|");
  EXPECT_FALSE(at(window, "amountInput").active());
  game("TESSERACT_CREATE_REQUIREMENTS" + item(7181) + costs(50, 5, 1) + " i32 9");
  at(*window.object->find("create"), "toggle").get<Toggle>()->set(true);
  EXPECT_NE(rate("create").find("65%"), std::string::npos);
  auto& amount = *window.object->inside<UINumberInput>();
  amount.SetValue(3, true, true);
  click(window, "button");
  ASSERT_EQ(dialogs.size(), 1u);
  amount.SetValue(4, true, true);  // too expensive, and not what was asked
  EXPECT_FALSE(usable(at(window, "button")));
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::TESSERACT_CREATE), (std::vector<Bytes>{{7, 0, 0, 0, 1, 3, 0, 0, 0}}));
  game("TESSERACT_CREATE u8 3");
  dialogs.erase(dialogs.begin());
  EXPECT_EQ(told(), "850 ");
  for (i32 next : {4, 5}) {  // made were 4
    amount.SetValue(next, true, true);
    game("TESSERACT_CREATE_REQUIREMENTS" + item(7181) + costs(50, 5, 1) + " i32 9");
    EXPECT_EQ(amount.Value(), next == 4 ? 1 : 5) << "what was pressed since counts";
  }

  const size_t before = sent(PacketCode::TESSERACT_CREATE_REQUIREMENTS);
  window.Hide();
  window.Show();
  game("TESSERACT_CREATE u8 1");  // of what was made before
  EXPECT_EQ(sent(PacketCode::TESSERACT_CREATE_REQUIREMENTS), before) << "of nothing, which nobody answers";
}

TEST_F(TesseractTest, ChangesAnItemAndShowsItAnew) {
  at(window, "applyToggle").get<Toggle>()->set(true);
  game("TESSERACT_APPLY_SECTION u8 1 u32 7 u16 7181");
  game("TESSERACT_APPLY_REQUIREMENTS" + costs(50, 0, 0) + " u32 4");
  game("STORAGE_ITEMS u8 1 u8 4" + item(3));
  game("TESSERACT_APPLY_ITEM_LIST i32 0");
  EXPECT_EQ(told(), "2746 ");
  game("TESSERACT_APPLY_ITEM_LIST i32 1 u8 1 4" + item(3));
  EXPECT_TRUE(at(window, "itemListPanel").active());
  the<Frame>().run(0);
  at(window, "itemList").inside<Button>()->click();
  dialogs.at(0).OnAccept();
  const Bytes shown{7, 0, 0, 0, 1, 4};
  EXPECT_EQ(asked(PacketCode::TESSERACT_APPLY_SELECT_ITEM), (std::vector<Bytes>{shown}));
  game("TESSERACT_APPLY_SELECT_ITEM u8 0" + item(3) + item(3) + " u8 4 1 1 0");
  auto& button = at(*window.object->find("apply"), "button");
  EXPECT_TRUE(usable(button));
  button.get<Button>()->click();
  dialogs.at(1).OnAccept();
  EXPECT_EQ(asked(PacketCode::TESSERACT_APPLY), (std::vector<Bytes>{{7, 0, 0, 0, 1, 4, 0}}));
  game("TESSERACT_APPLY u8 0");
  game("TESSERACT_APPLY_REQUIREMENTS" + costs(50, 0, 0) + " u32 4");
  EXPECT_EQ(asked(PacketCode::TESSERACT_APPLY_SELECT_ITEM), (std::vector<Bytes>{shown, shown}));
  dialogs.clear();
  game("TESSERACT_APPLY_SELECT_ITEM u8 1");
  EXPECT_EQ(told(), "") << "it has worked: that it can't be done twice was not asked";
  IntEventChannelSO::find("Tesseract/SelectEntryEvent")->RaiseEvent(8);
  game("TESSERACT_APPLY_SELECT_ITEM u8 0" + item(3) + item(3) + " u8 4 1 1 0");  // what the entry before would make of it
  EXPECT_FALSE(at(window, "slotCurrent").get<UIItemSlot>()->IsAssigned());
}
