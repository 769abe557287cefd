// Event channels of the start-up and the settings.
#pragma once
#include "assets/channel.h"

inline const ChannelName<VoidEventChannelSO> kUpdateInit{"App/UpdateInitEvent"};  // the launch is done

inline const ChannelName<BoolEventChannelSO> kBatterySaver{"App/BatterySaverDisplayEvent"};
inline const ChannelName<BoolEventChannelSO> kToggleSettings{"Settings/ToggleWindow"};
inline const ChannelName<BoolEventChannelSO> kPotionSide{"Items/PotionSideEvent"};  // true: at the right of the screen
inline const ChannelName<VoidEventChannelSO> kRateApp{"App/RateAppEvent"};
