// Skeletons and clips. In the bind pose all bones stay parallel to the axes, so a pose is one turn a bone.
#pragma once
#include "engine/core/math.h"

struct Bone {
  std::string name;
  i16 parent = -1;  // always before its children
  Vec3 position;    // in the bind pose, from the figure's origin
};
struct SkeletonData {
  std::vector<Bone> bones;  // 1 to 64
  int find(sv name) const;  // -1 when there is none
};

struct ClipData {  // 30 frames a second; loops repeat without showing the first frame twice
  std::string name;
  f32 seconds = 0, speed = 0;  // speed: how fast the feet walk, in units a second; 0 when they stand
  bool loop = false;
  u16 frames = 0, bones = 0;
  std::vector<Quat> turns;    // frames × bones, relative to the parent
  std::vector<Vec3> offsets;  // frames: where the hips are, relative to the bind pose
  struct Mark {               // "hit", "release", "step"
    std::string name;
    f32 at;  // seconds
  };
  std::vector<Mark> marks;
};

Bytes write(const SkeletonData&);
Bytes write(const ClipData&);                    // packed: six bytes a turn
SkeletonData readSkeleton(std::span<const u8>);  // both throw on anything out of range
ClipData readClip(std::span<const u8>);          // turns come back normalised
