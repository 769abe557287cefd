#include "items/windows/reward_slot.h"

COMPONENT(UIBasicItem, Component, Slot, Type)
COMPONENT(UIItemSlotSimple, Component, _itemSlot, _itemInfoEvent, OnClick)
COMPONENT(UIItemSlotSimpleWhitCheck, UIItemSlotSimple, _container, _check, _quality)

void UIBasicItem::Assign(SharedItem item) {
  Slot->m_SlotGroup = StorageType::None;
  Slot->Assign(std::move(item));
}

void UIItemSlotSimple::Assign(SharedItem item, u8 storage) {
  _itemSlot->m_SlotGroup = storage;
  _itemSlot->Assign(std::move(item));
  _itemSlot->setEnabled(false);
}
void UIItemSlotSimple::OnClick() {
  if (_itemInfoEvent) _itemInfoEvent->RaiseEvent(_itemSlot);
}

void UIItemSlotSimpleWhitCheck::Assign(SharedItem item, u8 status) {
  UIItemSlotSimple::Assign(std::move(item));
  SetStatus(status);
}
void UIItemSlotSimpleWhitCheck::SetStatus(u8 status) {
  if (status > Taken) return;
  _quality->setActive(status == Reached);
  _container->object->setActive(status != Reached);
  if (status == Reached) return;
  _container->setColor({0, 0, 0, status == NotReached ? 0.25f : 0});
  _check->setActive(status == Taken);
}
