// One gait function; phases tell walk from gallop. Neck and tail answer later than the body.
#include "beast/beast.h"
#include "clips/curves.h"

namespace art {
namespace {
struct Body {  // degrees and units away from standing
  float up = 0, ahead = 0, pitch = 0, flex = 0, neck = 0, head = 0, roll = 0, yaw = 0, tail = 0;
  float drop = 0, forelegs = 0;  // 0 standing to 1 lying on the side; forelegs lifted
};
// stride is half of a foot's way forwards and back, lift its height, both for a leg of .95;
// onGround is the share of the round a foot stands.
struct Gait {
  float stride = 0, lift = 0, onGround = .62f;
  float phase[4] = {};
};
struct Kind {
  const char* name;
  float seconds, speed;
  bool loop;
  Gait gait;
  Body (*body)(float t, float turn);  // turn: t as an angle
  std::vector<std::pair<std::string, float>> marks = {};
};
float key(std::initializer_list<vec2> keys, float t) {
  Curves c;
  c.keys["x"] = keys;
  return c.at("x", t);
}
// The looping bodies take sines of whole multiples of the angle, so t = 1 meets t = 0 without a
// jump.
Body stand(float, float a) {
  return {.up = -.01f + .008f * std::sin(2 * a), .neck = 5 * std::sin(a) + 3, .head = 4 * std::sin(a + 1), .roll = 1.5f * std::sin(a),
          .yaw = 10 * std::sin(a + .6f), .tail = 10 * std::sin(2 * a)};
}
Body walk(float, float a) {
  return {.up = -.03f + .018f * std::cos(2 * a + .8f), .pitch = 1.5f * std::sin(2 * a), .neck = 4 * std::cos(2 * a),
          .head = -3 * std::cos(2 * a - .8f), .roll = 3 * std::sin(a), .yaw = 3 * std::sin(a), .tail = 12 * std::sin(a - 1)};
}
Body run(float, float a) {
  return {.up = -.04f + .09f * std::sin(a - .4f), .pitch = 9 * std::sin(a + 1.1f), .flex = 13 * std::sin(a + .3f),
          .neck = -14 * std::sin(a + .6f) + 16, .head = 10 * std::sin(a) - 8, .tail = 26 + 14 * std::sin(a - 1.4f)};
}
// The strike peaks at t = .5, where ahead, pitch and neck reach .34, 12 and 46; the hit mark in
// kinds() names the same moment and has to move with it.
Body attack(float t, float) {
  return {.up = key({{0, 0}, {.3, -.06}, {.45, .04}, {.55, -.12}, {1, 0}}, t),
          .ahead = key({{0, 0}, {.35, -.2}, {.5, .34}, {.65, .26}, {1, 0}}, t),
          .pitch = key({{0, 0}, {.35, -16}, {.5, 12}, {.7, 4}, {1, 0}}, t),
          .neck = key({{0, 0}, {.34, -26}, {.5, 46}, {.62, 34}, {1, 0}}, t),
          .head = key({{0, 0}, {.36, 34}, {.5, 20}, {.6, -26}, {1, 0}}, t),
          .tail = key({{0, 0}, {.4, -20}, {.55, 40}, {1, 0}}, t),
          .forelegs = key({{0, 0}, {.25, 0}, {.38, .2}, {.5, 0}, {1, 0}}, t)};
}
Body flinch(float t, float) {
  return {.up = key({{0, 0}, {.3, -.1}, {1, 0}}, t), .ahead = key({{0, 0}, {.25, -.16}, {1, 0}}, t),
          .pitch = key({{0, 0}, {.2, -8}, {1, 0}}, t), .neck = key({{0, 0}, {.2, -30}, {.5, 14}, {1, 0}}, t),
          .yaw = key({{0, 0}, {.25, 28}, {1, 0}}, t)};
}
// drop ends at 1 and neck at 50 instead of 0, so the beast still lies there in the last frame.
Body fall(float t, float) {
  return {.neck = key({{0, 0}, {.25, -28}, {.6, 30}, {.72, 52}, {1, 50}}, t),
          .drop = key({{0, 0}, {.3, .1}, {.55, 1}, {.62, .95}, {.7, 1}, {1, 1}}, t)};
}
const std::vector<Kind>& kinds() {
  // Speeds fit the gaits, or standing feet would slide: a foot goes back 2 * stride in onGround *
  // seconds, so walk gives .56 / (.62 * 1.05) = .86. A foot lands when time + phase is whole: walk
  // lands hind left at 0, front right at .25, hind right at .5 and front left at .75.
  static const std::vector<Kind> all = {
      {"stand", 3.2f, 0, true, {}, stand},
      {"walk", 1.05f, .86f, true, {.28f, .13f, .62f, {.25f, .75f, 0, .5f}}, walk},
      {"run", .52f, 5.2f, true, {.46f, .3f, .34f, {.52f, .62f, 0, .1f}}, run},
      {"attack", .9f, 0, false, {}, attack, {{"hit", .5f}}},
      {"flinch", .5f, 0, false, {}, flinch},
      {"fall", 1.1f, 0, false, {}, fall}};
  return all;
}

struct Poser {
  const Beast& beast;
  const Skeleton& bones;
  const Gait& gait;
  Body body;
  float size = beast.leg / .95f, side = body.drop * 82;
  std::vector<mat4> pose = std::vector<mat4>(QBoneCount);

