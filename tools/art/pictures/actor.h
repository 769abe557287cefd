// Somebody with a clip, posed as the engine poses.
#pragma once
#include "engine/model/skeleton.h"
#include "pictures/raster.h"

struct Pose3D {
  std::vector<Mat4> world;  // of the bones, in the figure's space
  std::vector<Mat4> skin;   // from the bind pose
};
Pose3D poseAt(const SkeletonData&, const ClipData&, f32 seconds);
Mat4 handOf(const Pose3D&, const SkeletonData&, sv side);  // where weapons go: side "Left" or "Right"
Mat4 shieldOf(const Pose3D&, const SkeletonData&);
