// Event channels that the links raise.
#pragma once
#include "assets/channel.h"

inline const ChannelName<VoidEventChannelSO> kDisconnect{"Network/Disconnect"};  // with NetworkManager::OnDisconnect
inline const ChannelName<StringEventChannelSO> kAuthorizationTimeout{"Network/AuthorizationTimeout"};  // connected, but no login result came
inline const ChannelName<Vector2IntEventChannelSO> kStoredChannelAndServerID{"Login/StoredChannelAndServerID"};  // x group, y channel
inline const ChannelName<VoidEventChannelSO> kChannelChange{"Network/ChannelChange"};  // the server lets the player go to another channel
