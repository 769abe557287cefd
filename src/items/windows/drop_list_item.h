// A row of a list of what one may get: the item in its cell, and its name.
#pragma once
#include "items/windows/item_slot.h"

struct UiDropListItem : Component {
  Need<UIItemSlot> _slot;
  Need<Text> _infoText;
  void SetData(SharedItem);
};
