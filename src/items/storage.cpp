#include "items/storage.h"

#include "app/audio_manager.h"
#include "assets/scene_loader.h"
#include "data/database.h"
#include "engine/core/lookup.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "upgrade/fyrl_manager.h"

namespace {
struct Place {
  StorageManager* storage;
  i32 slot;
  bool operator==(const Place&) const = default;
};
struct Move {
  i64 turn;
  Place from, to;
  u16 thing;
  bool isSourceTold = false, isThere = false;  // by news
  bool Names(const StorageManager& s, i32 slot) const {
    return std::ranges::any_of(std::array{from, to}, [&](auto& p) { return p.storage == &s && p.slot == slot; });
  }
};
struct Moves {  // the<Moves>(): which the server has not answered yet, the oldest first
  std::vector<Move> all;
  i64 turns = 0;
  template <class F>
  void End(F which) {
    std::vector<Move> ended;
    std::erase_if(all, [&](auto& m) { return which(m) && (ended.push_back(m), true); });
    for (auto& m : ended)
      for (auto& place : {m.from, m.to}) place.storage->SetBusy(place.slot, false);
  }
};
}  // namespace

StorageManager::StorageManager(i32 maxItems, i32 initialSlot, const ChannelName<IntEventChannelSO>* bagSelect)
    : MaxItems(maxItems), InitialExpansionSlot(initialSlot) {
  SceneLoader::OnLoadScene().on(this, [this](i32) { Reset(); });
  if (bagSelect) bagSelect->get()->OnEventRaised.on(this, &StorageManager::HandleExpansionBagSelect);
  PacketReceiver::RegisterCallback(PacketCode::NOT_AUTHORIZED, this, [this](InPacket&) { FreeAll(); });  // in place of any answer
  NetworkManager::Get().OnDisconnect.on(this, &StorageManager::FreeAll);
}
void StorageManager::Reset() {
  _expansions = 0;
  _items.clear();
  the<Moves>().all.clear();
}

// ---- what is there ------------------------------------------------------------------------------------------------
SharedItem StorageManager::GetItem(i32 slot) const {
  auto* item = valueIn(_items, slot);
  return item ? *item : nullptr;
}
u16 StorageManager::GetItemID(i32 slot) const {
  auto item = GetItem(slot);
  return item ? item->Id : Item::kNone;
}
SharedItem StorageManager::GetItemCopy(i32 slot) const {
  auto item = GetItem(slot);
  return item ? std::make_shared<Item>(item->CreateCopy()) : nullptr;
}
bool StorageManager::IsBusy(i32 slot) const {
  auto item = GetItem(slot);
  return item && item->IsBusy;
}
bool StorageManager::IsMoving(i32 slot) const {
  return std::ranges::any_of(the<Moves>().all, [&](auto& m) { return m.Names(*this, slot); });
}
i32 StorageManager::FreeSlot(i32 from, i32 end) const {
  for (i32 slot = from; slot < end; ++slot)
    if (!IsTaken(slot)) return slot;
  return -1;
}
i32 StorageManager::GetFreeSlot() const { return FreeSlot(InitialExpansionSlot, EndOfPages()); }
i32 StorageManager::GetFreeSlot(i32 page) const {
  return page >= 0 && page <= _expansions ? FreeSlot(FirstSlot(page), FirstSlot(page + 1)) : -1;
}
i32 StorageManager::GetItemCountInExpansion(i32 page) const {
  return i32(std::distance(_items.lower_bound(FirstSlot(page)), _items.lower_bound(FirstSlot(page + 1))));
}
i32 StorageManager::SearchItem(u16 id) const {
  for (auto& [slot, item] : _items)
    if (item->Id == id) return slot;
  return -1;
}
i32 StorageManager::GetItemAmount(u16 id) const {
  auto* info = DatabaseManager::GetItemInfo(id);
  i32 amount = 0;
  for (auto& [slot, item] : _items)
    if (info && item->Id == id) amount += info->IsStackable() ? item->durability : 1;
  return amount;
}

