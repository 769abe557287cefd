#include "items/item_packets.h"

#include "app/audio_manager.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/wardrobe.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/result_texts.h"

namespace {
void tellChange(u8 storage) {
  StorageManager::UpdateItems(storage);
  if (storage == StorageType::Inventory) the<CharacterManager>().UpdatePotionBind();
}

// Refusals
constexpr ResultText kUse[] = {{2, 320}, {3, 853}, {4, 854}, {5, 855}, {6, 856}, {7, 857}, {11, 0}};
constexpr ResultText kDrop[] = {{1, 861}, {3, 862}, {4, 0},   {5, 863},  {6, 857},
                                {7, 858}, {8, 864}, {9, 865}, {10, 864}, {11, 865}};
constexpr ResultText kSplit[] = {{1, 866}, {2, 867}, {3, 855}, {4, 856}, {5, 857}, {6, 858}, {7, 868}, {8, 869}, {9, 870}};
constexpr ResultText kRestore[] = {{1, 586}, {2, 587}, {3, 1315}, {4, 1316}};
}  // namespace

// ---- contents -----------------------------------------------------------------------------------------------------
void ItemPackets::HandleStorage(InPacket& p) {
  const u8 number = p.GetUInt8();
  auto* storage = StorageManager::Find(number);
  if (!storage) return;
  std::vector<std::pair<i32, SharedItem>> items;  // all of them are read before the old ones go
  while (!p.IsEmpty()) {
    const i32 slot = p.GetUInt8();
    items.emplace_back(slot, std::make_shared<Item>(Item::ConvertFromPacket(p)));
  }
  storage->RemoveItems();
  for (auto& [slot, item] : items) storage->AddItem(slot, std::move(item));
  tellChange(number);
}
void ItemPackets::HandleUpdate(InPacket& p) {
  const u8 storage = p.GetUInt8();
  const i32 slot = p.GetUInt8();
  auto item = std::make_shared<Item>(Item::ConvertFromPacket(p));
  item->IsNew = true;
  if (auto* s = StorageManager::Find(storage)) s->AddItem(slot, std::move(item));
  tellChange(storage);
  the<UserManager>().OnRepair.raise();  // some servers answer one with the things alone
}
void ItemPackets::HandleRemove(InPacket& p) {
  const u8 number = p.GetUInt8();
  const i32 slot = p.GetUInt8();
  if (auto* storage = StorageManager::Find(number)) storage->RemoveItem(slot);
  tellChange(number);
}
void ItemPackets::HandleMove(InPacket& p) {
  enum Result { kRefused, kMoved, kSwapped, kLocked = 4 };
  the<AttackManager>().IsArrowBoltReload = false;
  const u8 result = p.GetUInt8(), fromStorage = p.GetUInt8(), from = p.GetUInt8(), toStorage = p.GetUInt8(), to = p.GetUInt8();
  if (result == kMoved || result == kSwapped) {
    StorageManager::MoveItem(fromStorage, from, toStorage, to, result == kSwapped);
  } else if (result == kRefused || result == kLocked) {  // others do not end the request
    StorageManager::EndMove(fromStorage, from, toStorage, to);
  }
  if (result == kLocked) return TellWait(p.GetInt64());
  if (result == kRefused && toStorage == StorageType::Wardrobe && fromStorage != toStorage)
    if (auto item = StorageManager::GetItem(fromStorage, from, false))
      UIPopUpManager::Show(kItemTitle, WardrobeManager::Instance()->WhyNotWorn(*item));
  tellChange(fromStorage);
  if (toStorage != fromStorage) tellChange(toStorage);
}
void ItemPackets::HandleExpansions(InPacket& p) {
  const u8 storage = p.GetUInt8(), pages = p.GetUInt8();
  if (storage != StorageType::Inventory && storage != StorageType::Warehouse && storage != StorageType::Fyrl) return;
  if (auto* s = StorageManager::Find(storage)) s->SetExpansions(pages);
}
void ItemPackets::HandlePurchaseExpansion(InPacket& p) {
  p.GetUInt8();
  const u8 storage = p.GetUInt8();
  if (auto* s = StorageManager::Find(storage)) s->OnExpansionUpdate.raise();
  if (storage == StorageType::Warehouse) UIPopUpManager::Show(0, 1344);
  if (storage == StorageType::Fyrl) UIPopUpManager::Show(0, 1345);
}
void ItemPackets::HandleNotification(InPacket& p) {
  auto* storage = StorageManager::Find(p.GetUInt8());
  const i32 slot = p.GetUInt8();
  if (storage) storage->OnItemUpdateNotification.raise(slot, p.GetInt32());
}

// ---- answers ------------------------------------------------------------------------------------------------------
void ItemPackets::HandleUse(InPacket& p) {
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8(), result = p.GetUInt8();
  StorageManager::EndRequest(storage, slot);
  if (result != 0) return ShowResult(result, p, kItemTitle, kUse);
  const Item used(p.GetUInt16());
  if (used.Id == Item::Get(14, 0)) AudioManager::PlayClip("EatApple");
  else if (used.GetKind() == ItemKind2::POTION) AudioManager::PlayClip("DrinkPotion");
}
void ItemPackets::HandleDrop(InPacket& p) {
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  p.Skip(8);  // where
  StorageManager::EndRequest(storage, slot);
  ShowResult(p, kItemTitle, kDrop);
}
void ItemPackets::HandleSplit(InPacket& p) {
  const u8 result = p.GetUInt8(), storage = p.GetUInt8(), slot = p.GetUInt8();
  StorageManager::EndRequest(storage, slot);
  ShowResult(result, p, kItemTitle, kSplit);
}
void ItemPackets::HandleRestore(InPacket& p) {
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  StorageManager::EndRequest(storage, slot);
  ShowResult(p, 1312, kRestore);
}
void ItemPackets::HandleRepair(InPacket&) { the<UserManager>().OnRepair.raise(); }

void ItemPackets::HandleShopPrices(InPacket& p) {
  const u8 storage = p.GetUInt8();
  while (!p.IsEmpty()) {
    const i32 slot = p.GetUInt8();
    StorageManager::SetItemPrice(storage, slot, p.GetInt64());
  }
}
void ItemPackets::HandlePrice(InPacket& p) {
  const u8 storage = p.GetUInt8();
  const i32 slot = p.GetUInt8();
  StorageManager::SetItemPrice(storage, slot, p.GetInt64());
}

PACKETS(Gameplay, {ITEM_MULTIUSE, ItemPackets::HandleUse}, {ITEM_USE, ItemPackets::HandleUse},
        {ITEM_DROP, ItemPackets::HandleDrop}, {ITEM_SPLIT, ItemPackets::HandleSplit},
        {BROKEN_ITEM_RESTORE, ItemPackets::HandleRestore}, {ITEM_PRICE, ItemPackets::HandleShopPrices})
PACKETS(Always, {STORAGE_ITEMS, ItemPackets::HandleStorage}, {STORAGE_ITEM_UPDATE, ItemPackets::HandleUpdate},
        {STORAGE_ITEM_REMOVE, ItemPackets::HandleRemove}, {STORAGE_ITEM_MOVE, ItemPackets::HandleMove},
        {STORAGE_EXPANSIONS, ItemPackets::HandleExpansions}, {PURCHASE_EXPANSION, ItemPackets::HandlePurchaseExpansion},
        {ITEM_UPDATE_NOTIFICATION, ItemPackets::HandleNotification}, {GET_ITEM_PRICE, ItemPackets::HandlePrice},
        {ITEM_REPAIR, ItemPackets::HandleRepair})
