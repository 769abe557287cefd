#include "items/windows/common_item_info.h"

#include "items/tooltip.h"

COMPONENT(UICommonItemInfo, Component, _window, _itemInfoEvent, _slot, _nameText, _informationToolTip, _buttonsParent, _buttons)

void UICommonItemInfo::onCreate() { _itemInfoEvent->OnEventRaised.on(this, &UICommonItemInfo::HandleDisplay); }
void UICommonItemInfo::HandleDisplay(Ref<UIItemSlot> picked) {
  if (!picked) return _window->Hide();
  DisableButtons();
  _slot->Unassign();
  _slot->Assign(picked->GetItemCopy());
  _slot->m_SlotGroup = picked->m_SlotGroup;
  _slot->m_ID = picked->m_ID, _slot->RealSlot = picked->RealSlot;
  Display(*picked);
  BuildTooltip();
  _window->Show();
}
void UICommonItemInfo::DisableButtons() {
  for (auto& b : _buttons) b->setActive(false);
  _buttonsParent->setActive(false);
}
void UICommonItemInfo::EnableButton(i32 index) {
  if (index < 0 || index >= i32(_buttons.size())) return;
  _buttonsParent->setActive(true);
  _buttons[size_t(index)]->setActive(true);
}
void UICommonItemInfo::BuildTooltip() {
  ItemToolTipManager::Build(_informationToolTip.get(), {.Item = _slot->GetItem().get(), .StorageType = _slot->m_SlotGroup});
  _nameText->set(_slot->GetItemName());
}
