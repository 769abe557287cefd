// A cell that only shows what one may get: a click tells more of it.
#pragma once
#include "items/windows/common_item_info.h"
#include "items/windows/item_slot.h"

struct UIBasicItem : Component {  // holds a cell that does nothing but show its item
  ENUM_IN_CLASS(BasicItemType, None, Normal, Mix, Upgrade, Inventory, Socket, Mail, Rebirth, Fyrl, ShopPackage)
  Need<UIItemSlot> Slot;
  BasicItemType Type = BasicItemType::None;  // what it stands for
  void Assign(SharedItem);
};

struct UIItemSlotSimple : Component {
  Need<UIItemSlot> _itemSlot;
  Ref<ItemEventChannelSO> _itemInfoEvent{kItemInfoSimple};
  void Assign(SharedItem, u8 storage = StorageType::None);
  void OnClick();
};
struct UIItemSlotSimpleWhitCheck : UIItemSlotSimple {  // with a mark: has it been earned, and taken?
  enum Status : u8 { NotReached, Reached, Taken };
  Need<Graphic> _container;  // darkens it
  Need<SceneObject> _check, _quality;
  void Assign(SharedItem, u8 status);
  void SetStatus(u8);
};
