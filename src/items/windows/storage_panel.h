// One page of a storage in cells, and a tab for each page there can be. Panels stand in many windows; each turns its own pages.
#pragma once
#include "items/windows/shared_inventory.h"
#include "ui/pool.h"
#include "ui/request.h"

struct UIExpansionBag : PointerTarget {  // a tab: pages that are not there yet can be bought one after the other
  Need<Toggle> _toggle;
  Need<CanvasGroup> _canvasGroup;
  Need<Text> _numberText, _freeSlotText;
  Need<SceneObject> _activeImage, _notActiveImage;
  Need<Image> _plus, _lock;
  Signal<i32> OnChosen;  // this page

  void SetBag(u8 storage, i32 page);  // no storage: the page is somebody else's and is only looked at
  void UpdateFreeSlot(i32 amount);    // below 0: it is not told
  void SetCurrentState(i32 ownedPages);
  void SetOn(bool on) { _toggle->set(on); }
  bool IsOn() const { return _toggle->isOn; }

  void OnToggle(bool on);
  void OnClickBuy();
  void onCreate() override { _buy.Locks(*_notActiveImage); }
  u32 handles() const override { return Drop; }  // onto the first free slot of the page
  void onDrop(PointerEvent&) override;

 private:
  bool IsMine() const { return _storage != StorageType::None; }
  u8 _storage = StorageType::Inventory;
  i32 _id = 0;
  Request _buy{this};
};

struct UIStoragePanel : UISharedInventory {
  Need<SceneObject> _slotsContainer, _bagsContainer;
  Need<UIPool> _slotPool, _bagPool;

  explicit UIStoragePanel(u8 storage = StorageType::Inventory) : UISharedInventory(storage) {}
  void onCreate() override;
  void onEnable() override;

 protected:
  void HandleUpdateItem(i32 slot, const SharedItem&) override;
  void HandleRemoveItem(i32 slot) override;

 private:
  void HandleUpdateExpansions();
  void HandleChangeExpansion();
  void UpdateBag(i32 page);
  std::vector<Ref<UIExpansionBag>> _bags;
};
