// How beasts move. Feet are placed as with people; neck and tail answer later than the body.
#include "beasts/beast.h"

using namespace beast;

namespace {
constexpr f32 kTurn = 2 * kPi;

struct Gait {
  f32 onGround = 1, stride = 0, lift = 0;  // part of the round, half the way forwards and back, height
  f32 phase[4] = {};
};
// A foot lands when t + phase reaches a whole number. In the trot front left and hind right share
// phase 0 and the other two 0.5; with half the round on the ground, one pair lands as the other
// lifts. In the gallop the hind feet land close together, then the front ones.
constexpr Gait kWalk{0.62f, 0.28f, 0.13f, {0.25f, 0.75f, 0, 0.5f}}, kTrot{0.5f, 0.36f, 0.2f, {0, 0.5f, 0.5f, 0}},
    kGallop{0.34f, 0.46f, 0.3f, {0.52f, 0.62f, 0, 0.1f}};

struct Body {  // degrees and units, at one moment
  f32 up = 0, forwards = 0, pitch = 0, flex = 0, roll = 0, yaw = 0, neck = 0, head = 0, tail = 0, tailUp = 0;
  f32 paws = 0;  // how far the front ones are raised
  f32 down = 0;  // 1 lies on its side
};
struct Style {
  f32 seconds;
  bool loop;
  Body (*at)(f32 t);
  Gait gait{};
};

f32 keys(std::initializer_list<vec2> k, f32 t) { return Track{k}.at(t, false); }
// Loops pass t times a whole number, so their end leads back into the first frame.
f32 wave(f32 t, f32 later = 0) { return std::sin(kTurn * t + later); }

// bakeBeastClip looks names up with at(), which throws on an unknown one, so the names in
// kBeastClips need an entry here.
const std::map<std::string, Style> kStyles{
    {"stand",
     {3.2f, true,
      [](f32 t) {
        return Body{.up = -0.01f + 0.008f * wave(2 * t),
                    .roll = 1.5f * wave(t),
                    .yaw = 10 * wave(t, 0.6f),
                    .neck = 3 + 5 * wave(t),
                    .head = 4 * wave(t, 1),
                    .tail = 10 * wave(2 * t)};
      }}},
    {"look",
     {3.6f, true,
      [](f32 t) {  // grazes, then listens
        // One curve leads neck, head and height: 1 grazes with the neck 44 degrees down, -0.3
        // listens with it 13 up. The max keeps the body's dip and the head's nodding out of the
        // listening part.
        f32 low = keys({{0, 0}, {0.2f, 1}, {0.5f, 1}, {0.65f, -0.3f}, {0.85f, -0.3f}, {1, 0}}, t);
        return Body{.up = -0.02f * std::max(low, 0.f),
                    .yaw = keys({{0, 0}, {0.6f, 0}, {0.7f, 28}, {0.8f, 24}, {0.88f, -14}, {1, 0}}, t),
                    .neck = 44 * low,
                    .head = 10 * low + 4 * wave(3 * t) * std::max(low, 0.f),
                    .tail = 14 * wave(3 * t)};
      }}},
    {"walk",
     {1.05f, true,
      [](f32 t) {
        return Body{.up = -0.03f + 0.018f * std::cos(2 * kTurn * t + 0.8f),
                    .pitch = 1.5f * wave(2 * t),
                    .roll = 3 * wave(t),
                    .yaw = 3 * wave(t),
                    .neck = 4 * std::cos(2 * kTurn * t),
                    .head = -3 * std::cos(2 * kTurn * t - 0.8f),
                    .tail = 12 * wave(t, -1)};
      },
      kWalk}},
    {"trot",
     {0.68f, true,
      [](f32 t) {
        return Body{.up = -0.03f + 0.035f * wave(2 * t, 0.6f),
                    .pitch = 1.5f * wave(2 * t),
                    .roll = 2 * wave(t),
                    .neck = 6 + 4 * std::cos(2 * kTurn * t),
                    .head = -4 * std::cos(2 * kTurn * t - 0.8f),
                    .tail = 8 * wave(t, -1),
                    .tailUp = 12};
      },
      kTrot}},
    {"run",
     {0.52f, true,
      [](f32 t) {
        return Body{.up = -0.04f + 0.09f * wave(t, -0.4f),
                    .pitch = 9 * wave(t, 1.1f),
                    .flex = 13 * wave(t, 0.3f),
                    .neck = 16 - 14 * wave(t, 0.6f),
                    .head = 10 * wave(t) - 8,
                    .tail = 6 * wave(t),
                    .tailUp = 26 + 14 * wave(t, -1.4f)};
      },
      kGallop}},
    {"butt",
     {0.9f, false,
      [](f32 t) {  // draws back, then strikes with the head
        // forwards peaks with 0.34 at t = 0.5; bakeBeastClip sets the hit mark at that same share,
        // so change both together.
        return Body{.up = keys({{0, 0}, {0.3f, -0.06f}, {0.45f, 0.04f}, {0.55f, -0.12f}, {1, 0}}, t),
                    .forwards = keys({{0, 0}, {0.35f, -0.2f}, {0.5f, 0.34f}, {0.65f, 0.26f}, {1, 0}}, t),
                    .pitch = keys({{0, 0}, {0.35f, -16}, {0.5f, 12}, {0.7f, 4}, {1, 0}}, t),
                    .neck = keys({{0, 0}, {0.34f, -26}, {0.5f, 46}, {0.62f, 34}, {1, 0}}, t),
                    .head = keys({{0, 0}, {0.36f, 34}, {0.5f, 20}, {0.6f, -26}, {1, 0}}, t),
                    .tail = keys({{0, 0}, {0.4f, -20}, {0.55f, 40}, {1, 0}}, t),
                    .paws = keys({{0, 0}, {0.25f, 0}, {0.38f, 0.2f}, {0.5f, 0}, {1, 0}}, t)};
      }}},
    {"rear",
     {1.15f, false,
      [](f32 t) {  // stands up and comes down with both front legs
        // The paws are down again by 0.55, and at 0.56 pitch has gone from -42 to 10 and forwards
        // peaks; the hit mark uses that share.
        return Body{.up = keys({{0, 0}, {0.18f, -0.08f}, {0.42f, 0.16f}, {0.56f, -0.1f}, {0.7f, -0.05f}, {1, 0}}, t),
                    .forwards = keys({{0, 0}, {0.4f, -0.12f}, {0.56f, 0.22f}, {1, 0}}, t),
                    .pitch = keys({{0, 0}, {0.18f, 6}, {0.42f, -42}, {0.56f, 10}, {0.75f, 3}, {1, 0}}, t),
                    .neck = keys({{0, 0}, {0.4f, 14}, {0.58f, 30}, {1, 0}}, t),
                    .head = keys({{0, 0}, {0.4f, 26}, {0.6f, -10}, {1, 0}}, t),
                    .tail = 14 * wave(2 * t),
                    .paws = keys({{0, 0}, {0.2f, 0}, {0.42f, 0.44f}, {0.55f, 0}, {1, 0}}, t)};
      }}},
    {"flinch",
     {0.5f, false,
      [](f32 t) {
        return Body{.up = keys({{0, 0}, {0.3f, -0.1f}, {1, 0}}, t),
                    .forwards = keys({{0, 0}, {0.25f, -0.16f}, {1, 0}}, t),
                    .pitch = keys({{0, 0}, {0.2f, -8}, {1, 0}}, t),
                    .yaw = keys({{0, 0}, {0.25f, 28}, {1, 0}}, t),
                    .neck = keys({{0, 0}, {0.2f, -30}, {0.5f, 14}, {1, 0}}, t)};
      }}},
    {"fall",
     {1.1f, false,
      [](f32 t) {
        return Body{.neck = keys({{0, 0}, {0.25f, -28}, {0.6f, 30}, {0.72f, 52}, {1, 50}}, t),
                    .down = keys({{0, 0}, {0.3f, 0.1f}, {0.55f, 1}, {0.62f, 0.95f}, {0.7f, 1}, {1, 1}}, t)};
      }}},
};

struct Poser {
  const Beast& b;
  const Skeleton& s;
  Body body;
  Pose pose = Pose(Count);
  f32 size = b.leg / 0.95f, side = body.down * 82;

