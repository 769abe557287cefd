#include "pictures/actor.h"

#include "engine/core/log.h"

Pose3D poseAt(const SkeletonData& s, const ClipData& c, f32 seconds) {
  f32 frame = seconds / c.seconds * f32(c.loop ? c.frames : c.frames - 1);
  frame = c.loop ? frame - std::floor(frame / c.frames) * c.frames : std::clamp(frame, 0.f, f32(c.frames - 1));
  size_t a = size_t(frame) % c.frames, b = c.loop ? (a + 1) % c.frames : std::min<size_t>(a + 1, c.frames - 1);
  f32 part = frame - std::floor(frame);
  Pose3D p;
  for (size_t i = 0; i < s.bones.size(); ++i) {
    i32 parent = s.bones[i].parent;
    Vec3 at = s.bones[i].position - (parent < 0 ? Vec3{} : s.bones[size_t(parent)].position);
    if (i == 1) at += mix(c.offsets[a], c.offsets[b], part);
    Mat4 local = placement(at, slerp(c.turns[a * c.bones + i], c.turns[b * c.bones + i], part), {1, 1, 1});
    p.world.push_back(parent < 0 ? local : p.world[size_t(parent)] * local);
    p.skin.push_back(p.world.back() * placement(-s.bones[i].position, {}, {1, 1, 1}));
  }
  return p;
}

static constexpr f32 kArmsOut = 38;  // from hanging, in the bind pose
Mat4 handOf(const Pose3D& p, const SkeletonData& s, sv side) {
  Quat hanging = aroundAxis({0, 0, 1}, side == "Right" ? kArmsOut : -kArmsOut);
  return p.world[size_t(s.find(str("Grip", side)))] * placement({}, hanging * euler(0, 90, 0), {1, 1, 1});
}
Mat4 shieldOf(const Pose3D& p, const SkeletonData& s) {  // faces outwards from the forearm
  Quat hanging = aroundAxis({0, 0, 1}, -kArmsOut);
  return p.world[size_t(s.find("GripLeft"))] * placement({}, hanging * lookRotation({-1, 0, 0}, {0, 0.34f, 0.94f}), {1, 1, 1});
}
