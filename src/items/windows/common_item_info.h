// The windows that tell all of one item, beside the sheet it was chosen in, with buttons for what can be done there. They show a
// copy, which follows the slot it came from. Whoever raises the window's channel with a cell opens it.
// A window of its own: <item-information><UIVendorItemInfo/> <button id="…"/> … </item-information>
#pragma once
#include "assets/object_pool.h"
#include "items/windows/item_slot.h"
#include "ui/window.h"

inline const ChannelName<ItemEventChannelSO> kItemInfo{"Items/ItemInfoEvent"};              // of the bag, or worn
inline const ChannelName<ItemEventChannelSO> kItemInfoSimple{"Items/ItemInfoSimpleEvent"};  // of somewhere else
inline const ChannelName<ItemEventChannelSO> kWarehouseItemInfo{"Warehouse/ItemInfoEvent"};
inline const ChannelName<ItemEventChannelSO> kItemSell{"Items/ItemSellEvent"};  // to the merchant whose window is open
inline const ChannelName<ItemEventChannelSO> kItemUpgrade{"Items/ItemUpgradeEvent"};
inline const ChannelName<ItemEventChannelSO> kItemPentagram{"Items/ItemPentagramEvent"};

struct UICommonItemInfo : Component {
  Need<UIWindow> _window;
  Need<ItemEventChannelSO> _itemInfoEvent;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _informationToolTip;
  Need<SceneObject> _buttonsParent;
  Ref<SceneObject> _buttonsParentLeft;  // a last row of its own for what cannot be undone
  std::vector<Ref<SceneObject>> _buttons, _buttonsLeft;

  virtual void Display(UIItemSlot&) {}  // shows the buttons that fit
  virtual void HandleDisplay(Ref<UIItemSlot>);
  void onCreate() override;
  void onLateFrame() override;

 protected:
  void Follow(StorageManager&, u8 group);
  void DisableButtons();
  void EnableButton(i32 index) { Enable(_buttons, index); }
  void EnableLeftButton(i32 index) { Enable(_buttonsLeft, index); }
  void BuildTooltip();
  virtual void HandleUpdateItem(i32 slot, const SharedItem&);
  void HandleRemoveItem(i32 slot);
  void HandleItemBusy(i32 slot, bool);
  void HandleItemPrice(i32 slot, i64 price);
  bool Shows(i32 slot) const { return _window->IsOpen() && _slot->IsAssigned() && _slot->RealSlot == slot; }

 private:
  static void Enable(std::vector<Ref<SceneObject>>&, i32 index);  // with the row that it stands in
  Spawned _picked;  // the cell: the window goes when that is no longer seen, or shows another thing in another row
};
