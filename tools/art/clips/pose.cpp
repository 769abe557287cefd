#include "clips/pose.h"
#include "clips/people.h"
#include <glm/gtc/quaternion.hpp>

namespace art {
namespace {
struct Poser {
  const Curves& curves;
  const Carry& carry;
  float time;
  const Skeleton& bones = figureBones();
  Pose pose = Pose(BoneCount);

  float value(const std::string& channel) const {
    auto more = carry.find(channel);
    return curves.at(channel, time) + (more == carry.end() ? 0 : more->second);
  }
  void turn(int bone, const mat3& by, vec3 off = vec3(0)) {
    int parent = bones.parent[bone];
    vec3 from = bones.at[bone] - (parent < 0 ? vec3(0) : bones.at[parent]) + off;
    pose[bone] = parent < 0 ? placed(by, from) : pose[parent] * placed(by, from);
  }
  mat3 trunk(const std::string& part) const { return RY(value(part + "w")) * RX(value(part + "p")) * RZ(-value(part + "r")); }
  void split(const mat3& whole, int first, float share, int second) {  // one turn over two bones
    glm::quat none(1, 0, 0, 0), all = quat_cast(whole);
    turn(first, mat3_cast(slerp(none, all, share)));
    turn(second, mat3_cast(slerp(none, all, 1 - share)));
  }
  void arm(int right) {
    int o = right * 5;
    float x = right ? -1 : 1;
    std::string side = right ? "r" : "l";
    mat3 hang = RZ(-x * APOSE), back = transpose(hang);  // from the bind pose to hanging straight down
    turn(ClavL + o, RZ(x * value(side + "c")));
    turn(ArmL + o, RX(-value(side + "a")) * RZ(x * value(side + "s")) * hang);
    turn(ForeL + o, back * RX(-value(side + "e")) * RY(value(side + "r")) * hang);
    turn(HandL + o, back * RX(-value(side + "w")) * hang);
    turn(GripL + o, back * RX(90));  // a weapon's +y points forwards out of a hanging hand
  }
  void leftHandOnWeapon(float along) {
    vec3 shoulder = pose[ArmL][3], grip = vec3(pose[GripR] * vec4(0, along, 0, 1));
    vec3 upper = bones.at[ForeL] - bones.at[ArmL], lower = bones.at[HandL] - bones.at[ForeL];
    vec3 wrist = grip + normalize(shoulder - grip) * .08f, pole(.6f, -1, -.2f);
    vec3 elbow = middleJoint(shoulder, wrist, length(upper), length(lower), pole), bindPole(0, 0, -1);
    pose[ArmL] = placed(turnOf(upper, bindPole, elbow - shoulder, pole), shoulder);
    pose[ForeL] = placed(turnOf(lower, bindPole, wrist - elbow, pole), elbow);
    turn(HandL, mat3(1));
    turn(GripL, transpose(RZ(-APOSE)) * RX(90));
  }
  void leg(int right) {  // the foot is placed, the knee follows
    int o = right * 4;
    float x = right ? -1 : 1;
    std::string side = right ? "rf" : "lf";
    mat3 hips(pose[Hips]);
    vec3 hip = vec3(pose[Hips] * vec4(bones.at[ThighL + o] - bones.at[Hips], 1));
    vec3 foot = bones.at[FootL + o] + vec3(value(side + "x"), value(side + "y"), value(side + "z"));
    vec3 thigh = bones.at[ShinL + o] - bones.at[ThighL + o], shin = bones.at[FootL + o] - bones.at[ShinL + o];
    float outwards = value(side + "w"), toesDown = value(side + "p");
    vec3 up = hips * vec3(0, 1, 0), forwards = hips * vec3(0, 0, 1);
    vec3 pole = forwards * (.35f + std::max(0.f, up.y)) + RY(outwards) * vec3(x * .12f, 0, .25f);
    if (forwards.y > -.2f) pole.y += .9f * (1 - up.y);  // lying on the back: knees towards the sky
    pole = normalize(pole);
    vec3 knee = middleJoint(hip, foot, length(thigh), length(shin), pole), ahead(0, 0, 1);
    pose[ThighL + o] = placed(turnOf(thigh, ahead, knee - hip, pole), hip);
    pose[ShinL + o] = placed(turnOf(shin, ahead, foot - knee, pole), knee);
    pose[FootL + o] = placed(RY(outwards) * RX(toesDown), foot);
    turn(ToeL + o, RX(foot.y < .3f ? -clamp(toesDown, 0.f, 70.f) * .6f : 0));
  }
  void wing(int right) {
    float x = right ? -1 : 1, beat = value("wa"), folded = std::min(0.f, beat);
    int wing = WingL1 + right * 2;
    turn(wing, RY(x * folded * -.9f) * RZ(x * beat * .75f));
    turn(wing + 1, RZ(x * beat * (beat < 0 ? .5f : .35f)) * RY(x * folded * -.35f));
  }
};
}  // namespace

Pose pose(const Curves& curves, float time, const Carry& carry) {
  Poser p{curves, carry, time};
  p.turn(Root, mat3(1));
  p.turn(Hips, p.trunk("h"), {p.value("hx"), p.value("hy"), p.value("hz")});
  p.split(p.trunk("c"), Spine, .4f, Chest);
  p.split(p.trunk("n"), Neck, .35f, Head);
  for (int right = 0; right < 2; ++right) {
    p.arm(right);
    p.leg(right);
    p.wing(right);
  }
  if (float along = p.value("hold")) p.leftHandOnWeapon(along);
  for (int hanging : {Cape1, Cape2, Cape3, TabF, TabB, Tail, Back}) p.turn(hanging, mat3(1));
  return std::move(p.pose);
}

// Relative to the grip, which is turned for weapons.
mat4 shieldInHand() {  // faces outwards from the forearm
  vec3 y = normalize(vec3(0, .34f, .94f)), z(1, 0, 0);
  return mat4(RX(-90) * mat3(cross(y, z), y, z));
}
mat4 heldInHand() { return mat4(RY(180)); }
}  // namespace art