  // The parent's matrix is read here, so trunk() has to go from the root outwards.
  void turn(int bone, const mat3& by, vec3 off = vec3(0)) {
    int parent = bones.parent[bone];
    mat4 own = placed(by, bones.at[bone] - (parent < 0 ? vec3(0) : bones.at[parent]) + off);
    pose[bone] = parent < 0 ? own : pose[parent] * own;
  }
  // flex bends the back: 13 turns the hips by 13, brings the spine back to 0 and the chest to
  // -10.4. Neck and head split yaw into .4, .3 and .3, and the head takes back half of the neck's
  // bend.
  void trunk(float angle, bool galloping) {
    const Body& b = body;
    float up = b.up - b.drop * (beast.leg - beast.girth * .95f);
    turn(QRoot, mat3(1));
    turn(QHips, RZ(side) * RX(b.pitch + b.flex) * RZ(b.roll), {0, up * size, b.ahead});
    turn(QSpine, RX(-b.flex));
    turn(QChest, RX(-b.flex * .8f) * RZ(-b.roll * 1.6f));
    turn(QNeck1, RY(b.yaw * .4f) * RX(b.neck * .55f - b.pitch * .5f));
    turn(QNeck2, RY(b.yaw * .3f) * RX(b.neck * .45f));
    turn(QHead, RY(b.yaw * .3f) * RX(b.head - b.neck * .5f));
    turn(QJaw, mat3(1));
    turn(QTail1, RX(b.tail > 20 ? b.tail : 0) * RY(b.tail));
    turn(QTail2, RY(b.tail * .9f * std::cos(angle)) * RX(galloping ? 12 : 0));
    turn(QTail3, RY(b.tail * 1.1f));
  }
  float step(vec3& foot, float u) const {  // returns how far the toes point down
    if (u < gait.onGround) {
      // On the ground the foot goes evenly from +stride to -stride, as the even speed of the
      // movement needs; in the last fifth the toes tip by up to 24 degrees.
      float rolled = u / gait.onGround;
      foot.z += gait.stride * size * (1 - 2 * rolled);
      return rolled > .8f ? (rolled - .8f) * 120 : 0;
    }
    // In the air the foot eases forwards again. The power .8 puts the highest point early, at v =
    // .42, and the toes are level again from v = .77, before landing.
    float v = (u - gait.onGround) / (1 - gait.onGround);
    foot.z += gait.stride * size * (2 * smoothstep(0.f, 1.f, v) - 1);
    foot.y += gait.lift * size * std::sin(PI * std::pow(v, .8f));
    return 60 * std::sin(PI * std::min(1.f, v * 1.3f)) * (1 - v);
  }
  // Needs trunk() first, for the hip comes from the posed body while the foot starts from its
  // standing place; that keeps feet on the ground as the body sways.
  void leg(int which, float time) {
    int upper = QLeg + which * 3, parent = bones.parent[upper];
    bool front = which < 2;
    vec3 hip = vec3(pose[parent] * vec4(bones.at[upper] - bones.at[parent], 1)), foot = bones.at[upper + 2];
    float toesDown = gait.stride > 0 ? step(foot, glm::fract(time + gait.phase[which])) : 0;
    if (front) foot += vec3(0, 1.4f, .5f) * body.forelegs;
    if (body.drop > 0) {
      vec3 lying = mat3(pose[QHips]) * (bones.at[upper + 2] - bones.at[upper] + vec3(0, .12f, front ? .16f : -.1f));
      foot = mix(foot, hip + lying, smoothstep(0.f, .6f, body.drop));
    }
    vec3 thigh = bones.at[upper + 1] - bones.at[upper], shin = bones.at[upper + 2] - bones.at[upper + 1], ahead(0, 0, 1);
    vec3 pole = mat3(pose[QHips]) * ahead, knee = middleJoint(hip, foot, length(thigh), length(shin), pole);
    pose[upper] = placed(turnOf(thigh, ahead, knee - hip, pole), hip);
    pose[upper + 1] = placed(turnOf(shin, ahead, foot - knee, pole), knee);
    // The foot's turn is not taken from the shin, so it stays level however the knee bends.
    pose[upper + 2] = placed(RZ(side) * RX(toesDown), foot);
  }
};
}  // namespace

std::vector<Movement> beastMovements(const Beast& beast) {
  Skeleton bones = beastBones(beast);
  std::vector<Movement> all;
  for (auto& kind : kinds()) {
    int frames = int(std::lround(kind.seconds * 30));
    Movement m{kind.name, frames / 30.f, kind.speed * beast.leg / .95f, kind.loop, kind.marks, {}};
    // A loop leaves out t = 1, which equals its first frame; other kinds keep it, so flinch lasts
    // 15 frames and has 16 poses.
    for (int f = 0; f < frames + !kind.loop; ++f) {
      float t = float(f) / frames, angle = 2 * PI * t;
      Poser p{beast, bones, kind.gait, kind.body(t, angle)};
      p.trunk(angle, kind.body == run);
      for (int leg = 0; leg < 4; ++leg) p.leg(leg, t);
      m.frames.push_back(std::move(p.pose));
    }
    all.push_back(std::move(m));
  }
  return all;
}
}  // namespace art
