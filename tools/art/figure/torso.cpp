/*
 * Builds the armour part, which is the torso with its sleeves and whatever the cut hangs on it.
 * makeArmor owns the kit and passes it to the helpers, which append to it: torso and sleeves
 * first, then the pieces of the cut, then the optional apron, mantle, collar and cape. The kit's
 * crease and bind persist between calls, so a helper has to set what it depends on. Several
 * heights and radii are matched to the trousers and gloves, which are models of their own.
 */
#include "figure/look.h"

namespace {
constexpr Bind kHips{bone::Hips, bone::Hips, 1}, kChest{bone::Chest, bone::Chest, 1}, kBelt{bone::Hips, bone::Spine, 0.6f};

struct Shape {  // women are slimmer at the waist and shoulders, on the same bones
  f32 waist, chest, hips, arm;
};
Shape shapeOf(const Look& l) { return l.woman ? Shape{0.86f, 0.93f, 1.02f, 0.87f} : Shape{1, 1, 1, 1}; }

void pauldrons(Kit& k, const Look& l) {  // two nested shells that stand off the shoulder
  f32 large = l.cut == Cut::Heavy ? 1.3f : 1.05f;
  vec3 shoulder = alongLeftArm(0);
  // A smaller collar weight lets a shell follow the arm more: the lower one reaches 0.2 at its
  // edge, the upper one stays near one half.
  auto shell = [&](vec3 at, f32 radius, Paint p, f32 collar) {
    return Ring{at, vec2(radius, radius * 1.1f), p, {bone::CollarLeft, bone::ArmLeft, collar}};
  };
  k.crease = 32;
  k.mirrored([&] {
    vec3 out = normalize(vec3(0.75f, -0.85f, 0)), low = shoulder + vec3(0.09f, -0.01f, 0);
    f32 r = 0.096f * large;
    k.loft({shell(low - out * 0.01f, r * 0.78f, l.trim * 0.7f, 0.45f), shell(low + out * 0.07f, r, l.trim * 0.85f, 0.2f)},
           {.sides = 6, .axis = {0, 0, 1}});
    out = normalize(vec3(0.75f, -0.65f, 0));
    vec3 high = shoulder + vec3(0.035f, 0.035f, 0);
    r = 0.104f * large;
    // The rim steps out to 1.04 and 1.06 of r in trim, then the last ring turns back inside, from
    // 0.08 to 0.06, in dark metal. That gives the plate a visible thickness.
    k.loft(
        {shell(high - out * 0.055f, r * 0.35f, l.metal * 1.15f, 0.5f), shell(high - out * 0.03f, r * 0.62f, l.metal * 1.1f, 0.5f),
         shell(high + out * 0.05f, r, l.metal * 0.95f, 0.45f), shell(high + out * 0.05f, r * 1.04f, l.trim, 0.45f),
         shell(high + out * 0.08f, r * 1.06f, l.trim, 0.45f), shell(high + out * 0.06f, r * 0.85f, l.metal * 0.3f, 0.45f)},
        {.sides = 6, .start = true, .axis = {0, 0, 1}});
  });
}
void mantle(Kit& k, const Look& l) {  // over one shoulder: what is uneven is known from afar
  // Built outside k.mirrored, so it exists on the left alone. The binding passes from mostly
  // collar at the neck to wholly arm from 0.12 outwards, and the cloth swings with the upper arm.
  vec3 at = alongLeftArm(0) + vec3(0, 0.03f, 0), out = normalize(vec3(0.6f, -0.8f, 0));
  Paint c = l.cloth();
  k.crease = 60;
  k.loft({{at - out * 0.07f, {0.05f, 0.06f}, c * 1.3f, {bone::CollarLeft, bone::ArmLeft, 0.8f}},
          {at, {0.1f, 0.115f}, c * 1.2f, {bone::CollarLeft, bone::ArmLeft, 0.6f}},
          {at + out * 0.12f, {0.11f, 0.13f}, c, {bone::ArmLeft, bone::ArmLeft, 1}},
          {at + out * 0.125f, {0.115f, 0.135f}, l.trim, {bone::ArmLeft, bone::ArmLeft, 1}},
          {at + out * 0.15f, {0.115f, 0.135f}, l.trim, {bone::ArmLeft, bone::ArmLeft, 1}},
          {at + out * 0.13f, {0.1f, 0.12f}, c * 0.3f, {bone::ArmLeft, bone::ArmLeft, 1}}},
         {.sides = 7, .start = true, .axis = {0, 0, 1}});
}
void collar(Kit& k, const Look& l) {  // stands up behind the head
  k.crease = 40;
  k.sheet(6, 2, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
    // The arc covers 250 degrees, centred on the back, and leaves the throat open. Its height
    // follows back: 0.07 at the front ends, so the edge is at 1.48, and 0.25 behind the head,
    // where it reaches 1.66.
    vec2 c = onCircle(rad(mix(-35.f, 215.f, 1 - u)));
    f32 back = smoothstep(0.3f, -0.8f, -c.y);
    Point p = k.point({c.x * mix(0.1f, 0.21f, v), 1.41f + v * mix(0.07f, 0.25f, back), -0.02f - c.y * mix(0.09f, 0.17f, v)});
    p.bind = kChest;
    p.paint = cell.y ? mix(l.trim, l.cloth(), 0.3f) : l.cloth() * 1.1f;
    return p;
  });
}
void rope(Kit& k) {  // a coil from the right shoulder to the left hip
  for (f32 at : {0.f, 0.028f}) {
    std::vector<Ring> r;
    // Points 0 and 10 coincide and are both even, so the loop closes in place and in colour.
    // Height falls as x grows: 1.4 at the right shoulder (c.x = -1), 1.0 at the left hip (c.x =
    // 1).
    for (i32 i = 0; i <= 10; ++i) {
      vec2 c = onCircle(2 * kPi * f32(i) / 10);
      r.push_back({{c.x * 0.16f - 0.02f + at, 1.2f - c.x * 0.2f + at, -0.01f + c.y * (0.14f + 0.02f * std::abs(c.y))},
                   vec2(0.017f),
                   Paint(palette::straw.main * (i % 2 ? 1.f : 0.75f)),
                   {bone::Chest, bone::Spine, c.x > 0 ? 0.5f : 1.f}});
    }
    k.loft(r, {.sides = 3});
  }
}
}  // namespace

