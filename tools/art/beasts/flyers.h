// What flies beside people: birds and moths on one small skeleton.
#pragma once
#include "clips/bake.h"

struct Flyer {
  std::string name;
  f32 size = 1, neck = 0.1f, beak = 0.08f, legs = 0, wing = 0.34f;
  vec3 body, wings, tips;
  bool moth = false;
  std::optional<vec3> lamp;  // carried below
};
extern const std::vector<Flyer> kFlyers;
Skeleton flyerSkeleton(const Flyer&);
Model makeFlyer(const Flyer&);
inline constexpr const char* kFlyerClips[] = {"fly", "attack"};
ClipData bakeFlyerClip(const Flyer&, const std::string& what);
