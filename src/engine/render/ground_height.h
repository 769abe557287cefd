// Where the ground lies: set by the map that is loaded. Marks follow it, shadows are kept around what the camera looks at.
#pragma once
#include "engine/core/math.h"

struct GroundHeight {  // the<GroundHeight>()
  std::function<f32(f32 x, f32 z)> at = [](f32, f32) { return 0.f; };

  Vec3 under(Vec3 from, Vec3 way) const {  // where a look downwards meets it; without that 20 units ahead
    if (way.y > -0.05f) return from + way * 20;
    Vec3 p = from + way * (from.y / -way.y);
    for (int i = 0; i < 3; ++i) p = from + way * ((from.y - at(p.x, p.z)) / -way.y);
    return p;
  }
};
