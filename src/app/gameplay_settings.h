// Settings that are felt in the map and in the sound.
#pragma once
#include "engine/core/signal.h"

struct GameplaySettingsEvents {  // the<GameplaySettingsEvents>(): for the map's components
  Signal<bool> OnTerrainState, OnMapEnvironmentState, OnMapObjectsState, OnMapGrassState;
  Signal<i32> OnMapObjectViewDistance, OnTerrainQuality;
};
struct GlobalSettingsEvents {  // the<GlobalSettingsEvents>(): for the sound, 0 to 100
  Signal<i32> OnMusicVolume, OnSoundVolume, OnAmbientVolume;
};
