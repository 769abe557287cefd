// For cells that stand for a potion key.
#pragma once
#include "character/character_manager.h"
#include "items/windows/item_slot.h"

inline void UpdatePotionBindSlot(i32 key, UIItemSlot& cell) {  // shows what is bound there
  const u16 item = the<CharacterManager>().PotionBind()[size_t(key)];
  if (item == Item::kNone) return cell.Unassign();
  if (!cell.GetItem() || cell.GetItem()->Id != item) cell.Assign(std::make_shared<Item>(item));
}
