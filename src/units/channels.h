// What the player's hands and the local player's unit tell each other.
#pragma once
#include "assets/channel.h"

inline const ChannelName<Vector3EventChannelSO> kTerrainClick{"World/TerrainClickEvent"};

inline const ChannelName<UintEventChannelSO> kLootClick{"Loot/LootClickEvent"};           // index on the ground
inline const ChannelName<BoolEventChannelSO> kLootButton{"Loot/LootButtonDisplayEvent"};  // there is something to take

inline const ChannelName<UshortEventChannelSO> kSkinId{"Player/SkinIdEvent"};  // the local player's body model
inline const ChannelName<ByteEventChannelSO> kPKLevel{"Player/PKLevelEvent"};  // of the local player
