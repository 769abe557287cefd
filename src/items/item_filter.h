// Lists of kinds of items that the player puts together by their names. Whoever wants one raises kItemFilter.
#pragma once
#include "assets/channel.h"
#include "ui/list.h"

struct ItemFilterData {
  std::vector<i32> AvailableItems, Items;  // item ids: what may be picked, and what already is
  Ref<ListIntChannelSO> FinishEvent;       // gets what was picked
  i32 Count = 0;                           // how many there should be at most
};
CHANNEL_KIND(ItemFilterEventChannelSO, ItemFilterData);
inline const ChannelName<ItemFilterEventChannelSO> kItemFilter{"ItemFilter/DisplayEvent"};

std::vector<i32> FindItemsByName(sv text);  // whose name has it in any case, by id; all for an empty text

struct ItemFilterModel : UIScrollViewItem {  // a row of the lists with such items
  i32 Id = 0;
  bool IsOn = false;  // chosen, where only one can be
  explicit ItemFilterModel(i32 id, bool on = false) : Id(id), IsOn(on) {}
};
