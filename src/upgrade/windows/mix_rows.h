// What is put in, and what comes out, wherever the server has recipes.
#pragma once
#include "items/chosen_item.h"
#include "items/windows/common_item_info.h"
#include "items/windows/item_slot.h"

struct Button;
class InPacket;

struct MixMaterials {
  u8 SlotId = 0;            // place in the recipe
  bool Selectable = false;  // the player chooses an item for it; else Item and Amount say what is needed
  SharedItem Item;
  i32 Amount = 0;                                                          // for one
  static std::vector<MixMaterials> Read(InPacket&, bool canBeSelectable);  // begins with their number
};
struct MixResult {
  SharedItem Item;
  i32 Amount = 0;
  static std::vector<MixResult> Read(InPacket&, bool seedsOfAnyLevel);  // begins with their number
};

struct UIMixMaterialItem;
struct MixSlotChoice {
  u8 Slot = 0;
  bool Removed = false;        // else one is to be chosen
  Ref<UIMixMaterialItem> Row;  // several windows have such places: each answers for its own
};
CHANNEL_KIND(MixSlotEventChannelSO, MixSlotChoice);
inline const ChannelName<MixSlotEventChannelSO> kMixSlotSelect{"Mix/MaterialSlotSelectEvent"};

struct UIMixMaterialItem : Component {
  Need<UIItemSlot> _slot;
  Need<Graphic> _selectableFrame;
  Need<SceneObject> _unassignButton;
  Need<ItemEventChannelSO> _itemInfoEvent{kItemInfoSimple};
  Need<MixSlotEventChannelSO> _materialSlotSelectEvent{kMixSlotSelect};

  ChosenItem Chosen;     // for an open place
  u8 SuccessRate = 0;    // what that adds
  bool IsValid = false;  // there is enough of it

  void SetData(const MixMaterials&);
  void SetData(SharedItem, i32 amount, bool selectable);
  void Assign(SharedItem, u8 storage, u8 slot, u8 successRate);  // nothing, when that is no longer there
  void UpdateAmount(i64 count);                                  // for as many pieces
  void Clear() { SetData(nullptr, _amount, _selectable); }
  bool IsSelectable() const { return _selectable; }
  u8 MixSlotId() const { return _mixSlotId; }
  void OnClickUnassign();
  void onCreate() override;

 private:
  void HandleClick(Ref<UIItemSlot>);
  void FollowChosen();
  void ShowChoice();
  u8 _mixSlotId = 0;
  bool _selectable = false;
  i32 _amount = 0;
};

struct UIMixResultItem : Component {
  Need<UIItemSlot> _slot;
  Need<ItemEventChannelSO> _itemInfoEvent{kItemInfoSimple};
  void SetData(SharedItem, bool clickable);
  void onCreate() override;

 private:
  bool _clickable = false;
};
