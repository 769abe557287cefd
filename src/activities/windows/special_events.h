// What the windows of the exchange tell each other: a reward is chosen in the first, bought in the second, and given its options
// in the third.
#pragma once
#include "activities/special_reward.h"
#include "assets/channel.h"

struct SpecialEventPurchaseProcess {  // as the player has confirmed it, whatever is shown by then
  u32 SectionId = 0, PrizeId = 0;
  std::string DataJSON;  // empty: without options
};
struct SpecialEventOptionSelectData {
  ::Item Item;  // the one the player has chosen, if there was a choice
  ::StoredItem StoredItem;
};
using OptionRequest = std::optional<SpecialEventOptionSelectData>;  // none: the picker closes

CHANNEL_KIND(SpecialRewardEventChannelSO, SpecialReward);  // none: nothing is chosen any more
CHANNEL_KIND(SpecialPurchaseEventChannelSO, SpecialEventPurchaseProcess);
CHANNEL_KIND(OptionBuildEventChannelSO, OptionRequest);
CHANNEL_KIND(OptionSelectEventChannelSO, ChosenOptions);  // none: there was nothing to choose

inline const ChannelName<SpecialRewardEventChannelSO> kSpecialReward{"SpecialEvents/SelectPrizeDataEvent"};
inline const ChannelName<SpecialPurchaseEventChannelSO> kSpecialPurchase{"SpecialEvents/PurchaseProcessEvent"};
inline const ChannelName<OptionBuildEventChannelSO> kOptionBuild{"SpecialEvents/OptionBuildEvent"};
inline const ChannelName<OptionSelectEventChannelSO> kOptionSelect{"SpecialEvents/OptionSelectEvent"};
