#pragma once
#include "engine/core/types.h"

class SceneObject;

struct ItemManager {
  static SceneObject* BuildItem(u16 id, u8 slot);  // its model, from the pool; none when it has no such thing
};
