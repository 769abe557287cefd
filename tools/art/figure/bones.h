// The skeleton all figures share: five heads high, arms hanging 38 degrees away from the body.
// Right-handed like all of this folder: +z is forwards, +x the figure's left; files are turned when they are written.
#pragma once
#include "kit/noise.h"
#include <vector>

namespace art {
// clang-format off
enum Bone {
  Root, Hips, Spine, Chest, Neck, Head,
  ClavL, ArmL, ForeL, HandL, GripL,
  ClavR, ArmR, ForeR, HandR, GripR,
  ThighL, ShinL, FootL, ToeL,
  ThighR, ShinR, FootR, ToeR,
  Cape1, Cape2, Cape3, TabF, TabB, Tail,
  WingL1, WingL2, WingR1, WingR2, Back,
  BoneCount
};
// clang-format on
struct Skeleton {  // in the bind pose all bones are parallel to the axes
  std::vector<const char*> name;
  std::vector<int> parent;
  std::vector<vec3> at;
};
const Skeleton& figureBones();
constexpr float APOSE = 38;
vec3 armDir(float side);  // along the hanging arm; side 1 left, -1 right
}  // namespace art
