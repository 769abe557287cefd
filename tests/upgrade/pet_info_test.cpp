#include "combat/auto_attack.h"
#include "items/windows/item_slot.h"
#include "tests/upgrade/fixture.h"
#include "upgrade/fyrl_manager.h"

struct PetInfoTest : UpgradeTest {};

TEST_F(PetInfoTest, OnlyWhatThePlayerAskedForIsRefusedAloud) {
  for (auto code : {PacketCode::PET_REPAIR, PacketCode::PET_UPGRADE}) testAnswers(code);
  auto& window = make<UIWindow>("pet-info");
  auto& cell = make<UIItemSlot>("item-slot");
  game("STORAGE_ITEMS u8 3 u8 0" + item(8192, 60));
  the<AutoAttack>().AutoRepairPetPercent = 90;
  FyrlManager::Instance()->AutoRepair();
  game("STORAGE_ITEM_UPDATE u8 3 0" + item(8192, 59));
  FyrlManager::Instance()->AutoRepair();  // on a slow server
  EXPECT_EQ(asked(PacketCode::PET_REPAIR), (std::vector<Bytes>{{0, 1}, {0, 1}}));
  for (i32 i = 0; i < 2; ++i) game("PET_REPAIR u8 6 0");
  EXPECT_EQ(told(), "");
  game("PET_REPAIR u8 7 0");  // to a repair by the icon of worn things
  EXPECT_EQ(told(), "411 ");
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
  game("PET_UPGRADE u8 6 0");
  EXPECT_EQ(told(), "413 ");
  game("PET_EVOLVE u8 0 0");
  game("STORAGE_ITEM_UPDATE u8 3 0" + item(8193, 60));
  EXPECT_TRUE(window.IsOpen()) << "it shows what has become of the pet";
}
