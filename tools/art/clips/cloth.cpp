/*
 * Simulates cape, tabs and hair as rods of fixed length. The tips are kept in the model's space
 * from pose to pose, so movement of the body drags them along. For each rod hang adds up the
 * forces in small steps, limited corrects the tip in the parent's frame, and the bone is turned to
 * point at it. One Cloth therefore belongs to one run of poses, given in order.
 */
#include "clips/bake.h"

using namespace bone;

static constexpr i32 kSteps = 6;  // a frame
static constexpr f32 kFastest = 3.6f;
// hang works down this list and reads the parent's matrix, so a rod hanging from another must come
// after it.
static const Hanging kHanging[] = {{Cape1, {0, -0.36f, -0.05f}, 40, 4, 10}, {Cape2, {0, -0.36f, -0.03f}, 16, 3.2f, 10},
                                   {Cape3, {0, -0.36f, -0.03f}, 10, 3, 10}, {TabFront, {0, -0.5f, 0.12f}, 26, 5, 9},
                                   {TabBack, {0, -0.5f, -0.12f}, 26, 5, 9}, {Hair, {0, -0.34f, -0.1f}, 18, 3, 10}};

// In the parent's frame: off the body, not above the hips, the front tab over the raised thigh.
vec3 Cloth::limited(const Hanging& h, vec3 tip, const Pose& pose, const mat3& parent) const {
  f32 far = length(h.tip);
  vec2 z(-far, far);
  if (h.bone == Cape1) z = {-far * 0.62f, h.tip.z};
  else if (h.bone == Cape2 || h.bone == Cape3) z = {-far * 0.5f, 0.06f};
  else if (h.bone == Hair) z = {-far * 0.8f, -0.06f};
  else {
    f32 front = h.bone == TabFront ? 1 : -1, least = 0.1f;
    for (i32 thigh : {ThighLeft, ThighRight}) {
      vec3 leg = transpose(parent) * vec3(pose[size_t(thigh + 1)][3] - pose[size_t(thigh)][3]);
      least = std::max(least, front * leg.z / 0.42f * far * 0.85f + 0.05f);
    }
    // With z at most 0.93 and x at most 0.22 of the length, y keeps about 0.29 of it, so a tab
    // still hangs downwards.
    least = std::min(least, far * 0.93f);
    // Not below least, or the clamp would get a reversed range.
    f32 most = std::max(least, far * 0.45f);
    z = front > 0 ? vec2(least, most) : vec2(-most, -least);
  }
  tip.z = std::clamp(tip.z, z.x, z.y);
  tip.x = std::clamp(tip.x, -0.22f * far, 0.22f * far);
  // y is worked out from the other two, which restores the rod's length after the clamping.
  tip.y = -std::sqrt(std::max(1e-4f, far * far - tip.z * tip.z - tip.x * tip.x));
  return tip;
}

void Cloth::hang(Pose& pose, f32 seconds) {
  const Skeleton& s = figureSkeleton();
  bool first = tips_.empty();
  if (first) tips_.resize(std::size(kHanging)), speeds_.resize(std::size(kHanging));
  f32 step = seconds / kSteps;
  for (size_t i = 0; i < std::size(kHanging); ++i) {
    const Hanging& h = kHanging[i];
    i32 parent = s[h.bone].parent;
    mat4 base = pose[size_t(parent)] * move(s[h.bone].at - s[size_t(parent)].at);
    vec3 from(base[3]), home = pointOf(base, h.tip);
    mat3 turn(base);
    vec3 &tip = tips_[i], &speed = speeds_[i];
    if (first) tip = home;
    for (i32 n = 0; n < kSteps; ++n) {
      vec3 pull = (home - tip) * h.stiffness + vec3(0, -h.weight, 0) + (wind_ - speed) * h.drag;
      vec3 wanted = transpose(turn) * (tip + (speed + pull * step) * step - from);
      vec3 next = from + turn * limited(h, normalize(wanted) * length(h.tip), pose, turn);
      // Taken from the way really gone, so whatever the limits held back does not build up as
      // speed.
      speed = (next - tip) / step;
      if (f32 fast = length(speed); fast > kFastest) speed *= kFastest / fast;
      tip = next;
    }
    vec3 side(1, 0, 0), down = transpose(turn) * (tip - from);
    // Turns the rest direction of the rod onto the new one, with the same side axis to settle the
    // twist.
    pose[h.bone] = base * mat4(frameAlong(down, side) * transpose(frameAlong(h.tip, side)));
  }
}
