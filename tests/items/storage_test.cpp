#include <gmock/gmock.h>

#include "items/storage.h"
#include "realm/realm.h"
#include "tests/items/fixture.h"

#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "data/database.h"
#include "data/formula.h"
#include "items/chosen_item.h"
#include "ui/popup.h"

TEST_F(StorageTest, TheServerFillsAndChangesStorages) {
  listen(bag, "b");
  game("STORAGE_ITEMS u8 1 3" + item(7169, 20) + " u8 7" + item(24));
  EXPECT_EQ(heard(), "b3=7169 b7=24 ball ");
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(7169, 5));  // the same kind: nothing new
  game("STORAGE_ITEM_UPDATE u8 1 4" + item(7169, 20));
  game("STORAGE_ITEM_UPDATE u8 1 7" + item(25));
  EXPECT_EQ(heard(), "b3=7169 ball b4=7169! ball b7=25! ball ");
  EXPECT_EQ(bag.GetItemAmount(7169), 25);
  EXPECT_EQ(bag.GetItemAmount(60000), 0);
  EXPECT_EQ(bag.SearchItem(7169), 3);

  game("STORAGE_ITEM_REMOVE u8 1 9");
  game("ITEM_PRICE u8 1 3 i64 700 u8 4 i64 800");
  EXPECT_EQ(bag.GetItem(4)->Price, 800);
  EXPECT_EQ(heard(), "b9- ball ");
  game("STORAGE_ITEMS u8 1");
  EXPECT_EQ(heard(), "b3- b4- b7- ball ");
  for (int other : {4, 23, 255}) game(str("STORAGE_ITEMS u8 ", other, " 3", item(24)));  // no storages
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_EQ(heard(), "");
}

TEST_F(StorageTest, AnAccountThatMayNotKeepsItsThingsUsable) {
  game("STORAGE_ITEMS u8 1 3" + item(24));
  UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::Inventory, 0);
  game("NOT_AUTHORIZED");
  EXPECT_FALSE(bag.IsBusy(3));
  EXPECT_EQ(bag.GetFreeSlot(), 0);
}

TEST_F(StorageTest, PagesHoldThirtySlots) {
  std::string full = "STORAGE_ITEMS u8 1";
  for (int slot = 0; slot < 30; ++slot) full += str(" u8 ", slot, item(24));
  game(full);
  EXPECT_EQ(bag.GetFreeSlot(), -1);
  game("STORAGE_EXPANSIONS u8 1 1");
  EXPECT_EQ(bag.GetFreeSlot(), 30);
  EXPECT_EQ(bag.GetFreeSlot(0), -1);
  EXPECT_EQ(bag.GetFreeSlot(2), -1);
  EXPECT_EQ(bag.GetFreeSlotsInExpansion(1), 30);
  EXPECT_EQ(bag.GetSlots(), std::pair(30, 60));

  int turned = 0;
  bag.OnChangeExpansion.on(&owner, [&] { ++turned; });
  kInventoryBagSelect->RaiseEvent(1);
  kInventoryBagSelect->RaiseEvent(2);
  EXPECT_EQ(turned, 1);

  UserManager::MoveItemToExpansion(StorageType::Inventory, 5, 0, StorageType::ExpansionI);
  EXPECT_EQ(sent(PacketCode::STORAGE_ITEM_MOVE), 0u);
  UserManager::MoveItemToExpansion(StorageType::Inventory, 5, 1, StorageType::ExpansionI);
  EXPECT_EQ(bag.GetFreeSlot(), 31) << "before the answer, too, each thing needs a place of its own";
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE).at(0), (Bytes{1, 5, 1, 30}));
  game("STORAGE_ITEM_MOVE u8 0 1 5 1 30");  // refused
  EXPECT_EQ(bag.GetFreeSlot(), 30);
}