  // Turns a bone about its own joint, placed by its standing distance from the parent. The
  // parent's pose is read here, so parents have to be set first.
  void set(size_t i, const mat4& turn, vec3 moved = vec3(0)) {
    i32 parent = s[i].parent;
    pose[i] = (parent < 0 ? mat4(1) : pose[size_t(parent)]) *
              move(s[i].at - (parent < 0 ? vec3(0) : s[size_t(parent)].at) + moved) * turn;
  }
  void trunk() {
    // The drop is not scaled by size, since leg and girth are already the beast's own: at down = 1
    // the hips lie at girth * 0.95. flex is undone along the back, so 13 gives hips 13, spine 0
    // and chest -10.4. Yaw is split 0.4, 0.3 and 0.3, so the head ends at the full angle.
    f32 neck = body.neck, yaw = body.yaw;
    set(Root, mat4(1));
    set(Hips, turnZ(side) * turnX(body.pitch + body.flex) * turnZ(body.roll),
        {0, body.up * size - body.down * (b.leg - b.girth * 0.95f), body.forwards * size});
    set(Spine, turnX(-body.flex));
    set(Chest, turnX(-body.flex * 0.8f) * turnZ(-body.roll * 1.6f));
    set(Neck, turnY(yaw * 0.4f) * turnX(neck * 0.55f - body.pitch * 0.5f));
    set(Nape, turnY(yaw * 0.3f) * turnX(neck * 0.45f));
    set(Head, turnY(yaw * 0.3f) * turnX(body.head - neck * 0.5f));
    set(Jaw, mat4(1));
    set(Tail1, turnX(body.tailUp) * turnY(body.tail));
    set(Tail2, turnY(body.tail) * turnX(body.tailUp * 0.4f));
    set(Tail3, turnY(body.tail * 1.1f));
  }
  // Runs after trunk(), whose chest and hips give the hip point. The foot starts from its standing
  // place, not from the posed body, so it holds still while the body moves.
  void leg(i32 number, const Gait& g, f32 time) {
    bool front = number < 2;
    u8 first = u8(FirstLeg + number * kLeg), body1 = front ? Chest : Hips;
    vec3 hip = pointOf(pose[body1], s[first].at - s[body1].at), foot = s[first + 2].at;
    f32 toes = 0;
    if (g.stride > 0) {
      f32 t = fract(time + g.phase[number]);
      if (t < g.onGround) {
        // Goes evenly from +stride to -stride, the pace that speed in bakeBeastClip is worked out
        // from.
        foot.z += g.stride * size * (1 - 2 * t / g.onGround);
        toes = std::max(0.f, t / g.onGround - 0.8f) * 120;
      } else {
        // The swing eases forwards; the power 0.8 puts the highest point at in = 0.42, and the
        // toes are level again from 0.77, before the foot lands.
        f32 in = (t - g.onGround) / (1 - g.onGround);
        foot.z += g.stride * size * (2 * smoothstep(0.f, 1.f, in) - 1);
        foot.y += g.lift * size * std::sin(kPi * std::pow(in, 0.8f));
        toes = 60 * std::sin(kPi * std::min(1.f, in * 1.3f)) * (1 - in);
      }
    }
    if (front) foot += vec3(0, 1.4f, 0.5f) * (body.paws * size);
    if (body.down > 0) {
      // The feet of a lying beast turn with the hips instead of keeping to the ground; they are
      // fully there from down = 0.6.
      vec3 along = mat3(pose[Hips]) * (s[first + 2].at - s[first].at + vec3(0, 0.12f, front ? 0.16f : -0.1f));
      foot = mix(foot, hip + along, smoothstep(0.f, 0.6f, body.down));
    }
    vec3 pole = mat3(pose[Hips]) * normalize(vec3(b.sprawl > 0 ? (number & 1 ? -1 : 1) : 0, b.sprawl > 0 ? 1 : 0, 1));
    // reach sets the two upper bones; the foot goes where it returns, not where it was asked to
    // be.
    foot = reach(pose, s, {first, u8(first + 1), u8(first + 2), {0, 0, 1}}, hip, foot, pole);
    pose[first + 2] = move(foot) * turnZ(side) * turnX(toes);
  }
};
}  // namespace

