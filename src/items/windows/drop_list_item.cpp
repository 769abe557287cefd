#include "items/windows/drop_list_item.h"

COMPONENT(UiDropListItem, Component, _slot, _infoText)

void UiDropListItem::SetData(SharedItem item) {
  _infoText->set(item ? Item::GetName(*item, false, false) : "");
  if (item) _slot->Assign(std::move(item));
  else _slot->Unassign();
}
