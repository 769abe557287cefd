// Rows for single sockets of an item, and for the seeds that fit.
#pragma once
#include "items/chosen_item.h"
#include "items/windows/item_slot.h"
#include "upgrade/sockets.h"

inline const ChannelName<IntEventChannelSO> kSocketSelect{"ItemUpgrade/SelectSocketEvent"};
inline const ChannelName<IntEventChannelSO> kSeedSelect{"ItemUpgrade/SelectSeedSphereEvent"};  // slot of the bag
inline const ChannelName<IntEventChannelSO> kGemRankSelect{"ItemUpgrade/SelectQueltSocketEvent"};
inline const ChannelName<IntEventChannelSO> kSeedMasterSelect{"SeedMaster/SelectSeedSphereEvent"};  // slot of the bag

struct UIItemUpgradeSocket : Component {
  i32 _id = 0;  // which socket of the item
  Need<UIItemSlot> _slot;
  Need<Text> _informationText;
  Need<Button> _button;
  Need<IntEventChannelSO> _selectSocketEvent{kSocketSelect};
  void SetData(std::optional<GradedOptionData>);
  void HandleClick() { _selectSocketEvent->RaiseEvent(_id); }
};

struct UISeedSphereItem : Component {
  Need<UIItemSlot> _slot;
  Need<Text> _informationText;
  Need<IntEventChannelSO> _selectSeedSphereEvent;
  void SetData(i32 slot);  // of the bag
  void HandleClick() {
    if (_seed.Check()) _selectSeedSphereEvent->RaiseEvent(_seed.Slot());
  }

 private:
  ChosenItem _seed;
};

struct UIPentagramQueltUpgrade : Component {
  i32 _id = 0;  // which rank of the gem
  Need<Text> _text, _emptyText;
  Need<SceneObject> _emptyIcon, _readyToUnlock;
  Need<Button> _button;
  Need<IntEventChannelSO> _selectQueltSocketEvent{kGemRankSelect};
  void SetData(const QueltSocket&);
  void HandleClick() { _selectQueltSocketEvent->RaiseEvent(_id); }
};
