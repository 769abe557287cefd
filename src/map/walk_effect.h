// The mark where a tapped way ends. How far it is sets the pace of repeated taps.
#pragma once
#include "engine/core/client.h"
#include "engine/core/math.h"

class WalkEffect : public Thing {
 public:
  static void CreateMoveTarget(Vec3);
  static f32 GetDistance(Vec3 from);  // on the ground; 0.7 before the first mark

 private:
  std::optional<Vec3> _position;
};
