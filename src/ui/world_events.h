// What the managers of the game tell every window of the world.
#pragma once
#include "engine/core/signal.h"

struct WorldEvents {             // the<WorldEvents>()
  Signal<u16> OnChangeMap;       // user manager: the new map; kNoWorld: another character comes
  Signal<> OnMoveOn;             // user manager: elsewhere, and not straight back to the map before
  Signal<> OnWorldTeleport;      // user manager
  Signal<bool, u16> OnSafeZone;  // world manager: safe, map
  Signal<> OnSceneSafeLoad;      // world manager
  Signal<> OnPartyJoin, OnPartyLeave;
  Signal<u8, i32> OnOstraWarState;  // state, seconds left
};
