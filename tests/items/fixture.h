#pragma once
#include "character/character_manager.h"
#include "data/database.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "tests/units/fixture.h"

struct StorageTest : WorldTest {
  InventoryManager& bag = *InventoryManager::Instance();
  WarehouseManager& chest = *WarehouseManager::Instance();
  WardrobeManager& worn = *WardrobeManager::Instance();
  std::string events;

  // The fields of a plain item, as packets carry them.
  static std::string item(u16 id, i32 durability = 1) {
    return str(" u16 ", id, " u8 0 u16 ", durability, " u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0");
  }
  void character(u8 classId, i32 level, const std::string& stats) {
    the<CharacterManager>().BaseClass = classId;
    the<CharacterManager>().UpdateLevel(level);
    game("CHARACTER_POINTS i32 0 " + stats + " 0 0 0 0 0");
  }
  void listen(StorageManager& s, std::string name) {
    s.OnItemUpdate.on(&owner,
                      [=, this](i32 slot, const SharedItem& i) { events += str(name, slot, "=", i->Id, i->IsNew ? "! " : " "); });
    s.OnItemRemove.on(&owner, [=, this](i32 slot) { events += str(name, slot, "- "); });
    s.OnItemBusy.on(&owner, [=, this](i32 slot, bool on) { events += str(name, slot, on ? "busy " : "free "); });
    s.OnUpdateItems.on(&owner, [=, this] { events += str(name, "all "); });
  }
  std::string heard() { return std::exchange(events, ""); }
};
