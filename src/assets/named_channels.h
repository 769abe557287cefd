// Channels that every layer above has a use for.
#pragma once
#include "assets/channel.h"

inline const ChannelName<IntEventChannelSO> kLoadScene{"App/LoadSceneEvent"};
inline const ChannelName<StringEventChannelSO> kPlayClip{"Audio/PlayClipCommonEvent"};
