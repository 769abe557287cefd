/*
 * Piles rocks or masonry blocks onto the joints of the figure skeleton, one lump bound wholly to
 * one bone, so nothing stretches when the figure moves. Optional parts follow: glowing heart and
 * eyes, spikes, an arc on the back. Cover is then painted on by height and slope, which needs the
 * finished points and normals, and the shade is baked last, once the model stands in its final
 * place.
 */
#include "beasts/stone.h"

#include "figure/skeleton.h"
#include "kit/bake.h"

using namespace bone;

const std::vector<StoneFolk> kStoneFolk{
    {"Kilnling", rgb(0x33262C), rgb(0x7A5A50), rgb(0x4A3A3C), rgb(0xFF7A2C), rgb(0xFF9A45)},
    {"Snowcairn", rgb(0x4A566C), rgb(0x9AA6B0), rgb(0xEEF2F2), rgb(0x9FD8FF), {}},
    {"LooseStone", rgb(0x4A4A5E), rgb(0x9B9A98), rgb(0x6E8B3D), rgb(0xFFB347), rgb(0x8C6AB0)},
    {"Ringstone", rgb(0x544E56), rgb(0xA79A90), rgb(0x7C8A4E), rgb(0xFFC46B), {}, true},
    {"Wallward", rgb(0x5E554B), rgb(0x938B88), rgb(0x6A7A4A), rgb(0x9FE8D0), {}, false, true}};

Model makeStoneFolk(const StoneFolk& f) {
  Kit k = figureKit();
  k.crease = 25;
  k.detail = Detail::None;
  // The fixed seed gives the same folk at each bake. The rocks draw from it in turn, so a rock
  // added in between changes those after it.
  Random r(5);
  // at is the centre and half the reach to each side. A block is shrunk to 0.86 of that and turned
  // by up to 8 degrees, so the masonry does not look ruled.
  auto rock = [&](u8 bone, vec3 at, vec3 half, i32 around = 6, i32 rows = 4) {
    k.bind = {bone, bone, 1};
    Paint high = mix(f.light, f.cover, r.unit() * 0.35f);
    if (f.masonry) {
      k.paint = high * 0.85f;
      k.within(move(at) * turnY(r.between(-8, 8)), [&] { k.box({0, 0, 0}, half * 0.86f, 0.92f); });
    } else {
      k.ball(at, half, around, rows, f.dark, high, 0.45f, i32(r.unit() * 999));
    }
  };
  rock(Chest, {0, 1.34f, -0.04f}, {0.4f, 0.3f, 0.3f}, 8, 5);
  rock(Hips, {0, 0.98f, 0}, {0.23f, 0.17f, 0.2f});
  rock(Head, {0, 1.62f, 0.14f}, {0.15f, 0.15f, 0.16f}, 7, 4);
  for (bool right : {false, true}) {
    f32 x = right ? -1 : 1;
    u8 arm = right ? kArmStep : 0, leg = right ? kLegStep : 0;
    // The way the arm points in the rest pose, kArmsOut degrees away from straight down; the arm's
    // rocks are moved along it from their joints.
    vec3 down(x * std::sin(rad(kArmsOut)), -std::cos(rad(kArmsOut)), 0);
    auto at = [](i32 bone) { return figureJoint(u8(bone)); };
    rock(u8(CollarLeft + arm), at(ArmLeft + arm) + vec3(x * 0.15f, 0.14f, 0), {0.2f, 0.19f, 0.2f}, 7, 4);
    rock(u8(ArmLeft + arm), at(ArmLeft + arm) + down * 0.2f + vec3(x * 0.1f, 0, 0), {0.12f, 0.16f, 0.12f});
    rock(u8(ForearmLeft + arm), at(ForearmLeft + arm) + down * 0.16f + vec3(x * 0.09f, 0, 0), {0.16f, 0.2f, 0.17f}, 7, 4);
    rock(u8(HandLeft + arm), at(HandLeft + arm) + down * 0.13f + vec3(x * 0.07f, 0, 0.02f), {0.18f, 0.16f, 0.18f}, 7, 4);
    rock(u8(ThighLeft + leg), at(ThighLeft + leg) + vec3(x * 0.06f, -0.17f, 0), {0.13f, 0.19f, 0.14f});
    rock(u8(ShinLeft + leg), at(ShinLeft + leg) + vec3(x * 0.06f, -0.2f, 0), {0.13f, 0.2f, 0.14f});
    rock(u8(FootLeft + leg), at(FootLeft + leg) + vec3(x * 0.06f, -0.03f, 0.07f), {0.14f, 0.09f, 0.2f});
    if (f.heart) {
      k.bind = {Head, Head, 1};
      Paint eye(*f.heart, 0, 1);
      k.ball({x * 0.055f, 1.64f, 0.28f}, {0.03f, 0.022f, 0.02f}, 5, 3, eye, eye);
    }
  }
  k.bind = {Chest, Chest, 1};
  if (f.heart) k.ball({0, 1.32f, 0.24f}, {0.12f, 0.15f, 0.07f}, 6, 4, {*f.heart * 0.6f, 0, 1}, {*f.heart * 1.3f, 0, 1});
  if (f.spikes)
    for (i32 i = 0; i < 5; ++i) {
      // Five spikes fan out from -0.9 to 0.9 in steps of 0.45, the middle one standing highest.
      f32 a = -0.9f + f32(i) * 0.45f;
      k.cone({a * 0.25f, 1.5f + 0.06f * std::cos(a * 2), -0.16f}, {a * 0.42f, 1.78f + 0.1f * std::cos(a * 2), -0.3f}, 0.055f,
             0.002f, 5, {*f.spikes * 0.4f, 0.4f, 0.25f}, {*f.spikes * 1.3f, 0.4f, 0.25f});
    }
  if (f.ring) {  // a piece of the great one, carried on the back
    std::vector<Ring> ring;
    for (i32 i = 0; i <= 10; ++i) {
      f32 t = f32(i) / 10;
      // An open arc of 220 degrees around height 1.5; its thickness grows from 0.05 at the ends to
      // 0.12 in the middle.
      vec2 c = onCircle(rad(-200 + t * 220)) * 0.62f;
      ring.push_back({{c.x, 1.5f + c.y, -0.32f},
                      vec2(0.05f + 0.07f * std::sin(kPi * t)),
                      mix(f.dark, f.light, 0.5f + 0.5f * f32(i % 2)),
                      {Chest},
                      0.5f});
    }
    k.loft(ring, {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
  }
  Model m = k.finish();
  // Glowing points keep their colour. Elsewhere cover needs both an upward face and height: a
  // normal.y of 0.65 above 1.3 gives half of 0.85, a mix of 0.425.
  for (Point& p : m.points)
    if (p.paint.glow < 0.1f)
      p.paint.color = mix(p.paint.color, f.cover * (0.8f + 0.4f * chance(i32(p.at.x * 40), i32(p.at.z * 40))),
                          smoothstep(0.45f, 0.85f, p.normal.y) * smoothstep(0.9f, 1.3f, p.at.y) * 0.85f);
  liftOffGround(m);
  bakeShade(m, Rays({&m}), 0.4f, 0.7f);
  return m;
}
