// From a motion to a clip: 30 frames a second, cloth and hair simulated.
#pragma once
#include "clips/pose.h"
#include "engine/model/skeleton.h"

ClipData bakeFigureClip(const Motion&);
ClipData clipOf(const std::vector<Pose>&, const Skeleton&, f32 seconds, bool loop,
                u8 moving);  // moving: the bone whose place changes

struct Hanging {  // a tip on a rod, pulled home and slowed by the air
  u8 bone;
  vec3 tip;
  f32 stiffness, drag, weight;
};
class Cloth {
 public:
  explicit Cloth(f32 wind) : wind_(0, 0, -wind * 0.55f) {}
  void hang(Pose&, f32 seconds);  // after this time since the last pose

 private:
  vec3 limited(const Hanging&, vec3 tip, const Pose&, const mat3& parent) const;
  vec3 wind_;
  std::vector<vec3> tips_, speeds_;
};
