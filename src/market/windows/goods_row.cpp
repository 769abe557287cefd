#include "market/windows/goods_row.h"

COMPONENT(UIGoodsRow, PointerTarget, _toggle, _slot, _nameText, _currency, _itemInfoEvent)

void UIGoodsRow::onCreate() { _toggle->join(object->above<ToggleGroup>()); }
void UIGoodsRow::Show(SharedItem item, u8 group, i32 slot, u16 currency, i64 price) {
  _toggle->set(false, false);
  _slot->Assign(std::move(item));
  _slot->m_SlotGroup = group;
  _slot->m_ID = _slot->RealSlot = slot;
  _nameText->set(_slot->GetItemName());
  _currency->SetCurrency(currency);
  _currency->SetValue(price);
}
