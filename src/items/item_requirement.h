// Lets the player pick one of his things for a place that has conditions, e.g. a material of a recipe. The server knows which
// fit.
#pragma once
#include "items/storage.h"

struct ItemRequirementRequest {
  enum Kind : u8 { Mix };
  struct Choice {
    u16 MixId = 0;
    u8 Material = 0, StorageId = StorageType::None, SlotId = 0;
    SharedItem Item;
    u8 Value = 0;  // of a recipe: percent of success that it adds
  };
  u8 Purpose = Mix;
  u16 MixId = 0;
  u8 Material = 0;                              // its number in the recipe
  std::function<void(const Choice&)> OnSelect;  // none: the window closes
  std::optional<Ref<SceneObject>> Source;       // the window closes with this
};
CHANNEL_KIND(ItemRequirementEventChannelSO, ItemRequirementRequest);
inline const ChannelName<ItemRequirementEventChannelSO> kItemRequirement{"ItemRequirement/DisplayEvent"};