void addTorso(Kit& k, const Look& l) {
  Shape s = shapeOf(l);
  bool metal = l.armoured();
  Paint c = metal ? l.metal : l.cut == Cut::Wraps ? Paint(l.second) : l.cloth();
  // The neck band takes the trim for Robe and Coat; the other cuts carry the body paint on up to
  // the neck.
  Paint collar = metal || l.cut == Cut::Wraps || l.cut == Cut::Linen ? c : l.trim;
  Paint under = metal ? l.cloth() * 0.7f : c * 0.8f, belt = l.leather;
  f32 thick = l.cut == Cut::Heavy ? 1.14f : l.cut == Cut::Plate ? 1.06f : 1;
  auto ring = [&](f32 y, f32 z, f32 x, f32 depth, Paint p, Bind b, f32 square = 0) {
    return Ring{{0, y, z}, {x, depth}, p, b, square};
  };
  k.crease = metal ? 38 : 60;
  // Where two rings share a height, the paint changes at a hard edge instead of blending, and a
  // differing radius makes a step: the belt stands out at 0.158 over 0.15.
  k.loft({ring(0.93f, 0, 0.155f * s.hips, 0.118f, under, kHips),
          ring(0.985f, 0, 0.15f * s.hips, 0.115f, under, {bone::Hips, bone::Spine, 0.8f}),
          ring(0.985f, 0, 0.158f * s.hips, 0.123f, belt, {bone::Hips, bone::Spine, 0.8f}),
          ring(1.035f, -0.005f, 0.148f * s.waist, 0.115f, belt * 1.2f, {bone::Hips, bone::Spine, 0.5f}),
          ring(1.035f, -0.005f, 0.14f * s.waist, 0.108f, c * 0.85f, {bone::Hips, bone::Spine, 0.5f}),
          ring(1.13f, -0.008f, 0.15f * s.waist * thick, 0.118f * thick, c, {bone::Spine, bone::Chest, 0.6f}, 0.1f),
          ring(1.25f, -0.01f, 0.188f * s.chest * thick, 0.136f * thick, c * 1.08f, kChest, 0.2f),
          ring(1.36f, -0.016f, 0.175f * s.chest, 0.115f * thick, c * 1.12f, kChest, 0.2f),
          ring(1.425f, -0.02f, 0.108f, 0.09f, c * 1.1f, {bone::Chest, bone::Neck, 0.7f}),
          ring(1.425f, -0.02f, 0.108f, 0.09f, collar, {bone::Chest, bone::Neck, 0.7f}),
          ring(1.455f, -0.022f, 0.078f, 0.074f, collar, {bone::Chest, bone::Neck, 0.5f})},
         {.sides = 8, .turn = 0.5f, .bend = [&](vec3 p, f32, i32 r) {
            // Counted from 0, these are the rings at 1.13 and 1.25; a ring inserted before them
            // means changing the numbers. Sex is asked before metal, so a woman's cuirass gets
            // 0.022 and not 0.03.
            if ((r == 5 || r == 6) && p.z > 0.05f)
              p.z += l.woman ? 0.022f : metal ? 0.03f : 0.008f;  // the chest, or the keel of a cuirass
            return p;
          }});
}

