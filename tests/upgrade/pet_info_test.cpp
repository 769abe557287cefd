#include "items/windows/item_slot.h"
#include "tests/upgrade/fixture.h"

struct PetInfoTest : UpgradeTest {};

TEST_F(PetInfoTest, OnlyWhatThePlayerAskedForIsRefusedAloud) {
  realm.on(PacketCode::PET_UPGRADE, [](Peer&, InPacket&) {});
  auto& window = make<UIWindow>("pet-info");
  auto& cell = make<UIItemSlot>("item-slot");
  game("STORAGE_ITEMS u8 3 u8 0" + item(8192, 60));
  game("PET_REPAIR u8 6 0");  // while hunting
  EXPECT_EQ(told(), "");
  cell.Assign(StorageManager::GetItem(StorageType::Fyrl, 0, true));
  cell.RealSlot = 0;
  const ChannelName<ItemEventChannelSO> select{"Fyrl/FyrlSelectEvent"};
  select->RaiseEvent(&cell);
  ASSERT_TRUE(window.IsOpen());
  std::vector<Button*> buttons;
  window.object->all(buttons);
  for (auto* b : buttons)
    if (b->object->inside<Text>(true) && b->object->inside<Text>(true)->textId == 555) b->click();
  ASSERT_EQ(dialogs.size(), 1u);
  std::exchange(dialogs, {})[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::PET_UPGRADE), (std::vector<Bytes>{{0}}));
  for (int i = 0; i < 2; ++i) game("PET_UPGRADE u8 6 0");
  EXPECT_EQ(told(), "413 ");
}
