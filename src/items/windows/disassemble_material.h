// One of the things that taking an item apart may give.
#pragma once
#include "items/windows/item_slot.h"

inline const ChannelName<ItemEventChannelSO> kDisassembleSelectItem{"Items/DisassembleSelectItemEvent"};

struct UIDisassembleMaterial : Component {
  Need<UIItemSlot> _slot;
  Need<ItemEventChannelSO> _selectEvent{kDisassembleSelectItem};
  void SetItem(u16 item, i32 amountMin, i32 amountMax);
  void onCreate() override;
};