TEST_F(StorageTest, AMoveMayBeToldAsNewsOfBothStorages) {
  game("STORAGE_ITEMS u8 5 0" + item(24));
  UserManager::StorageItemMove(StorageType::Trade01, 0, StorageType::Inventory);
  game("STORAGE_ITEM_REMOVE u8 5 0");
  game("STORAGE_ITEM_UPDATE u8 1 0" + item(24));
  EXPECT_EQ(TradeManager::Instance()->GetFreeSlot(), 0);
  game("STORAGE_ITEM_REMOVE u8 1 0");
  EXPECT_EQ(bag.GetFreeSlot(), 0);
}

TEST_F(StorageTest, WhatMovesStaysBusyUntilTheServerHasAnswered) {
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  const std::string drunkOf = "STORAGE_ITEM_UPDATE u8 1 2" + item(7169, 89), found = "STORAGE_ITEM_UPDATE u8 1 7" + item(24);
  const std::string answers[] = {
      "STORAGE_ITEM_MOVE u8 0 1 2 1 7",        "STORAGE_ITEM_MOVE u8 2 1 2 1 7", "STORAGE_ITEM_REMOVE u8 1 2", "NOT_AUTHORIZED",
      "STORAGE_ITEMS u8 1 2" + item(7169, 89), "STORAGE_ITEM_MOVE u8 0 1 4 1 5"};  // to a later request
  auto move = [](i32 from, i32 to) { UserManager::StorageItemMove(StorageType::Inventory, from, StorageType::Inventory, to); };
  auto isFree = [this] { return !bag.IsBusy(2) && !bag.IsBusy(7) && !bag.IsMoving(7); };
  for (auto& news : {drunkOf, found})
    for (auto& answer : answers) {
      game("STORAGE_ITEMS u8 1 2" + item(7169, 90) + " u8 4" + item(25));
      move(2, 7);
      game(news);
      move(2, 8);  // is not asked: something else may lie there by then
      EXPECT_TRUE(bag.IsBusy(2) && bag.IsMoving(7)) << answer;
      move(4, 5);
      game(answer);
      EXPECT_TRUE(isFree()) << news << answer;
    }
  game("STORAGE_ITEMS u8 1 2" + item(7169, 90));
  move(2, 7);
  game(drunkOf), game(found);  // of both, but the potions are not there yet
  EXPECT_TRUE(bag.IsBusy(2) && bag.IsBusy(7));
  game("STORAGE_ITEM_UPDATE u8 1 7" + item(7169, 89)), game("STORAGE_ITEM_UPDATE u8 1 2" + item(24));
  EXPECT_TRUE(isFree());
  EXPECT_EQ(sent(PacketCode::STORAGE_ITEM_MOVE), 2 * 2 * std::size(answers) + 1);
}

TEST_F(StorageTest, APileThatGrowsIsStillBeingUsed) {
  testAnswers(PacketCode::ITEM_USE);
  stand(50, 50);
  auto pile = [&](i32 amount) { game("STORAGE_ITEM_UPDATE u8 1 2" + item(7169, amount)); };
  for (bool isAnswered : {false, true}) {
    pile(5);
    UserManager::ItemUse(2);
    pile(6);  // one was found
    EXPECT_TRUE(bag.IsBusy(2));
    isAnswered ? game("ITEM_USE u8 1 2 5") : pile(5);
    EXPECT_FALSE(bag.IsBusy(2));
  }
}

