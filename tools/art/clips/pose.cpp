/*
 * Turns one moment of a motion's curves into matrices of the bones in the figure's space.
 * figurePose goes from the root outwards, as Poser::set multiplies by the parent's matrix and
 * needs it finished. Legs, and a left hand that grips a weapon, go the other way: the end is
 * given, and reach with middleJoint finds the two bones above it. That grip comes after both arms,
 * since it starts from the finished right hand.
 */
#include "clips/pose.h"

using namespace bone;

mat4 placed(const mat3& turn, vec3 at) {
  mat4 m(turn);
  m[3] = vec4(at, 1);
  return m;
}
// y lies along the direction and z leans towards the pole. The two must not be parallel, or the
// cross product has no direction.
mat3 frameAlong(vec3 direction, vec3 pole) {
  vec3 y = normalize(direction), x = normalize(cross(y, pole));
  return {x, y, cross(x, y)};
}
vec3 middleJoint(vec3 from, vec3& end, f32 first, f32 second, vec3 pole) {
  vec3 d = end - from;
  f32 far = length(d), most = (first + second) * 0.999f;
  if (far > most) {
    d *= most / far;
    far = most;
    end = from + d;
  }
  // Law of cosines: two bones of .5 with their ends .6 apart give along = .3, and the joint stands
  // .4 to the side.
  f32 along = (first * first - second * second + far * far) / (2 * far);
  vec3 n = d / far, side = normalize(pole - n * dot(pole, n));
  return from + n * along + side * std::sqrt(std::max(0.f, first * first - along * along));
}
// Writes the two upper bones only; pose[l.end] is left to the caller, who must use the returned
// place, as it may have been pulled nearer.
vec3 reach(Pose& pose, const Skeleton& s, const Limb& l, vec3 from, vec3 to, vec3 pole) {
  vec3 first = s[l.lower].at - s[l.upper].at, second = s[l.end].at - s[l.lower].at;
  vec3 joint = middleJoint(from, to, length(first), length(second), pole);
  pose[l.upper] = placed(frameAlong(joint - from, pole) * transpose(frameAlong(first, l.bindPole)), from);
  pose[l.lower] = placed(frameAlong(to - joint, pole) * transpose(frameAlong(second, l.bindPole)), joint);
  return to;
}

namespace {
mat3 about(vec3 axis, f32 degrees) { return mat3(rotate(mat4(1), rad(degrees), axis)); }
mat3 aboutX(f32 d) { return about({1, 0, 0}, d); }
mat3 aboutY(f32 d) { return about({0, 1, 0}, d); }
mat3 aboutZ(f32 d) { return about({0, 0, 1}, d); }
// Shares of one turn have one axis, so .4 in the spine and .6 in the chest add up to the whole
// along the chain.
mat3 part(const mat3& turn, f32 much) { return mat3_cast(slerp(quat(1, 0, 0, 0), quat_cast(turn), much)); }

struct Poser {
  const Motion& motion;
  f32 time;
  const Skeleton& s = figureSkeleton();
  Pose pose = Pose(Count);

  f32 get(const std::string& channel) const { return motion(channel, time); }
  mat3 body(const std::string& p) const { return aboutY(get(p + "w")) * aboutX(get(p + "p")) * aboutZ(-get(p + "r")); }
  void set(i32 b, const mat3& turn, vec3 moved = vec3(0)) {
    i32 parent = s[size_t(b)].parent;
    vec3 at = s[size_t(b)].at - (parent < 0 ? vec3(0) : s[size_t(parent)].at) + moved;
    pose[size_t(b)] = (parent < 0 ? mat4(1) : pose[size_t(parent)]) * placed(turn, at);
  }

