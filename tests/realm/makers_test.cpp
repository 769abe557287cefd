#include "engine/ui/control.h"
#include "items/windows/common_item_info.h"
#include "realm/items.h"
#include "realm/realm.h"
#include "realm/world.h"
#include "tests/items/fixture.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "upgrade/windows/item_upgrade.h"
#include "upgrade/windows/mount_row.h"

struct Makers : StorageTest {
  std::vector<PopUpData> dialogs;
  Makers() {
    make<UIPopUpManager>("popups");
    kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { dialogs.push_back(std::move(d)); });
    OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
    OutPacket(PacketCode::LOADED_WORLD_SCENE).Send();
    sent(PacketCode::CHARACTER_SELECT);
    settle();
  }
  void talkTo(u16 creature) {
    auto all = realm.tables.inhabitants;
    const auto who = std::ranges::find_if(all, [=](auto& i) { return i.creature == creature; });
    OutPacket(PacketCode::NPC_TALK).AddUInt32(kFirstInhabitant + u32(who - all.begin())).Send();
    settle();
  }
  void press(UIWindow& window, sv section) {
    pass(0.5);  // it rests after the last answer
    window.object->find(section)->find("button")->get<Button>()->click();
    settle();
  }
};

TEST_F(Makers, TheSmithMixesWhatTheBagHas) {
  constexpr u16 kCrates = 8, kCrate = 7368, kSalve = 7169;
  auto& window = make<UIWindow>("mix");
  talkTo(371);
  ASSERT_TRUE(window.IsOpen());
  ChannelName<IntEventChannelSO>{"Mix/SelectRecipeEvent"} -> RaiseEvent(kCrates);
  const i32 salves = bag.GetItemAmount(kSalve), ribbons = account.characters[0].shopper.ribbons;
  i32 tries = 0;
  for (; tries < 5 && !bag.GetItemAmount(kCrate); ++tries) press(window, "section");  // some of it fails
  EXPECT_EQ(bag.GetItemAmount(kCrate), 1);
  EXPECT_EQ(bag.GetItemAmount(kSalve), salves - 5 * tries);
  auto& owner = account.characters[0];
  EXPECT_EQ(owner.shopper.ribbons, ribbons + 8);  // as the window has promised
  const i64 gold = owner.gold;
  for (u8 slot = 0; slot < 180; ++slot) owner.bag.try_emplace(slot, RealmItem{.id = 24});
  press(window, "section");
  ASSERT_EQ(dialogs.size(), 1u);
  EXPECT_EQ(dialogs[0].Content.TextId, 847);
  EXPECT_EQ(owner.gold, gold);
}

TEST_F(Makers, TheTrainerBreedsAMountAndChangesIt) {
  constexpr u16 kMule = 7036;
  account.characters[0].shopper.ribbons = RealmShopper::kMostRibbons - 1;
  auto& window = make<UIWindow>("pet-trainer");
  talkTo(375);
  ASSERT_TRUE(window.IsOpen());
  for (i32 tries = 0; tries < 3 && !bag.GetItemAmount(kMule); ++tries) press(window, "create");
  const i32 slot = bag.SearchItem(kMule);
  ASSERT_GE(slot, 0);
  EXPECT_EQ(account.characters[0].shopper.ribbons, RealmShopper::kMostRibbons);
  ChannelName<IntEventChannelSO>{"PetTrainer/SelectEntryEvent"} -> RaiseEvent(-2);
  kMountSelect->RaiseEvent(slot);
  press(window, "option");
  EXPECT_EQ(bag.GetItem(slot)->GuardianMountOptionChangeCount, 1);
  EXPECT_EQ(bag.GetItem(slot)->GuardianMountOptions.size(), 2u);
  EXPECT_TRUE(dialogs.empty());
}

// ---- the upgrade window -------------------------------------------------------------------------------------------
using Tab = UIItemUpgradeTab;

