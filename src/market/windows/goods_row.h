// A thing with its price in a list of a shop: touched, it tells more about itself.
#pragma once
#include "items/windows/item_slot.h"
#include "ui/currency.h"

struct UIGoodsRow : PointerTarget {
  Need<Toggle> _toggle;  // the one that was touched last is marked
  Need<UIItemSlot> _slot;
  Need<Text> _nameText;
  Need<UICurrency> _currency;
  Need<ItemEventChannelSO> _itemInfoEvent;

  void Show(SharedItem, u8 group, i32 slot, u16 currency, i64 price);  // group, slot: how the server knows it
  i32 SlotId() const { return _slot->RealSlot; }
  virtual void HandleClick() { _itemInfoEvent->RaiseEvent(_slot.get()); }

  u32 handles() const override { return Click; }
  void onPointerClick(PointerEvent&) override { HandleClick(); }
  void onCreate() override;
};