TEST_F(StorageTest, ThingsMoveWhenTheServerSaysSo) {
  auto fill = [&] {
    game("STORAGE_ITEMS u8 1 3" + item(24));
    game("STORAGE_ITEMS u8 2 7" + item(7169, 9));
    bag.SetItemPrice(3, 50);
  };
  fill();
  listen(bag, "b");
  listen(chest, "c");
  UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::Warehouse, 7);
  EXPECT_EQ(heard(), "b3busy c7busy ball ");
  EXPECT_TRUE(bag.IsBusy(3));

  game("STORAGE_ITEM_MOVE u8 2 1 3 2 7");
  EXPECT_EQ(heard(), "b3free c7free c7- b3- c7=24 b3=7169 ball ");
  EXPECT_EQ(chest.GetItem(7)->Price, 50);
  EXPECT_EQ(bag.GetItem(3)->durability, 9);
  game("STORAGE_ITEM_MOVE u8 1 1 3 1 4");
  EXPECT_EQ(heard(), "b3free b4free b4- b3- b4=7169 ball ");
  game("STORAGE_ITEM_MOVE u8 1 1 3 1 4");  // nothing there any more
  EXPECT_EQ(heard(), "b3free b4free ball ");

  for (const char* refusal : {"0", "4"}) {  // refused, locked for an hour
    fill();
    UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::Warehouse, 7);
    game(str("STORAGE_ITEM_MOVE u8 ", refusal, " 1 3 2 7 i64 3600"));
    EXPECT_FALSE(bag.IsBusy(3) || chest.IsBusy(7)) << refusal;
    EXPECT_EQ(bag.GetItemID(3), 24) << refusal;
  }
  UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::Warehouse, 7);
  game("STORAGE_ITEM_MOVE u8 3 1 3 2 7");
  EXPECT_TRUE(bag.IsBusy(3) && chest.IsBusy(7)) << "others do not end the request";
  heard();
  UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::Warehouse, 300);  // would be slot 44 on the wire
  UserManager::StorageItemMove(StorageType::Inventory, 3, StorageType::None, 1);
  EXPECT_EQ(heard(), "");
}

TEST_F(StorageTest, RefusalsAreTold) {
  struct Case {
    const char* packet;
    i32 title, content;
  };
  const Case cases[] = {
      {"ITEM_USE u8 1 3 2", 871, 320},
      {"ITEM_MULTIUSE u8 1 3 7", 871, 857},
      {"ITEM_USE u8 1 3 8", -1, 0},
      {"ITEM_DROP u8 1 3 f32 1 1 u8 3", 871, 862},
      {"ITEM_DROP u8 1 3 f32 1 1 u8 10", 871, 864},
      {"ITEM_DROP u8 1 3 f32 1 1 u8 0", -1, 0},
      {"ITEM_SPLIT u8 9 1 3", 871, 870},
      {"ITEM_SPLIT u8 10 1 3", -1, 0},
      {"BROKEN_ITEM_RESTORE u8 1 3 4", 1312, 1316},
      {"PURCHASE_EXPANSION u8 0 2", 0, 1344},
  };
  make<UIPopUpManager>("popups");
  std::vector<PopUpData> shown;
  kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { shown.push_back(std::move(d)); });
  game("STORAGE_ITEMS u8 1 3" + item(7169, 9));
  for (auto& c : cases) {
    shown.clear();
    game(c.packet);
    ASSERT_EQ(shown.size(), c.title == -1 ? 0u : 1u) << c.packet;
    if (shown.empty()) continue;
    EXPECT_EQ(shown[0].Title.TextId, c.title) << c.packet;
    EXPECT_EQ(shown[0].Content.TextId, c.content) << c.packet;
  }
}

TEST_F(StorageTest, MoneyIsCountedByTheServerOrLiesInTheBag) {
  game("STORAGE_ITEMS u8 1 0" + item(7185, 1000));
  EXPECT_TRUE(bag.HasEnoughCurrency(7185, 1) && !bag.IsCurrency(7185));
  std::string changes;
  bag.OnUpdateCurrency.on(&owner, [&](const InventoryManager::CurrencyData& c) { changes += str(c.ID, ":", c.amount, " "); });
  game("CURRENCY_LIST u8 2 u16 7183 i64 500 0 u16 7453 i64 7 100");
  game("CURRENCY_UPDATE u16 7183 i64 450 0");
  game("CURRENCY_UPDATE u16 7288 i64 9 0");  // not in the list
  EXPECT_EQ(changes, "7183:450 ");
  EXPECT_TRUE(bag.HasEnoughCurrency(7183, 450));
  EXPECT_FALSE(bag.HasEnoughCurrency(7183, 451));
  game("CURRENCY_LIST u8 0");
  EXPECT_FALSE(bag.IsCurrency(7183));
  game("WAREHOUSE_MONEY i64 77");
  EXPECT_EQ(chest.Money, 77);
}

