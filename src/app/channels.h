// Event channels of the start-up and the settings.
#pragma once
#include "assets/channel.h"

inline const ChannelName<VoidEventChannelSO> kUpdateInit{"App/UpdateInitEvent"};  // the launch is done
inline const ChannelName<IntEventChannelSO> kLoadScene{"App/LoadSceneEvent"};
