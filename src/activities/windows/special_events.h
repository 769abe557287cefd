// What the windows of the exchange tell each other: a reward is chosen in the first, bought in the second, and given its options
// in the third.
#pragma once
#include "activities/special_reward.h"
#include "engine/core/client.h"

struct SpecialEventPurchaseProcess {  // as the player has confirmed it, whatever is shown by then
  u32 SectionId = 0, PrizeId = 0;
  std::string DataJSON;  // empty: without options
};
struct SpecialEventOptionSelectData {
  ::Item Item;  // the one the player has chosen, if there was a choice
  ::StoredItem StoredItem;
};
using OptionRequest = std::optional<SpecialEventOptionSelectData>;  // none: the picker closes

struct SpecialEventNews {                 // the<SpecialEventNews>()
  Signal<const SpecialReward&> OnReward;  // chosen; none: nothing is any more
  Signal<const SpecialEventPurchaseProcess&> OnPurchase;
  Signal<const OptionRequest&> OnBuildOptions;
  Signal<const ChosenOptions&> OnOptions;  // empty: there was nothing to choose
};
