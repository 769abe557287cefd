// What the player's hands and the local player's unit tell each other.
#pragma once
#include "assets/channel.h"

struct JoystickWay {
  Vec2 way;                 // to the right and up, each from -1 to 1
  bool forceAngle = false;  // as seen by the camera, which looks askew
};
CHANNEL_KIND(JoystickEventChannelSO, JoystickWay);

inline const ChannelName<Vector3EventChannelSO> kTerrainClick{"World/TerrainClickEvent"};
inline const ChannelName<JoystickEventChannelSO> kJoystickStart{"World/JoystickStartEvent"};
inline const ChannelName<VoidEventChannelSO> kJoystickEnd{"World/JoystickEndEvent"};
inline const ChannelName<TransformEventChannelSO> kCreateMe{"World/CreateMeEvent"};  // the local player's unit: cameras follow it

inline const ChannelName<UintEventChannelSO> kLootClick{"Loot/LootClickEvent"};           // index on the ground
inline const ChannelName<BoolEventChannelSO> kLootButton{"Loot/LootButtonDisplayEvent"};  // there is something to take

inline const ChannelName<UshortEventChannelSO> kSkinId{"Player/SkinIdEvent"};  // the local player's body model
inline const ChannelName<ByteEventChannelSO> kPKLevel{"Player/PKLevelEvent"};  // of the local player
