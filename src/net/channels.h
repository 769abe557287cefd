// Event channels that the links raise, besides those in assets/named_channels.h.
#pragma once
#include "assets/named_channels.h"

inline const ChannelName<StringEventChannelSO> kAuthorizationTimeout{"Net/AuthorizationTimeoutEvent"};  // connected, but no login result came
inline const ChannelName<VoidEventChannelSO> kChannelChange{"Net/ChannelChangeEvent"};  // the server lets the player go to another channel
inline const ChannelName<VoidEventChannelSO> kDisconnected{"Net/DisconnectEvent"};  // the game link has gone
inline const ChannelName<Vector2IntEventChannelSO> kStoredChannelAndServer{"Login/StoredChannelAndServerID"};
