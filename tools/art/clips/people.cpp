// Capes, tabs and hair are never keyed: tips on rods, pulled home, slowed by the air.
#include "clips/people.h"
#include "clips/pose.h"

namespace art {
namespace {
// tip and speed are in the figure's space and live on from frame to frame, so solve keeps one
// Hanging per bone for the whole clip.
struct Hanging {
  int bone;
  vec3 home;  // where its tip is in the bind pose
  float pull, drag, weight;
  vec3 tip{0}, speed{0};
};
struct Limits {  // for the tip's z, in the parent's frame
  float least, most;
};
constexpr int kSteps = 6;  // a frame
constexpr float kFastest = 3.6f;

Limits limitsOf(const Hanging& h, const Pose& pose, const mat3& parent) {
  float length = glm::length(h.home);
  switch (h.bone) {
    case Cape1: return {-length * .62f, h.home.z};
    case Cape2:
    case Cape3: return {-length * .5f, .06f};
    case Tail: return {-length * .8f, -.06f};
  }
  // Tabs lie over the raised thigh.
  float side = h.bone == TabF ? 1 : -1, raised = .1f;
  // thigh + 1 must be the shin: the difference of the two places is the thigh itself, turned into
  // the parent's frame to see how far it points forwards.
  for (int thigh : {ThighL, ThighR}) {
    vec3 knee = transpose(parent) * (vec3(pose[thigh + 1][3]) - vec3(pose[thigh][3]));
    raised = std::max(raised, side * knee.z / .42f * length * .85f + .05f);
  }
  // At .93 of the length, with x at its .22, swing still has about .29 of the length left for y.
  raised = std::min(raised, length * .93f);
  // Keeps least at or below most, as clamp demands.
  float far = std::max(raised, length * .45f);
  return side > 0 ? Limits{raised, far} : Limits{-far, -raised};
}
// Reads the parent's finished matrix, so a parent that swings too must have its turn earlier.
void swing(Hanging& h, Pose& pose, float seconds, float wind, bool first) {
  const Skeleton& bones = figureBones();
  int parent = bones.parent[h.bone];
  mat4 base = pose[parent] * placed(mat3(1), bones.at[h.bone] - bones.at[parent]);
  vec3 root = base[3], home = vec3(base * vec4(h.home, 1));
  mat3 turn(base);
  float length = glm::length(h.home), step = seconds / kSteps;
  Limits limits = limitsOf(h, pose, turn);
  if (first) h.tip = home;
  vec3 tip;
  for (int i = 0; i < kSteps; ++i) {
    vec3 force = (home - h.tip) * h.pull - vec3(0, h.weight, 0) + (vec3(0, 0, -wind) - h.speed) * h.drag, before = h.tip;
    // The rod: the new place is scaled back to the length, then z and x are clamped and y takes
    // what is left, downwards in the parent's frame.
    tip = normalize(transpose(turn) * (before + (h.speed + force * step) * step - root)) * length;
    tip.z = clamp(tip.z, limits.least, limits.most);
    tip.x = clamp(tip.x, -.22f * length, .22f * length);
    tip.y = -std::sqrt(std::max(1e-4f, length * length - tip.z * tip.z - tip.x * tip.x));
    h.tip = root + turn * tip;
    // Speed comes from the way really gone, so that what rod and limits took away does not pile
    // up.
    h.speed = (h.tip - before) / step;
    if (float v = glm::length(h.speed); v > kFastest) h.speed *= kFastest / v;
  }
  vec3 side(1, 0, 0);
  pose[h.bone] = base * mat4(turnOf(h.home, side, tip, side));
}
}  // namespace

Movement solve(const Curves& c, const Carry& carry) {
  int frames = std::max(2, int(std::lround(c.seconds * 30)));
  Movement m{c.name, frames / 30.f, c.speed, c.loop, c.marks, {}};
  Hanging hanging[] = {{Cape1, {0, -.36f, -.05f}, 40, 4, 10}, {Cape2, {0, -.36f, -.03f}, 16, 3.2f, 10},
                       {Cape3, {0, -.36f, -.03f}, 10, 3, 10}, {TabF, {0, -.5f, .12f}, 26, 5, 9},
                       {TabB, {0, -.5f, -.12f}, 26, 5, 9},    {Tail, {0, -.34f, -.1f}, 18, 3, 10}};
  int rounds = c.loop ? std::max(3, int(3 / c.seconds)) : 1;  // until the cloth repeats itself; the last round is kept
  bool first = true;
  for (int round = 0; round < rounds; ++round) {
    m.frames.clear();
    // A clip that plays once gets one more frame, at time 1; in a loop that would be frame 0
    // again.
    for (int f = 0; f < frames + !c.loop; ++f) {
      Pose p = pose(c, float(f) / frames, carry);
      for (auto& h : hanging) swing(h, p, 1 / 30.f, c.speed * .55f, first);
      first = false;
      m.frames.push_back(std::move(p));
    }
  }
  return m;
}
}  // namespace art