void addSleeves(Kit& k, const Look& l) {
  f32 arm = shapeOf(l).arm;
  Paint c = l.armoured()          ? l.cloth() * 0.75f
            : l.cut == Cut::Wraps ? Paint(l.skin)
            : l.cut == Cut::Coat  ? Paint(l.second * 0.9f)
                                  : l.cloth();
  // Overrides the choice above for every cut, the bare arms of Wraps and the cloth under armour
  // included.
  if (l.motley) c = l.second;
  auto ring = [&](f32 along, f32 radius, Paint p, u8 a, u8 b, f32 weight) {
    return Ring{alongLeftArm(along), vec2(radius * arm * 1.1f), p, {a, b, weight}};
  };
  k.crease = 60;
  k.mirrored([&] {
    // The elbow is at 0.27 along the arm. The rings at 0.25 and 0.295 lie on either side of it,
    // each 0.65 on its own bone, so the sleeve bends without a sharp fold.
    std::vector<Ring> r{ring(-0.055f, 0.05f, c, bone::CollarLeft, bone::CollarLeft, 1),
                        ring(0, 0.069f, c * 1.1f, bone::ArmLeft, bone::CollarLeft, 0.6f),
                        ring(0.1f, 0.066f, c * 1.05f, bone::ArmLeft, bone::ArmLeft, 1),
                        ring(0.25f, 0.05f, c * 0.9f, bone::ArmLeft, bone::ForearmLeft, 0.65f),
                        ring(0.295f, 0.05f, c * 0.95f, bone::ForearmLeft, bone::ArmLeft, 0.65f)};
    if (l.cut == Cut::Robe) {  // wide at the wrist
      r.push_back(ring(0.49f, 0.1f, c * 0.9f, bone::ForearmLeft, bone::HandLeft, 0.85f));
      r.push_back(ring(0.49f, 0.1f, l.trim, bone::ForearmLeft, bone::HandLeft, 0.85f));
      r.push_back(ring(0.515f, 0.102f, l.trim, bone::ForearmLeft, bone::HandLeft, 0.8f));
      // Goes back up from 0.515 to 0.49 and in to 0.04, which closes the wide sleeve around the
      // wrist with a dark lining.
      r.push_back(ring(0.49f, 0.04f, c * 0.3f, bone::ForearmLeft, bone::ForearmLeft, 1));
    } else {
      r.push_back(ring(0.5f, 0.036f, c * 0.9f, bone::ForearmLeft, bone::HandLeft, 0.7f));
    }
    k.loft(r, {.sides = 5, .axis = {0, 0, 1}});
  });
}

void addApron(Kit& k, const Look& l) {
  addTab(k, 0, {0.22f, 0.3f}, {1.02f, 0.52f}, {0.14f, 0.235f}, 0.8f, l.leather * 1.3f, l.leather * 0.9f);
  k.crease = 60;
  k.sheet(2, 2, Kit::Front, [&](f32 u, f32 v, ivec2) {  // the bib
    // Starts at 1.02, where the tab begins, and narrows from 0.24 to 0.16. The sine bulges it over
    // the chest: z is 0.177 at mid height and about 0.158 at both ends, with the side edges 0.025
    // further back.
    Point p = k.point({(u - 0.5f) * mix(0.24f, 0.16f, v), mix(1.02f, 1.34f, v),
                       0.132f + 0.045f * std::sin(kPi * (0.2f + 0.6f * v)) - 0.05f * std::abs(u - 0.5f)});
    // Wholly spine at the bottom and wholly chest at the top, so the bib bends with the body.
    p.bind = {bone::Chest, bone::Spine, v};
    p.paint = l.leather * 1.35f;
    return p;
  });
}

