// The town as players see it, from the bundles of this build: ground, houses, light and people of all trades.
#pragma once
#include "engine/core/object.h"

struct Camera;
struct Town {
  explicit Town(int figures);  // in the current scene
  Camera* camera;              // where the game has it
  size_t props = 0;
};
