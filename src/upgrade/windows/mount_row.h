// What is told of a guardian mount where one is chosen or changed, and the row of the bag's mounts.
#pragma once
#include "items/chosen_item.h"
#include "items/windows/item_slot.h"

inline const ChannelName<IntEventChannelSO> kMountSelect{"PetTrainer/SelectMountEvent"};  // slot of the bag

struct GuardianMount {
  static constexpr u8 kNoElite = 255, kAnyElite = 254;  // any: of a preview, one is yet to be drawn
  static bool Is(const Item& item) { return item.GetKind() == ItemKind2::GUARDIAN_MOUNT; }
  static i32 GetType(const Item&);  // that of its options and costs
  using Lines = std::vector<std::string>;
  static void AddChanges(Lines&, const Item&);  // how often its options were changed, when they can be
  static void AddOptions(Lines&, const Item&);
  static void AddElite(Lines&, const Item&);
  static std::string Join(const Lines&);
  static std::string Describe(const Item&);  // its name and all of these
};

struct UIGuardianMountItem : Component {
  Need<UIItemSlot> _slot;
  Need<Text> _infoText;
  Need<IntEventChannelSO> _selectSeedSphereEvent{kMountSelect};
  void SetData(i32 slot, SharedItem);  // of the bag
  void HandleClick() {
    if (_mount.Check()) _selectSeedSphereEvent->RaiseEvent(_slot->RealSlot);
  }

 private:
  ChosenItem _mount;
};