  void arm(bool right) {
    f32 x = right ? -1 : 1;
    i32 step = right ? kArmStep : 0;
    std::string side = right ? "r" : "l";
    // Between back and hang a turn acts as if the arm hung straight down: the parent's hang and
    // this back cancel, then hang is put on again.
    mat3 hang = aboutZ(-x * kArmsOut), back = transpose(hang);  // from the bind pose to a hanging arm
    set(CollarLeft + step, aboutZ(x * get(side + "c")));
    set(ArmLeft + step, aboutX(-get(side + "a")) * aboutZ(x * get(side + "s")) * hang);
    set(ForearmLeft + step, back * aboutX(-get(side + "e")) * aboutY(get(side + "r")) * hang);
    set(HandLeft + step, back * aboutX(-get(side + "w")) * hang);
    set(GripLeft + step, mat3(1));
  }
  void gripWithLeft(f32 below) {  // the handle in the right hand, further down
    mat4 weapon = gripOf(pose, true);
    vec3 handle = pointOf(weapon, {0, -below, 0}), shoulder = vec3(pose[ArmLeft][3]);
    f32 palm = distance(s[HandLeft].at, s[GripLeft].at);
    vec3 pole = mat3(pose[Chest]) * normalize(vec3(0.7f, -1, -0.35f)), elbow = vec3(pose[ForearmLeft][3]);
    // Wrist and elbow depend on each other, so each round aims the palm from the last elbow; the
    // first one comes from arm(false).
    for (i32 i = 0; i < 3; ++i) {  // the wrist lies a palm's length before the handle
      vec3 wrist = handle - normalize(handle - elbow) * palm;
      wrist = reach(pose, s, {ArmLeft, ForearmLeft, HandLeft, {0, 0, -1}}, shoulder, wrist, pole);
      elbow = vec3(pose[ForearmLeft][3]);
      pose[HandLeft] = placed(mat3(pose[ForearmLeft]), wrist);
    }
    set(GripLeft, mat3(1));
  }
  void leg(bool right) {
    f32 x = right ? -1 : 1;
    i32 step = right ? kLegStep : 0;
    std::string side = right ? "rf" : "lf";
    Limb l{u8(ThighLeft + step), u8(ShinLeft + step), u8(FootLeft + step), {0, 0, 1}};
    // The hip moves with the pelvis, but the foot is given in the figure's space, so feet stay put
    // while the hips sway.
    vec3 hip = pointOf(pose[Hips], s[l.upper].at - s[Hips].at),
         foot = s[l.end].at + vec3(get(side + "x"), get(side + "y"), get(side + "z"));
    f32 turned = get(side + "w"), down = get(side + "p");
    vec3 up(pose[Hips][1]), forwards(pose[Hips][2]);
    vec3 pole = forwards * (0.35f + std::max(0.f, up.y)) + aboutY(turned) * vec3(x * 0.12f, 0, 0.25f);
    if (forwards.y > -0.2f) pole.y += 0.9f * (1 - up.y);  // lying on the back, knees point up
    foot = reach(pose, s, l, hip, foot, normalize(pole));
    pose[l.end] = placed(aboutY(turned) * aboutX(down), foot);
    set(ToeLeft + step, aboutX(foot.y < 0.3f ? -std::clamp(down, 0.f, 70.f) * 0.6f : 0));
  }
  void wing(bool right) {
    f32 x = right ? -1 : 1, beat = get("wa"), folded = std::min(0.f, beat);
    i32 b = WingLeft + (right ? kWingStep : 0);
    set(b, aboutY(-x * folded * 0.9f) * aboutZ(x * beat * 0.75f));
    set(b + 1, aboutZ(x * (beat < 0 ? beat * 0.5f : beat * 0.35f)) * aboutY(-x * folded * 0.35f));
  }
};
}  // namespace

Pose figurePose(const Motion& motion, f32 time) {
  Poser p{motion, time};
  p.set(Root, mat3(1));
  p.set(Hips, p.body("h"), {p.get("hx"), p.get("hy"), p.get("hz")});
  mat3 chest = p.body("c"), head = p.body("n");
  p.set(Spine, part(chest, 0.4f));
  p.set(Chest, part(chest, 0.6f));
  p.set(Neck, part(head, 0.35f));
  p.set(Head, part(head, 0.65f));
  for (bool right : {false, true}) p.arm(right), p.leg(right), p.wing(right);
  if (f32 below = p.get("grip"); below != 0) p.gripWithLeft(below);
  for (i32 b : {Cape1, Cape2, Cape3, TabFront, TabBack, Hair, Back}) p.set(b, mat3(1));
  return p.pose;
}
mat4 gripOf(const Pose& pose, bool right) {
  // The turn about z takes out the arm's slant from the bind pose.
  return pose[right ? GripRight : GripLeft] * mat4(aboutZ(right ? -kArmsOut : kArmsOut) * aboutX(90));
}