struct Upgrades : Makers {
  UIItemUpgrade& upgrade = make<UIItemUpgrade>("item-upgrade");
  UIItemSlot& picked = make<UIItemSlot>("item-slot");
  RealmCharacter& owner = account.characters[0];
  Upgrades() {  // has what every way asks for
    owner.gold = 100'000'000;
    owner.bag.clear();
    for (u8 slot = 1; auto& way : realm.tables.upgrades)
      for (auto [id, amount] : way.things) owner.bag[slot++] = {.id = id, .durability = 250};
    OutPacket(PacketCode::LOADED_WORLD_SCENE).Send();
    settle();
  }
  const Item& open(const RealmItem& item, i32 tab) {
    owner.bag[0] = item;
    showItem(**std::ranges::find_if(realm.peers, [](auto& p) { return p->character; }), 1, 0);
    settle();
    picked.Assign(bag.GetItem(0));
    picked.m_SlotGroup = 1, picked.RealSlot = 0;
    kItemUpgrade->RaiseEvent(&picked);
    upgrade._tabs[size_t(tab)]->set(true);
    settle();
    return *bag.GetItem(0);
  }
  void tryOnce() {
    upgrade.HandleClickUpgrade();
    for (auto& d : std::exchange(dialogs, {})) d.OnAccept();
    settle();
  }
};

TEST_F(Upgrades, EachWayMakesAnItemBetter) {
  const RealmItem mount{.id = 7036, .durability = 255, .mountOptions = {1, 2}};
  struct Case {
    i32 tab;
    RealmItem item;
    bool (*isBetter)(const Item&);
  };
  const Case cases[] = {
      {Tab::PVP, {.id = 3}, [](auto& i) { return i.OptionPvP == 1; }},
      {Tab::UPGRADE, {.id = 7378}, [](auto& i) { return i.Id == 70 && i.excellent; }},
      {Tab::MYSTERIOUS_STONE, {.id = 0, .excellent = 1}, [](auto& i) { return i.excellent != 1; }},
      {Tab::MASTERY, {.id = 4136}, [](auto& i) { return i.MasteryBonus >= 1 && i.MasteryBonus <= 3; }},
      {Tab::WINGS_ELEMENTAL, {.id = 6144}, [](auto& i) { return i.WingsElementalOptions.size() == 3; }},
      {Tab::GUARDIAN_LEVEL, mount, [](auto& i) { return i.level == 1; }},
      {Tab::GUARDIAN_ELITE, mount, [](auto& i) { return i.GuardianMountEliteOption <= 2; }},
      {Tab::EARRING_LEVEL, {.id = 7106}, [](auto& i) { return i.level == 1; }},
      {Tab::HARMONY, {.id = 0}, [](auto& i) { return i.HarmonyEnhanced.size() == 2; }},
      {Tab::HARMONY_BONUS, {.id = 0, .options = {.harmony = {{1, 0}}}}, [](auto& i) { return i.HarmonyBonus == 1; }}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.tab);
    RealmItem whole = c.item;
    if (const u16 greatest = realm.tables.item(whole.id)->greatestDurability(whole)) whole.durability = greatest;
    EXPECT_FALSE(c.isBetter(open(whole, c.tab)));
    for (i32 tries = 0; tries < 30 && !c.isBetter(*bag.GetItem(0)); ++tries) {  // some of it fails
      ASSERT_TRUE(upgrade._upgradeButton->interactable);
      tryOnce();
      ASSERT_FALSE(bag.IsBusy(0));
    }
    EXPECT_TRUE(c.isBetter(*bag.GetItem(0)));
    EXPECT_FALSE(bag.GetItem(0)->HasChainedId(ItemChainedFlag::REPAIR)) << "it was whole";
  }
}

TEST_F(Upgrades, SomeItemsAreRefused) {
  open({.id = 7106, .expires = 3600}, Tab::EARRING_LEVEL);
  upgrade.HandleClickUpgrade();
  settle();
  ASSERT_EQ(dialogs.size(), 1u);
  EXPECT_EQ(dialogs[0].Content.TextId, 1307);
  EXPECT_EQ(bag.GetItem(0)->level, 0);
}

// Whatever the realm writes of an item, its client reads to the last byte.
TEST_F(Makers, RecordsOfAllItemsFit) {
  constexpr u8 kNext = 77;
  for (auto& facts : realm.tables.items) {
    OutPacket packet(PacketCode::STORAGE_ITEM_UPDATE);
    addRecord(packet, {.id = facts.id, .expires = 60, .isBound = true}).AddUInt8(kNext);
    InPacket in(packet.Code(), packet.Payload());
    EXPECT_EQ(Item::ConvertFromPacket(in).Id, facts.id);
    EXPECT_EQ(in.GetUInt8(), kNext) << facts.id;
    EXPECT_TRUE(in.IsEmpty()) << facts.id;
  }
}