ClipData bakeBeastClip(const Beast& b, const std::string& what) {
  const Style& style = kStyles.at(what);
  Skeleton s = beastSkeleton(b);
  f32 quick = std::sqrt(b.leg / 0.95f);  // small ones trip along
  // A leg of 0.2375 has quick 0.5, so a loop takes half the time; 0.45 is the floor. One-off clips
  // keep their length.
  f32 seconds = style.loop ? style.seconds * std::max(0.45f, quick) : style.seconds;
  i32 frames = i32(std::lround(seconds * 30));
  std::vector<Pose> poses;
  // A loop leaves out t = 1, which is its first frame again; a one-off clip keeps it as its last
  // pose.
  for (i32 f = 0; f < frames + !style.loop; ++f) {
    f32 t = f32(f) / f32(frames);
    Poser p{b, s, style.at(t)};
    p.trunk();
    for (i32 leg = 0; leg < 4; ++leg) p.leg(leg, style.gait, t);
    poses.push_back(std::move(p.pose));
  }
  ClipData c = clipOf(poses, s, f32(frames) / 30, style.loop, Hips);
  c.name = b.name + "-" + what;
  // A standing foot goes back 2 * stride, scaled by leg, in onGround * seconds, and the body has
  // to move as fast or the feet slide. Walk at leg 0.95 and 1.05 seconds gives 0.56 / (0.62 *
  // 1.05) = 0.86.
  if (style.gait.stride > 0) c.speed = 2 * style.gait.stride * b.leg / 0.95f / (style.gait.onGround * c.seconds);
  if (what == "butt") c.marks = {{"hit", 0.5f * c.seconds}};
  if (what == "rear") c.marks = {{"hit", 0.56f * c.seconds}};
  return c;
}