// ---- changes ------------------------------------------------------------------------------------------------------
void StorageManager::AddItem(i32 slot, SharedItem item) {
  item->Convert();
  HearOf(slot, item->Id);
  auto& place = _items[slot];
  auto* info = item->GetItemInfo();
  const bool isSame = place && place->Id == item->Id;
  const bool grows = isSame && info && info->IsStackable() && item->durability > place->durability;  // which answers no use of it
  item->IsBusy |= IsMoving(slot) || (grows && place->IsBusy);
  if (place) item->IsNew = !isSame;
  place = item;
  OnItemUpdate.raise(slot, item);
  OnItemChange.raise();
}
void StorageManager::RemoveItem(i32 slot) {
  the<Moves>().End([from = Place{this, slot}](auto& m) { return m.from == from; });  // nothing is left to be moved
  _items.erase(slot);
  OnItemRemove.raise(slot);
  OnItemChange.raise();
  if (IsMoving(slot)) SetBusy(slot, true);
}
void StorageManager::RemoveItems() {
  the<Moves>().End([this](auto& m) { return m.from.storage == this || m.to.storage == this; });
  for (auto& [slot, item] : std::exchange(_items, {})) {
    OnItemRemove.raise(slot);
    OnItemChange.raise();
  }
}
void StorageManager::SetBusy(i32 slot, bool value) {
  value |= IsMoving(slot);
  if (auto item = GetItem(slot)) item->IsBusy = value;
  OnItemBusy.raise(slot, value);
}
void StorageManager::FreeAll() {
  the<Moves>().End([](auto&) { return true; });
  for (auto& [slot, item] : std::map(_items))
    if (item->IsBusy) SetBusy(slot, false);
}
// Servers may answer a move with news of both places: the thing has arrived. All others are about something else, as while a pile
// grows or gear wears down, and by the time of the next request something else may lie there.
void StorageManager::HearOf(i32 slot, u16 thing) {
  auto& moves = the<Moves>().all;
  const Place place{this, slot};
  auto move = std::ranges::find_if(moves, [&](auto& m) { return m.Names(*this, slot); });
  if (move == moves.end()) return;
  if (move->from == place) move->isSourceTold = true;
  else move->isThere = thing == move->thing;
  if (!move->isSourceTold || !move->isThere) return;
  the<Moves>().End([turn = move->turn](auto& m) { return m.turn <= turn; });  // servers answer in turn
}
void StorageManager::SetItemPrice(i32 slot, i64 price) {
  if (auto item = GetItem(slot)) item->Price = price;
  OnItemPrice.raise(slot, price);
}
void StorageManager::SetExpansions(i32 count) {
  _expansions = count;
  OnExpansionUpdate.raise();
}
void StorageManager::HandleExpansionBagSelect(i32 page) {
  if (page <= _expansions) OnChangeExpansion.raise();
}

// ---- by number ----------------------------------------------------------------------------------------------------
StorageManager* StorageManager::Find(u8 storage) {
  switch (storage) {
    case StorageType::Wardrobe: return WardrobeManager::Instance();
    case StorageType::Inventory: return InventoryManager::Instance();
    case StorageType::Warehouse: return WarehouseManager::Instance();
    case StorageType::Fyrl: return FyrlManager::Instance();
    case StorageType::Trade01: return TradeManager::Instance();
    case StorageType::Buyback: return BuybackManager::Instance();
  }
  return nullptr;
}
SharedItem StorageManager::GetItem(u8 storage, i32 slot, bool copy) {
  auto* s = Find(storage);
  return !s ? nullptr : copy ? s->GetItemCopy(slot) : s->GetItem(slot);
}
bool StorageManager::IsBusy(u8 storage, i32 slot) {
  auto* s = Find(storage);
  return s && s->IsBusy(slot);
}
void StorageManager::SetBusy(u8 storage, i32 slot, bool value) {
  if (auto* s = Find(storage)) s->SetBusy(slot, value);
}
void StorageManager::EndRequest(u8 storage, i32 slot) {
  SetBusy(storage, slot, false);
  UpdateItems(storage);
}
void StorageManager::EndUpgrade(u8 storage, i32 slot) {
  SetBusy(storage, slot, false);
  if (auto* s = Find(storage)) s->OnItemBecomes.raise(slot);
}
void StorageManager::SetItemPrice(u8 storage, i32 slot, i64 price) {
  if (auto* s = Find(storage)) s->SetItemPrice(slot, price);
}
void StorageManager::UpdateItems(u8 storage) {
  if (storage <= StorageType::Inventory) Find(storage)->OnUpdateItems.raise();
}

void StorageManager::BeginMove(u8 fromStorage, i32 from, u8 toStorage, i32 to) {
  auto *source = Find(fromStorage), *target = Find(toStorage);
  auto& moves = the<Moves>();
  if (source && target) moves.all.push_back({++moves.turns, {source, from}, {target, to}, source->GetItemID(from)});
  SetBusy(fromStorage, from, true);
  SetBusy(toStorage, to, true);
}
void StorageManager::EndMove(u8 fromStorage, i32 from, u8 toStorage, i32 to) {
  auto& moves = the<Moves>();
  if (auto answered = std::ranges::find(moves.all, Place{Find(fromStorage), from}, &Move::from); answered != moves.all.end()) {
    const i64 turn = answered->turn;
    moves.all.erase(answered);
    moves.End([turn](auto& m) { return m.turn < turn; });  // servers answer in turn: it has passed them over
  }
  SetBusy(fromStorage, from, false);
  SetBusy(toStorage, to, false);
}
void StorageManager::MoveItem(u8 fromStorage, i32 from, u8 toStorage, i32 to, bool swap) {
  auto *source = Find(fromStorage), *target = Find(toStorage);
  if (!source || !target) return;
  EndMove(fromStorage, from, toStorage, to);
  AudioManager::PlayClip("GetItem");
  auto moved = source->GetItemCopy(from), other = target->GetItemCopy(to);
  if (!moved) return;
  target->RemoveItem(to);
  source->RemoveItem(from);
  target->AddItem(to, moved);
  if (swap && other) source->AddItem(from, other);
}
void StorageManager::RequestItemPrice(u8 storage, i32 slot) {
  OutPacket(PacketCode::GET_ITEM_PRICE).AddUInt8(storage).AddUInt8(u8(slot)).Send();
}
