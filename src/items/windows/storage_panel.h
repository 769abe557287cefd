// One page of a storage in cells, and a tab for each page there can be. Panels stand in many windows; each turns its own pages.
// What a right click does is up to the derived class.
#pragma once
#include "items/windows/item_slot.h"
#include "ui/pool.h"

struct UIExpansionBag : PointerTarget {  // a tab: pages that are not there yet can be bought one after the other
  Need<Toggle> _toggle;
  Need<CanvasGroup> _canvasGroup;
  Need<Text> _numberText, _freeSlotText;
  Need<SceneObject> _activeImage, _notActiveImage;
  Need<Image> _plus, _lock;

  void SetBag(u8 storage, i32 page);
  void UpdateFreeSlot(i32 amount);  // below 0: it is not told
  void SetCurrentState(i32 ownedPages);
  void SetOn(bool on) { _toggle->set(on); }
  bool IsOn() const { return _toggle->isOn; }

  void OnToggle(bool on);
  void OnClickBuy();
  u32 handles() const override { return Drop; }  // onto the first free slot of the page
  void onDrop(PointerEvent&) override;

 private:
  u8 _storage = StorageType::Inventory;
  i32 _id = 0;
};

struct UIStoragePanel : Component {
  Need<SceneObject> _slotsContainer, _bagsContainer;
  Need<UIPool> _slotPool, _bagPool;

  explicit UIStoragePanel(u8 storage = StorageType::Inventory) : _storage(storage) {}
  virtual void HandleRightClick(UIItemSlot&) {}  // on a cell that holds something and is not busy
  void onCreate() override;
  void onEnable() override;

 protected:
  StorageManager& Storage() const { return *StorageManager::Find(_storage); }
  UIItemSlot* GetRealItem(i32 slot) const;  // none while another page is shown

 private:
  void HandleUpdateItem(i32 slot, const SharedItem&);
  void HandleRemoveItem(i32 slot);
  void HandleUpdateExpansions();
  void HandleChangeExpansion();
  void UpdateItemNotification(i32 slot);
  void UpdateBag(i32 page);
  const u8 _storage;
  ItemSlots _slots;
  std::vector<Ref<UIExpansionBag>> _bags;
};
