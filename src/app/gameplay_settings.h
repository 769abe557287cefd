// Who listens to display settings in other subsystems, and what the player's own state tells the services.
#pragma once
#include "engine/core/signal.h"

struct GameplaySettingsEvents {  // the<GameplaySettingsEvents>(): for the map's components
  Signal<bool> OnTerrainState, OnMapEnvironmentState, OnMapObjectsState, OnMapGrassState;
  Signal<i32> OnMapObjectViewDistance, OnTerrainQuality;
};
struct GlobalSettingsEvents {  // the<GlobalSettingsEvents>(): for the sound, 0 to 100
  Signal<i32> OnMusicVolume, OnSoundVolume, OnAmbientVolume;
};
struct PlayerEvents {             // the<PlayerEvents>(): raised by the managers of the local player
  Signal<u8, f32> OnUpdatePower;  // 0 hit points, 2 shield; percent
  Signal<i32> OnUpdateLevel;
  Signal<i64, i64> OnUpdateExperience;  // now, needed
  Signal<u16, i64> OnUpdateCurrency;
  Signal<i32, i32> OnUpdateInventory;  // items held, slots
  Signal<bool> OnBlind, OnDizzy;       // how the world looks to the player
};
f64 framesPerSecond(i32 option);  // of the setting FPS
