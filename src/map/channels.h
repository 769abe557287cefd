// What the parts of one map tell each other. Props and managers that name no channel of their own use these.
#pragma once
#include "app/audio_manager.h"

struct AI_Roof;

CHANNEL_KIND(MapRoofEventChannelSO, Ref<AI_Roof>);

inline const ChannelName<Vector2EventChannelSO> kMapPosition{"Map/UpdatePositionEvent"};  // of the player: x, z
inline const ChannelName<BoolEventChannelSO> kMapSafeZone{"Map/UpdateSafeZoneEvent"};
inline const ChannelName<BoolEventChannelSO> kMapInsideRoof{"Map/InsideRoofEvent"};
inline const ChannelName<AudioClipEventChannelSO> kMapClip{"Map/AudioClipEvent"};  // sounds of props
inline const ChannelName<MapRoofEventChannelSO> kRoofCreate{"Map/CreateRoofEvent"}, kRoofEnable{"Map/EnableRoofEvent"};