// ---- what is worn -------------------------------------------------------------------------------------------------
TEST_F(StorageTest, WhereAnItemIsPutOn) {
  struct Case {
    u8 classId;
    u16 group, index;
    const char* taken;  // slots
    i32 expected;
  };
  const Case cases[] = {
      {1, 0, 3, "", 0},    {1, 0, 3, "0", 1},    {1, 0, 3, "0 1", 0},      // a sword
      {13, 0, 3, "0", 0},                                                  // a class with one weapon
      {2, 4, 0, "0", 0},                                                   // a bow
      {0, 5, 0, "0", 0},   {1, 6, 0, "0", 1},                              // a staff, a shield
      {1, 13, 8, "", 10},  {1, 13, 8, "10", 11}, {1, 13, 8, "10 11", 10},  // a ring
      {1, 13, 12, "9", 9}, {1, 14, 1, "", -1},   {0, 0, 3, "", -1},        // a pendant, a potion, not for this class
  };
  for (auto& c : cases) {
    character(c.classId, 900, "9000 9000 9000 9000 9000");
    worn.RemoveItems();
    std::istringstream taken(c.taken);
    for (i32 slot; taken >> slot;) worn.AddItem(slot, std::make_shared<Item>(Item::Get(0, 0)));
    EXPECT_EQ(worn.GetEquipSlot(std::make_shared<Item>(Item::Get(u8(c.group), c.index))), c.expected)
        << c.group << "," << c.index << " of class " << i32(c.classId) << " beside " << c.taken;
  }
  character(1, 900, "9000 9000 9000 9000 9000");
  worn.RemoveItems();
  StorageManager::BeginMove(StorageType::Inventory, 2, StorageType::Wardrobe, 10);
  EXPECT_EQ(worn.GetEquipSlot(std::make_shared<Item>(Item::Get(13, 8))), 11) << "a ring is on its way to the other hand";
  worn.AddItem(9, std::make_shared<Item>(Item::Get(13, 12)));
  worn.SetBusy(9, true);
  EXPECT_EQ(worn.GetEquipSlot(std::make_shared<Item>(Item::Get(13, 12))), -1);
}

TEST_F(StorageTest, WhatCanNotBeWornSaysWhy) {
  struct Case {
    const char* what;
    u8 classId;
    i32 level;
    const char* stats;
    u16 item;
    std::string expected;
  };
  const u16 blade = Item::Get(0, 3), pendant = Item::Get(13, 12);
  const auto needed = [&](u16 id) {
    Item i(id);
    i.Convert();
    return i;
  };
  const Case cases[] = {
      {"never", 1, 900, "9000 9000 9000 9000 9000", Item::Get(14, 1), "This can't be worn."},
      {"level", 1, 1, "9000 9000 9000 9000 9000", pendant, str("Needs level ", needed(pendant).required_level)},
      {"strength", 1, 900, "1 9000 9000 9000 9000", blade, str("Needs Strength ", needed(blade).required_stat[0])},
  };
  for (auto& c : cases) {
    character(c.classId, c.level, c.stats);
    EXPECT_EQ(worn.WhyNotWorn(Item(c.item)), c.expected) << c.what;
  }
  character(0, 900, "9000 9000 9000 9000 9000");
  EXPECT_THAT(worn.WhyNotWorn(Item(blade)), testing::HasSubstr("Only these can wear it: "));
  character(1, 900, "9000 9000 9000 9000 9000");
  auto broken = std::make_shared<Item>(blade);
  broken->Timers[ItemTimer::BROKEN] = {60, Time::now()};
  EXPECT_EQ(worn.WhyNotWorn(*broken), "This item is broken. Restore it first.");
  Item returned(blade);  // it can no longer be given back to the shop
  returned.Flags.Add(ItemChainedFlag::RETURN_NPC);
  returned.Timers[ItemTimer::EXPIRE] = {};
  character(1, 900, "1 9000 9000 9000 9000");
  EXPECT_EQ(worn.WhyNotWorn(returned), str("Needs Strength ", needed(blade).required_stat[0]));

  character(1, 1, "9000 9000 9000 9000 9000");  // asked by the player: a dialog, and nothing of the server
  bag.AddItem(5, std::make_shared<Item>(pendant));
  EXPECT_FALSE(worn.PutOn(StorageType::Inventory, 5));
  EXPECT_TRUE(asked(PacketCode::STORAGE_ITEM_MOVE).empty());
}

