#include "engine/ui/control.h"
#include "realm/world.h"
#include "tests/items/fixture.h"
#include "ui/popup.h"
#include "ui/window.h"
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
    window.object->find(section)->find("button")->get<Button>()->click();
    settle();
  }
};

TEST_F(Makers, TheSmithMixesWhatTheBagHas) {
  constexpr u16 kCrates = 8, kCrate = 7368, kSalve = 7169;
  auto& window = make<UIWindow>("mix");
  talkTo(371);
  ASSERT_TRUE(window.IsOpen());
  ChannelName<IntEventChannelSO> { "Mix/SelectRecipeEvent" } -> RaiseEvent(kCrates);
  const i32 salves = bag.GetItemAmount(kSalve);
  i32 tries = 0;
  for (; tries < 5 && !bag.GetItemAmount(kCrate); ++tries) press(window, "section");  // some of it fails
  EXPECT_EQ(bag.GetItemAmount(kCrate), 1);
  EXPECT_EQ(bag.GetItemAmount(kSalve), salves - 5 * tries);
  auto& owner = account.characters[0];
  const i64 gold = owner.gold;
  for (u8 slot = 0; slot < 180; ++slot) owner.bag.try_emplace(slot, RealmItem{.id = 24});
  press(window, "section");
  ASSERT_EQ(dialogs.size(), 1u);
  EXPECT_EQ(dialogs[0].Content.TextId, 847);
  EXPECT_EQ(owner.gold, gold);
}

TEST_F(Makers, TheTrainerBreedsAMountAndChangesIt) {
  constexpr u16 kMule = 7036;
  auto& window = make<UIWindow>("pet-trainer");
  talkTo(375);
  ASSERT_TRUE(window.IsOpen());
  for (i32 tries = 0; tries < 3 && !bag.GetItemAmount(kMule); ++tries) press(window, "create");
  const i32 slot = bag.SearchItem(kMule);
  ASSERT_GE(slot, 0);
  ChannelName<IntEventChannelSO> { "PetTrainer/SelectEntryEvent" } -> RaiseEvent(-2);
  kMountSelect->RaiseEvent(slot);
  press(window, "option");
  EXPECT_EQ(bag.GetItem(slot)->GuardianMountOptionChangeCount, 1);
  EXPECT_EQ(bag.GetItem(slot)->GuardianMountOptions.size(), 2u);
  EXPECT_TRUE(dialogs.empty());
}
