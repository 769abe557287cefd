#include "items/chosen_item.h"

#include "data/database.h"
#include "engine/core/clock.h"
#include "net/packet.h"
#include "ui/popup.h"

namespace {
bool isSame(const Item& before, const Item& now) {
  const bool isSeed = DatabaseManager::GetItemSocketSeed(now.Id);  // its level is its kind
  return before.Id == now.Id && before.excellent == now.excellent && before.ancient == now.ancient &&
         (!isSeed || before.level == now.level);
}
}  // namespace

ChosenItem::Followed::Followed(u8 from, i32 at, SharedItem told)
    : storage(from), slot(at), item(StorageManager::GetItem(from, at, false)) {
  if (!item && told) item = std::move(told), isTold = true;
  if (!item || !StorageManager::Find(from)) return;
  auto& owner = *StorageManager::Find(from);
  const auto wait = [this, &owner](bool busy) { becomesUntil = busy && !owner.IsMoving(slot) ? INFINITY : 0; };
  wait(item->IsBusy);
  owner.OnItemBusy.on(this, [this, wait](i32 changedSlot, bool busy) {
    if (changedSlot == slot) wait(busy);
  });
  owner.OnItemBecomes.on(this, [this](i32 changedSlot) {
    constexpr f64 kAnswerFirst = 1.5;  // seconds
    if (changedSlot == slot) becomesUntil = Time::now() + kAnswerFirst;
  });
  owner.OnItemUpdate.on(this, [this](i32 changedSlot, const SharedItem& now) {
    if (changedSlot != slot || !item) return;
    item = Time::now() <= becomesUntil || isSame(*item, *now) ? now : nullptr;
    isTold = false;
    if (becomesUntil != INFINITY) becomesUntil = 0;
    isChanged = true;
  });
  owner.OnItemRemove.on(this, [this](i32 removedSlot) {
    if (removedSlot != slot || !item) return;
    item.reset();
    isChanged = true;
  });
  owner.OnItemChange.on(this, [this] {  // all choices of the thing know of it by now: whoever hears of one may ask another
    if (std::exchange(isChanged, false)) changed.raise();
  });
}

ChosenItem::ChosenItem(u8 storage, i32 slot, SharedItem told)
    : _thing(std::make_shared<Followed>(storage, slot, std::move(told))) {}
ChosenItem::operator bool() const {
  return _thing && _thing->item &&
         (_thing->isTold || StorageManager::GetItem(_thing->storage, _thing->slot, false) == _thing->item);
}
bool ChosenItem::Check() const {
  if (*this) return !IsBusy();
  UIPopUpManager::Show(0, 587);
  return false;
}
SharedItem ChosenItem::GetItemCopy() const {
  auto item = GetItem();
  return item ? std::make_shared<Item>(item->CreateCopy()) : nullptr;
}
std::string ChosenItem::Name() const {
  auto item = GetItem();
  return item ? Item::GetName(*item, false, false) : "";
}
void ChosenItem::SetBusy(bool on) const {
  if (*this) StorageManager::SetBusy(Storage(), Slot(), on);
}
OutPacket ChosenItem::Write(OutPacket request) const {
  request.AddUInt8(Storage()).AddUInt8(u8(Slot()));
  return request;
}