TEST_F(StorageTest, PiecesOfASetAddUp) {
  auto wear = [&](i32 slot, u16 id, u8 level) {
    auto i = std::make_shared<Item>(id);
    i->ancient = 0x11, i->level = level, i->durability = 50;
    worn.AddItem(slot, i);
  };
  wear(2, Item::Get(7, 1), 0);
  wear(3, Item::Get(8, 1), 6);
  wear(4, Item::Get(8, 1), 6);  // one kind twice
  EXPECT_EQ(worn.GetAncientSetCount(1), 2);
  EXPECT_TRUE(worn.IsAncientItem(Item::Get(7, 1), 1));
  auto& set = *DatabaseManager::GetItemSetOption(1);
  const i32 option = set.FullOption[0];
  i32 expected = 0;
  for (i32 level : {0, 6, 6})
    for (size_t k = 0; k < set.FullOption.size(); ++k)
      if (set.FullOption[k] == option) expected += FormulaManager::GetValueInt(4, set.FullValue[k], level);
  EXPECT_EQ(worn.GetAncientMasteryFullOptionValue(1, option), expected);
  EXPECT_EQ(worn.GetAncientMasteryOptionValue(1, -1), 0);

  for (u16 index : {450, 451}) {
    auto earring = std::make_shared<Item>(Item::Get(13, index));
    earring->durability = 5;
    worn.AddItem(index == 450 ? 14 : 15, earring);
  }
  const bool oneGroup =
      DatabaseManager::GetItemEarring(Item::Get(13, 450))->Group == DatabaseManager::GetItemEarring(Item::Get(13, 451))->Group;
  EXPECT_EQ(worn.IsEarringBonus(), oneGroup);
  worn.GetItem(15)->durability = 0;
  EXPECT_FALSE(worn.IsEarringBonus());
}

TEST_F(StorageTest, ABrokenListTakesNothingAway) {
  game("STORAGE_ITEMS u8 1 3" + item(24));
  game("STORAGE_ITEMS u8 1 4" + item(25) + " u8 5 u16 6344 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 2 1 0 1 0 0 0 0 255 0 0 0 0 0");
  EXPECT_EQ(takeFaults().size(), 1u);
  EXPECT_EQ(bag.GetItemID(3), 24);
  EXPECT_EQ(bag.GetItemID(4), Item::kNone);
}

