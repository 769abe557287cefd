// How far a timed arena has come, as the server numbers it: the same for all of them.
#pragma once
#include "engine/core/types.h"

struct ArenaState {
  enum : u8 { NONE, OPEN, STANDBY, PLAYING, PLAYEND };
};
