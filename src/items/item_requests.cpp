// What the player asks of the server about items.
#include "assets/scene_loader.h"
#include "character/training_channels.h"
#include "character/user_manager.h"
#include "items/inventory.h"
#include "items/item_packets.h"
#include "login/channels.h"
#include "ui/popup.h"
#include "ui/slot_base.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kSlotsOnTheWire = 256;

// The local player, when it can do something with this slot.
WorldPlayer* ableTo(i32 slot) {
  auto* me = ViewportManager::GetPlayerMine();
  auto item = InventoryManager::Instance()->GetItem(slot);
  return SceneLoader::IsGameplay() && me && me->IsLive && item && !item->IsBusy && slot < kSlotsOnTheWire ? me : nullptr;
}
OutPacket aboutSlot(PacketCode code, i32 slot) {
  StorageManager::SetBusy(StorageType::Inventory, slot, true);
  StorageManager::UpdateItems(StorageType::Inventory);
  OutPacket request(code);
  request.AddUInt8(StorageType::Inventory).AddUInt8(u8(slot));
  return request;
}
}  // namespace

void UserManager::StorageItemMove(u8 fromStorage, i32 from, u8 toStorage, i32 to) {
  if (fromStorage == StorageType::None || toStorage == StorageType::None) return;
  if (from < 0 || to < 0 || from >= kSlotsOnTheWire || to >= kSlotsOnTheWire) return;
  if (StorageManager::IsBusy(fromStorage, from)) return;  // by then something else may lie there
  StorageManager::BeginMove(fromStorage, from, toStorage, to);
  StorageManager::UpdateItems(fromStorage);
  if (toStorage != fromStorage) StorageManager::UpdateItems(toStorage);
  OutPacket(PacketCode::STORAGE_ITEM_MOVE).AddUInt8(fromStorage).AddUInt8(u8(from)).AddUInt8(toStorage).AddUInt8(u8(to)).Send();
}
bool UserManager::StorageItemMove(u8 fromStorage, i32 from, u8 toStorage) {
  constexpr std::array<i32, 3> kFull[] = {{StorageType::Inventory, kItemTitle, 349},
                                          {StorageType::Warehouse, kItemTitle, 200334},
                                          {StorageType::Fyrl, 240, 200335},
                                          {StorageType::Trade01, kItemTitle, 200336}};
  auto* storage = StorageManager::Find(toStorage);
  const i32 to = storage ? storage->GetFreeSlot() : -1;
  if (to >= 0) return StorageItemMove(fromStorage, from, toStorage, to), true;
  for (auto [full, title, text] : kFull)
    if (full == toStorage) UIPopUpManager::Show(title, text);
  return false;
}
void UserManager::MoveItemToExpansion(u8 storage, i32 slot, i32 page, u8 bagGroup) {
  const u8 target = bagGroup == StorageType::ExpansionF   ? StorageType::Fyrl
                    : bagGroup == StorageType::ExpansionI ? StorageType::Inventory
                    : bagGroup == StorageType::ExpansionW ? StorageType::Warehouse
                                                          : StorageType::None;
  if (auto* bag = StorageManager::Find(target)) StorageItemMove(storage, slot, target, bag->GetFreeSlot(page));
}

void UserManager::ItemUse(i32 slot) {
  constexpr u16 kChangeNameTicket = 7222, kChangeClassTicket = 7223, kRebornTalisman = 7226, kTransferParchment = 7186;
  if (!ableTo(slot)) return;
  switch (InventoryManager::Instance()->GetItemID(slot)) {
    case kChangeNameTicket: return kCharacterNameDisplay->RaiseEvent();
    case kChangeClassTicket: return kChangeClassOpen->RaiseEvent(slot);
    case kTransferParchment: return kCharacterTransferDisplay->RaiseEvent();
    case kRebornTalisman: return OutPacket::SendSimple(PacketCode::RESET_INFORMATION);
  }
  aboutSlot(PacketCode::ITEM_USE, slot).Send();
}
void UserManager::ItemDrop(i32 slot) {
  auto* me = ableTo(slot);
  if (!me) return;
  const Vec3 place = me->Position();
  aboutSlot(PacketCode::ITEM_DROP, slot).AddFloat(place.x).AddFloat(place.z).AddUInt8(0).Send();
}
void UserManager::ItemSell(i32 slot) {
  if (slot >= 0 && slot < kSlotsOnTheWire) aboutSlot(PacketCode::NPC_ITEM_SELL, slot).Send();
}
bool UserManager::SearchItemAndUse(u16 item) {
  const i32 slot = item == Item::kNone ? -1 : InventoryManager::Instance()->SearchItem(item);
  auto* hand = UISlotBase::DraggingSlot();
  const bool isInHand = hand && hand->Shows(StorageType::Inventory, slot);
  if (slot != -1 && !isInHand) ItemUse(slot);  // what is drunk all the time is busy, and could never be moved
  return slot != -1;
}
bool UserManager::SearchItemAndUse(std::span<const u16> items) {
  return std::ranges::any_of(items, [](u16 item) { return SearchItemAndUse(item); });
}