Model makeArmor(const Look& l) {
  Kit k = figureKit();
  Shape s = shapeOf(l);
  addTorso(k, l);
  addSleeves(k, l);
  std::optional<Paint> other;
  if (l.motley) other = Paint(l.second);
  Paint c = l.cloth(), dip = l.dye.dip;
  vec2 belt(0.158f * s.hips, 0.122f);
  switch (l.cut) {
    case Cut::Linen: addSkirt(k, {1, 0.72f, belt, {0.2f, 0.17f}, c * 0.9f, c * 0.75f, 8, 2, 0, {}, {}, Kit::Front}); break;
    // The one skirt here that is open at the front, by 1.1 radians, and the one that keeps the
    // default Kit::Both, since the gap shows its inside. It is also the one that takes the second
    // colour of motley.
    case Cut::Coat: addSkirt(k, {1, 0.56f, belt, {0.25f, 0.225f}, c, dip, 8, 2, 1.1f, l.trim, other}); break;
    case Cut::Robe:
      // Ends at 0.86 because the long skirt belongs to makePants, whose top at 0.99 is covered by
      // this one.
      addSkirt(k, {1, 0.86f, belt, {0.2f, 0.162f}, c, c * 0.9f, 8, 1, 0, {}, {}, Kit::Front});
      k.loft({{{0, 1.34f, -0.014f}, {0.2f * s.chest, 0.138f}, Paint(l.second), kChest},
              {{0, 1.42f, -0.02f}, {0.125f * s.chest, 0.105f}, Paint(l.second * 1.1f), kChest},
              {{0, 1.46f, -0.022f}, {0.078f, 0.076f}, l.trim, {bone::Chest, bone::Neck, 0.5f}}},
             {.sides = 8, .turn = 0.5f});
      break;
    case Cut::Wraps:
      k.loft({{{0, 1.02f, 0}, {0.16f * s.waist, 0.128f}, c * 0.8f, kBelt},
              {{0, 1.1f, 0}, {0.155f * s.waist, 0.124f}, c, {bone::Spine, bone::Spine, 1}}},
             {.sides = 8, .turn = 0.5f});
      addTab(k, 0.07f, {0.07f, 0.1f}, {1.04f, 0.5f}, {0.128f, 0.178f}, 1, c, c * 0.7f, l.trim);
      addTab(k, -0.03f, {0.07f, 0.1f}, {1.04f, 0.4f}, {0.126f, 0.176f}, 1, c, c * 0.7f, l.trim);
      rope(k);
      break;
    case Cut::Plate:
    case Cut::Heavy: {
      f32 wide = l.cut == Cut::Heavy ? 1.15f : 1;
      pauldrons(k, l);
      addSkirt(k, {1,
                   0.7f,
                   vec2(0.16f * s.hips, 0.126f) * wide,
                   vec2(0.235f, 0.2f) * wide,
                   l.metal,
                   l.metal * 0.8f,
                   8,
                   1,
                   0,
                   l.trim,
                   {},
                   Kit::Front});
      // The tab must stay in front of the skirt: its depth of 0.152 to 0.31 exceeds 0.126 to 0.2,
      // and wide scales both alike.
      addTab(k, 0, {0.13f, 0.17f}, {1, 0.4f}, vec2(0.152f, 0.31f) * wide, 0.75f, c * 1.15f, c * 0.85f, l.trim);
      k.bind = kChest;
      // The depth clears the breastplate: for Plate the ring at 1.25 has its front at -0.01 +
      // 0.136 * 1.06 + 0.03, about 0.164, just behind 0.166. A change to thick or to the bend in
      // addTorso needs a new value here.
      k.within(move({0, 1.26f, l.cut == Cut::Heavy ? 0.186f : 0.166f}), [&] {
        k.plate({{-0.004f, -0.07f}, {-0.05f, 0}, {-0.004f, 0.06f}}, {{0.004f, -0.07f}, {0.05f, 0}, {0.004f, 0.06f}}, 0.016f,
                l.trim * 0.8f, l.trim * 1.2f);
      });
    }
  }
  if (l.apron) addApron(k, l);
  if (l.mantle) mantle(k, l);
  if (l.highCollar) collar(k, l);
  if (l.cape) addCape(k, l);
  return k.finish();
}

// Hangs at the left hip, bound to the hips alone. The brass cap starts at 0.925, inside the ball,
// whose top is at 0.955, and tapers to 0.985 at belt height. The kit's bind and crease stay
// changed for the caller.
void addBeltLamp(Kit& k) {
  k.bind = kHips;
  k.crease = 50;
  k.ball({0.2f, 0.9f, 0.05f}, {0.042f, 0.055f, 0.042f}, 4, 2, {palette::ember, 0, 1}, {palette::emberBright, 0, 1});
  k.loft({{{0.197f, 0.925f, 0.05f}, vec2(0.036f), palette::brass, kHips},
          {{0.18f, 0.985f, 0.045f}, vec2(0.006f), palette::brass, kHips}},
         {.sides = 4});
}
