// Event channels that the links and the server registry raise.
#pragma once
#include "assets/channel.h"

inline const ChannelName<VoidEventChannelSO> kDisconnected{"Net/DisconnectEvent"};  // with NetworkManager::OnDisconnect
inline const ChannelName<VoidEventChannelSO> kChannelChange{
    "Net/ChannelChangeEvent"};  // the server lets the player go to another channel
inline const ChannelName<Vector2IntEventChannelSO> kStoredChannelAndServer{
    "Login/StoredChannelAndServerID"};  // x group, y channel
