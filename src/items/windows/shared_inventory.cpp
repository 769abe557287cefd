#include "items/windows/shared_inventory.h"

#include "ui/manager.h"

COMPONENT(UISharedInventory, Component, _itemInfoEvent)

void UISharedInventory::onCreate() {
  auto& storage = Storage();
  storage.OnItemUpdate.on(this, &UISharedInventory::HandleUpdateItem);
  storage.OnItemRemove.on(this, &UISharedInventory::HandleRemoveItem);
  storage.OnItemBusy.on(this, [this](i32 slot, bool busy) {
    if (auto* cell = GetRealItem(slot)) cell->SetBusy(busy);
  });
  storage.OnItemPrice.on(this, [this](i32 slot, i64 price) {
    auto* cell = GetRealItem(slot);
    if (!cell || !cell->IsAssigned()) return;
    cell->GetItem()->Price = price;
    cell->UpdateToolTip();
  });
  storage.OnItemUpdateNotification.on(this, [this](i32 slot, i32) { UpdateItemNotification(slot); });
}
void UISharedInventory::InitItems() {
  for (auto& [number, cell] : _slots) cell->Unassign();
}
void UISharedInventory::AddCell(i32 number, UIItemSlot& cell) {
  cell.m_ID = cell.RealSlot = number;
  cell.m_SlotGroup = _storage;
  cell.onLeftClick.on(this, [this](Ref<UIItemSlot> s) {
    if (s && !s->IsBusy()) _itemInfoEvent->RaiseEvent(s);
  });
  cell.onRightClick.on(this, [this](Ref<UIItemSlot> s) {
    if (s && s->IsAssigned() && !s->IsBusy()) HandleRightClick(*s);
  });
  cell.onDoubleClick.on(this, [this](Ref<UIItemSlot> s) {
    if (!s || !s->IsAssigned() || s->IsBusy()) return;
    HandleDoubleClick(*s);
    if (s && s->IsBusy()) _itemInfoEvent->RaiseEvent({});  // which the first click has opened
  });
  _slots[number] = &cell;
}
UIItemSlot* UISharedInventory::GetRealItem(i32 slot) const {
  for (auto& [number, cell] : _slots)
    if (cell->RealSlot == slot) return cell.get();
  return nullptr;
}
void UISharedInventory::HandleUpdateItem(i32 slot, const SharedItem& item) {
  auto* cell = GetRealItem(slot);
  if (!cell) return;
  if (cell->IsAssigned() && cell->GetItem()->Id == item->Id) cell->Refresh(*item);
  else cell->Assign(item);
}
void UISharedInventory::HandleRemoveItem(i32 slot) {
  if (auto* cell = GetRealItem(slot)) cell->Unassign();
}
void UISharedInventory::UpdateItemNotification(i32 slot) {
  auto* cell = GetRealItem(slot);
  if (!cell || !cell->IsAssigned()) return;
  cell->SetNew(true);
  UIManager::CreateEffect(0, cell->object);
}
