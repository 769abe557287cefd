// The sockets of a pentagram, and the gems of the bag that fit into one.
#pragma once
#include "items/chosen_item.h"
#include "items/windows/item_slot.h"

inline const ChannelName<IntEventChannelSO> kQueltSelect{"Pentagram/SelectQueltEvent"};          // socket
inline const ChannelName<IntEventChannelSO> kQueltListSelect{"Pentagram/SelectQueltListEvent"};  // slot of the bag

struct UIPentagramQuelt : Component {
  Need<UIItemSlot> _slot;  // its Slot is the socket
  Need<Toggle> _toggle;
  Need<Image> _emptyImage, _connector;
  Need<Text> _name;
  Need<SceneObject> _locked;
  std::vector<Ref<SceneObject>> _rankImage;
  Need<IntEventChannelSO> _queltSelectEvent{kQueltSelect};

  static u16 GemOf(u8 socket) { return Item::Get(12, u16(221 + 10 * socket)); }
  void SetSocket(u8);
  void Clear();
  void Assign(const std::map<u8, QueltData>& ranks, u8 element);
  void onCreate() override;

 private:
  void ShowRanks(bool isFilled);
};

struct UIPentagramQueltList : Component {
  Need<UIItemSlot> _slot;
  Need<Text> _nameText;
  Need<IntEventChannelSO> _selectQueltListEvent{kQueltListSelect};
  void SetData(i32 slot);  // of the bag
  void HandleClick() {
    if (_gem.Check()) _selectQueltListEvent->RaiseEvent(_gem.Slot());
  }

 private:
  ChosenItem _gem;
};
