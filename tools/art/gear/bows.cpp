#include "gear/bows.h"

using namespace palette;

namespace {
enum : u8 { Grip, String, UpperLimb, LowerLimb };
constexpr f32 kHalf = 0.62f, kStringZ = -0.23f;

void bow(Kit& k, Paint wood, Paint tips, bool ring) {
  std::vector<Ring> rings;
  for (i32 i = 0; i <= 10; ++i) {
    f32 t = f32(i) / 5 - 1, far = std::abs(t),
        z = 0.2f * (1 - t * t) - 0.1f * std::pow(far, 6.f) + 0.06f * std::pow(far, 3.f) - 0.2f;
    u8 limb = t > 0 ? UpperLimb : LowerLimb;
    rings.push_back({{0, t * kHalf, z},
                     vec2(0.021f * (1.25f - far * 0.8f)),
                     far < 0.25f ? leather * 0.7f : mix(wood, tips, far),
                     {limb, Grip, smoothstep(0.1f, 0.5f, far)}});
  }
  k.loft(rings, {.sides = 5, .start = true, .end = true, .axis = {1, 0, 0}});
  Paint string(rgb(0xEFE6D0), 0, 0.15f);
  for (f32 side : {1.f, -1.f})
    k.loft({{{0, side * 0.6f, kStringZ}, vec2(0.0045f), string, {side > 0 ? UpperLimb : LowerLimb, Grip, 1}},
            {{0, 0, kStringZ}, vec2(0.0045f), string, {String, Grip, 1}}},
           {.sides = 3});
  for (f32 side : {1.f, -1.f}) {
    k.bind = {side > 0 ? UpperLimb : LowerLimb, Grip, 0.6f};
    k.within(move({0, side * 0.3f, -0.02f}) * turnY(90) * turnZ(side > 0 ? -25 : 205), [&] {
      k.plate({{-0.02f, 0}, {-0.05f, 0.1f}, {-0.01f, 0.24f}}, {{0.02f, 0}, {0.01f, 0.1f}, {0, 0.24f}}, 0.01f, tips, tips * 0.8f);
    });
  }
  if (!ring) return;
  std::vector<Ring> arc;
  for (i32 i = 0; i <= 9; ++i) {
    vec2 c = onCircle(rad(-140 + f32(i) * 31)) * 0.085f;
    arc.push_back({{0, c.y, 0.05f + c.x}, vec2(0.012f), brass, {Grip}});
  }
  k.loft(arc, {.sides = 4, .start = true, .end = true, .axis = {1, 0, 0}});
}
void ashBow(Kit& k) { bow(k, leather * 1.4f, brass, false); }
void halfringBow(Kit& k) { bow(k, Paint(rgb(0x8C7468), 0.3f), brass * 1.1f, true); }
void gateCrossbow(Kit& k) {  // drawn with a lever: nothing of it moves
  k.paint = leather;
  k.box({0, 0.1f, 0.03f}, {0.025f, 0.26f, 0.03f}, 0.8f);
  k.box({0, -0.02f, -0.02f}, {0.018f, 0.05f, 0.05f});
  std::vector<Ring> limbs;
  for (i32 i = 0; i <= 8; ++i) {
    f32 t = f32(i) / 4 - 1;
    limbs.push_back({{t * 0.34f, 0.36f - 0.12f * t * t, 0.04f},
                     vec2(0.022f * (1.15f - 0.6f * std::abs(t))),
                     steel * (0.7f + 0.4f * std::abs(t)),
                     {Grip}});
  }
  k.loft(limbs, {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
  Paint string(rgb(0xEFE6D0));
  for (f32 side : {1.f, -1.f})
    k.loft({{{side * 0.33f, 0.25f, 0.05f}, vec2(0.005f), string}, {{0, 0.08f, 0.065f}, vec2(0.005f), string}},
           {.sides = 3, .axis = {0, 0, 1}});
  k.cone({0, 0.06f, 0.07f}, {0, 0.44f, 0.07f}, 0.008f, 0.006f, 4, leather, steel);
}

Pose bowPose(vec3 pulled) {
  auto& s = bowSkeleton();
  f32 bent = std::max(0.f, -pulled.z) * 26;  // degrees
  Pose p(s.size());
  p[Grip] = mat4(1);
  p[String] = move(s[String].at + pulled);
  p[UpperLimb] = move(s[UpperLimb].at) * turnX(-bent);
  p[LowerLimb] = move(s[LowerLimb].at) * turnX(bent);
  return p;
}
}  // namespace

const std::vector<Gear> kBows{{"AshBow", ashBow}, {"HalfringBow", halfringBow}, {"GateCrossbow", gateCrossbow}};

const Skeleton& bowSkeleton() {
  static const Skeleton s{{"Grip", -1, {0, 0, 0}},
                          {"String", Grip, {0, 0, kStringZ}},
                          {"UpperLimb", Grip, {0, 0.12f, 0}},
                          {"LowerLimb", Grip, {0, -0.12f, 0}}};
  return s;
}
ClipData bowAtRest() {
  ClipData c = clipOf({bowPose(vec3(0)), bowPose(vec3(0))}, bowSkeleton(), 1, true, String);
  c.name = "bow-rest";
  return c;
}
ClipData bowShot(const Motion& shoot) {
  f32 leaves = 0.56f;
  for (auto& [mark, at] : shoot.marks)
    if (mark == "release") leaves = at;
  i32 frames = i32(std::lround(shoot.seconds * 30));
  std::vector<Pose> poses;
  for (i32 f = 0; f <= frames; ++f) {
    f32 t = f32(f) / f32(frames);
    vec3 pulled(0);
    if (t > leaves - 0.26f && t <= leaves) {
      Pose archer = figurePose(shoot, t);
      vec3 hand = pointOf(inverse(gripOf(archer, false)), vec3(archer[bone::GripRight][3]));
      pulled = (hand - bowSkeleton()[String].at) * smoothstep(leaves - 0.26f, leaves - 0.18f, t);
      pulled = {pulled.x, pulled.y, std::min(pulled.z, 0.f)};
    } else if (t > leaves) {
      pulled.z = 0.05f * std::exp(-(t - leaves) * 30) * std::cos((t - leaves) * 90);  // it sings
    }
    poses.push_back(bowPose(pulled));
  }
  ClipData c = clipOf(poses, bowSkeleton(), f32(frames) / 30, false, String);
  c.name = "bow-" + shoot.name;
  return c;
}
