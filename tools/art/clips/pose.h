// One moment of a motion on the skeleton of people, as places and turns of all bones.
#pragma once
#include "clips/motion.h"
#include "figure/skeleton.h"

using Pose = std::vector<mat4>;

mat4 placed(const mat3& turn, vec3 at);
mat3 frameAlong(vec3 direction, vec3 pole);
// The joint between two bones, bent towards the pole. An end that is too far away comes nearer.
vec3 middleJoint(vec3 from, vec3& end, f32 first, f32 second, vec3 pole);

// Turns a limb's two bones so that its end is where it should be; returns where it came to be.
struct Limb {
  u8 upper, lower, end;
  vec3 bindPole;
};
vec3 reach(Pose&, const Skeleton&, const Limb&, vec3 from, vec3 to, vec3 pole);

Pose figurePose(const Motion&, f32 time);
mat4 gripOf(const Pose&, bool right);  // where a weapon goes: in a hanging arm its blade points forwards
