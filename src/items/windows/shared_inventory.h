// Cells that show what lies in the slots of a storage. A click tells more of an item; what a right click does is up to the
// derived class. A double click does the same: fingers have no right button.
#pragma once
#include "assets/singleton.h"
#include "items/windows/item_slot.h"

struct UISharedInventory : Component {
  Need<ItemEventChannelSO> _itemInfoEvent;

  explicit UISharedInventory(u8 storage = StorageType::Inventory) : _storage(storage) {}
  virtual void HandleRightClick(UIItemSlot&) {}  // on a cell that holds something and is not busy
  virtual void HandleDoubleClick(UIItemSlot& cell) { HandleRightClick(cell); }
  void onCreate() override;

 protected:
  void InitItems();  // all cells are empty
  StorageManager& Storage() const { return *StorageManager::Find(_storage); }
  void AddCell(i32 number, UIItemSlot&);
  UIItemSlot* GetRealItem(i32 slot) const;  // none while another page is shown
  virtual void HandleUpdateItem(i32 slot, const SharedItem&);
  virtual void HandleRemoveItem(i32 slot);
  const u8 _storage;
  ItemSlots _slots;

 private:
  void UpdateItemNotification(i32 slot);
};

template <class T>
struct SingletonInventory : SceneSingleton<T, UISharedInventory> {  // there is one such window
  using SceneSingleton<T, UISharedInventory>::SceneSingleton;
};