TEST_F(StorageTest, WornDownGearIsRepairedByItself) {
  the<AutoAttack>().AutoRepairPercent = 50;
  auto wear = [&](i32 slot, i32 durability, u16 currency) {
    auto i = std::make_shared<Item>(Item::Get(7, 0));  // lasts 24
    i->durability = durability, i->RepairCurrency = currency;
    i->Flags.Add(ItemChainedFlag::REPAIR);
    worn.AddItem(slot, i);
  };
  wear(2, 12, CURRENCY_TYPE::ZEN);
  wear(3, 13, CURRENCY_TYPE::ZEN);
  wear(4, 0, CURRENCY_TYPE::SKARN);
  worn.AutoRepair();
  EXPECT_EQ(asked(PacketCode::ITEM_REPAIR), (std::vector<Bytes>{{0, 2}}));
  the<AutoAttack>().AutoRepairPercent = 100;
  for (i32 slot : {2, 3, 4}) worn.RemoveItem(slot);
  wear(5, 24, CURRENCY_TYPE::ZEN);
  worn.GetItem(5)->Convert();
  wear(6, 0, CURRENCY_TYPE::ZEN);
  worn.GetItem(6)->max_durability = 0;  // never wears out
  worn.AutoRepair();
  EXPECT_EQ(asked(PacketCode::ITEM_REPAIR).size(), 1u);
}

// ---- with the realm -----------------------------------------------------------------------------------------------
TEST_F(StorageTest, TheRealmKeepsWhatCharactersOwn) {
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
  OutPacket::SendSimple(PacketCode::LOADED_WORLD_SCENE);
  ASSERT_TRUE(until([&] { return chest.Money > 0; }));
  const i32 blade = bag.SearchItem(Item::Get(0, 0));
  ASSERT_NE(blade, -1);
  the<CharacterManager>().SetClass(account.characters[0].classId);
  const i32 slot = worn.GetEquipSlot(bag.GetItem(blade));
  EXPECT_EQ(slot, 1);
  UserManager::StorageItemMove(StorageType::Inventory, blade, StorageType::Wardrobe, slot);
  EXPECT_TRUE(until([&] { return worn.GetItemID(1) == Item::Get(0, 0); }));
  EXPECT_EQ(bag.GetItemID(blade), Item::kNone);
}

TEST_F(StorageTest, AChosenItemIsThatVeryThing) {
  const std::string start = "STORAGE_ITEMS u8 1 u8 3" + item(24, 9) + " u8 4" + item(24, 9);
  struct Case {
    const char* what;
    std::string packet;
    bool requested, stays;
  };
  const Case cases[] = {{"worn out", "STORAGE_ITEM_UPDATE u8 1 3" + item(24, 5), false, true},
                        {"another", "STORAGE_ITEM_UPDATE u8 1 3" + item(25), false, false},
                        {"what a request made of it", "STORAGE_ITEM_UPDATE u8 1 3" + item(25), true, true},
                        {"exchanged with its like", "STORAGE_ITEM_MOVE u8 2 1 3 1 4", true, false},
                        {"gone", "STORAGE_ITEM_REMOVE u8 1 3", true, false},
                        {"elsewhere", "STORAGE_ITEM_UPDATE u8 1 5" + item(25), false, true}};
  for (auto& c : cases) {
    game(start);
    const ChosenItem chosen(StorageType::Inventory, 3), copy = chosen;
    i32 changes = 0;
    chosen.OnChange(&owner, [&] { ++changes; });
    if (c.requested) chosen.SetBusy(true);
    game(c.packet);
    EXPECT_EQ(bool(copy), c.stays) << c.what;
    EXPECT_EQ(changes, sv(c.what) == "elsewhere" ? 0 : 1) << c.what;
    EXPECT_EQ(copy.GetItem(), c.stays ? bag.GetItem(3) : nullptr) << c.what;
  }

  game(start);
  const ChosenItem answered(StorageType::Inventory, 3);
  answered.SetBusy(true);
  StorageManager::EndUpgrade(StorageType::Inventory, 3);  // the answer comes before what has become of the thing
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(25));
  EXPECT_TRUE(answered);
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(24));
  EXPECT_FALSE(answered) << "another thing, for which nobody has asked";
  EXPECT_FALSE(ChosenItem() || ChosenItem(StorageType::Inventory, 99) || ChosenItem(StorageType::None, 0));
}
