#include "upgrade/fyrl_manager.h"

#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "data/database.h"
#include "items/inventory.h"
#include "net/packet.h"

i32 FyrlManager::PlaceFor(u16 item) {
  auto* row = DatabaseManager::GetFyrlInfo(item);
  return row ? GetEquipmentSlot(row->Type) : -1;
}
bool FyrlManager::TakeAlong(i32 slotOfBag) {
  const i32 place = PlaceFor(InventoryManager::Instance()->GetItemID(slotOfBag));
  if (place >= 0) UserManager::StorageItemMove(StorageType::Inventory, slotOfBag, StorageType::Fyrl, place);
  return place >= 0;
}
bool FyrlManager::HasFyrlType(u8 type) const {
  return std::any_of(GetItems().begin(), GetItems().end(), [type](auto& stored) {
    auto* row = DatabaseManager::GetFyrlInfo(stored.second->Id);
    return row && row->Type == type;
  });
}
void FyrlManager::AutoRepair() {
  for (i32 slot = 0; slot < kEquipped; ++slot) {
    auto item = GetItem(slot);
    if (!item) continue;
    auto* info = item->GetItemInfo();
    if (!info) return;
    if (item->durability >= info->Durability || item->IsBusy ||
        item->GetDurabilityPercent(false) > f32(the<AutoAttack>().AutoRepairPetPercent))
      continue;
    StorageManager::SetBusy(StorageType::Fyrl, slot, true);
    _autoRepairs.insert(slot);
    OutPacket(PacketCode::PET_REPAIR).AddUInt8(u8(slot)).AddBool(true).Send();
  }
}
