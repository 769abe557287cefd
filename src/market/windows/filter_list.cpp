#include "market/windows/filter_list.h"

#include "data/language.h"

COMPONENT(UIAuctionHouseSearchEquipment, Component, _toggle, _nameText)
COMPONENT(UIFilterList, Component, _list, _pool)

void UIAuctionHouseSearchEquipment::SetData(u64 flag, i32 textId, bool useLanguageItemFile) {
  _flag = flag;
  _nameText->write([=] {
    return useLanguageItemFile ? LanguageManager::GetText(LanguageFile::ItemName, textId) : TextManager::GetText(textId);
  });
}

void UIFilterList::Add(u64 flag, i32 textId, bool isItem) {
  if (auto* row = _pool->Get<UIAuctionHouseSearchEquipment>(_list.get())) {
    row->SetData(flag, textId, isItem);
    row->SetOn(false);
  }
}
void UIFilterList::Clear() { _pool->AddAll(_list.get()); }
std::vector<UIAuctionHouseSearchEquipment*> UIFilterList::Rows() const {
  std::vector<UIAuctionHouseSearchEquipment*> rows;
  _list->object->all(rows, true);
  return rows;
}
u64 UIFilterList::Chosen() const {
  u64 flags = 0;
  for (auto* row : Rows()) flags |= row->IsOn() ? row->Flag() : 0;
  return flags;
}
void UIFilterList::Choose(u64 flags) {
  for (auto* row : Rows()) row->SetOn(flags & row->Flag());
}
