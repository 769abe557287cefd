// Event channels of what is around the player.
#pragma once
#include "assets/channel.h"

inline const ChannelName<UintEventChannelSO> kLootClick{"Loot/LootClickEvent"};           // index on the ground
inline const ChannelName<BoolEventChannelSO> kLootButton{"Loot/LootButtonDisplayEvent"};  // there is something to take
