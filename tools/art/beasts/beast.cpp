/*
 * Builds the skeleton and the skinned mesh of a four-legged beast from one set of measurements.
 * makeBeast drives a Maker, whose methods add rings, balls and sheets to a shared Kit, placed by
 * the joints of beastSkeleton, so shape and bones follow the same numbers. The trunk is finished
 * first and tinted by itself; the other parts go into a fresh Kit, which mirrors what comes in
 * pairs. Both meshes are then joined before the ground and shade steps.
 */
#include "beasts/beast.h"

#include "kit/bake.h"

using namespace beast;

namespace {
// Indexed by the enum in the header, so the order has to match it; leg bones get joined names such
// as FrontLeftShin.
constexpr const char* kNames[] = {"Root", "Hips", "Spine", "Chest", "Neck", "Nape", "Head", "Jaw", "Tail1", "Tail2", "Tail3"};
constexpr const char* kLegNames[] = {"FrontLeft", "FrontRight", "HindLeft", "HindRight"};
constexpr const char* kLegParts[] = {"Leg", "Shin", "Foot"};

// Swaps left and right legs by flipping the lowest bit of the leg number: bone 12, the front left
// shin, is leg 0 part 1 and becomes 11 + 3 + 1 = 15. Trunk bones stay themselves.
u8 otherSide(u8 b) { return b < FirstLeg ? b : u8(FirstLeg + ((b - FirstLeg) / kLeg ^ 1) * kLeg + (b - FirstLeg) % kLeg); }

struct Maker {
  const Beast& b;
  Skeleton s = beastSkeleton(b);
  Kit k{};
  f32 y = b.leg, z = b.body / 2, g = b.girth;
  vec3 at(u8 joint) const { return s[joint].at; }
  // weight is the share of bone a. At 1 the second bone is a again, so the default other = 0, the
  // root, gets no pull.
  Ring ring(vec3 c, f32 x, f32 high, Paint p, u8 a, u8 other = 0, f32 weight = 1) const {
    return {c, {x, high}, p, {a, weight < 1 ? other : a, weight}};
  }

  void trunk() {
    Paint c(b.hide), bright(b.hide * 1.12f);
    k.crease = 60;
    f32 h = b.haunch;
    // From rump to chest. Rings near a joint share two bones, such as 0.7 Hips and 0.3 Spine, so
    // the skin bends there instead of breaking.
    k.loft({ring({0, y + 0.06f * h, -z - g * 0.9f}, g * 0.28f, g * 0.35f, c, Hips),
            ring({0, y + 0.03f, -z - g * 0.5f}, g * 0.8f * h, g * 0.9f * h, c, Hips),
            ring({0, y + 0.01f, -z * 0.7f}, g * 0.96f * h, g * 1.02f * h, bright, Hips, Spine, 0.7f),
            ring({0, y - 0.01f, 0}, g * 0.84f, g * 0.88f, c * 1.06f, Spine),
            ring({0, y, z * 0.7f}, g * 0.95f, g * 1.12f, bright, Chest, Spine, 0.8f),
            ring({0, y + 0.04f, z + g * 0.25f}, g * 0.76f, g * 0.97f, c * 1.05f, Chest),
            ring({0, y + 0.06f, z + g * 0.62f}, g * 0.35f, g * 0.5f, c, Chest)},
           {.sides = 10, .start = true, .end = true, .axis = {1, 0, 0}, .turn = 0.5f});
    vec3 root = at(Neck), nape = at(Nape), head = at(Head), way = normalize(head - root);
    k.loft({ring(root - way * 0.12f, g * 0.6f, g * 0.9f, c, Chest, Neck, 0.7f),
            ring(mix(root, nape, 0.5f), g * 0.45f, g * 0.62f, c * 1.05f, Neck),
            ring(nape, g * 0.36f, g * 0.48f, c * 1.1f, Nape, Neck, 0.6f),
            ring(head + way * 0.03f, g * 0.32f, g * 0.4f, c * 1.1f, Head, Nape, 0.6f)},
           {.sides = 8, .end = true, .axis = {1, 0, 0}});
  }
  vec3 headWay() const { return normalize(vec3(0, b.sprawl > 0 ? -0.15f : -0.45f, 1)); }
  void head() {
    Paint c(b.hide), muzzle(b.belly);
    vec3 h = at(Head), way = headWay();
    f32 l = b.head, w = g * b.snout;
    k.crease = 60;
    // Rings sit at shares of the head's length. The two at 0.58 share place and size but not
    // paint, which gives a sharp edge between hide and muzzle instead of a blend. snout widens the
    // rings from 0.4 forwards.
    k.loft(
        {ring(h - way * l * 0.28f + vec3(0, 0.03f, 0), g * 0.26f, g * 0.3f, c, Head),
         ring(h + way * l * 0.1f + vec3(0, 0.02f, 0), g * 0.37f, g * 0.4f, c * 1.1f, Head),
         ring(h + way * l * 0.4f + vec3(0, 0.012f, 0), w * 0.3f, w * 0.32f, c * 1.05f, Head),
         ring(h + way * l * 0.58f, w * 0.25f, w * 0.26f, c, Head), ring(h + way * l * 0.58f, w * 0.25f, w * 0.26f, muzzle, Head),
         ring(h + way * l * 0.95f - vec3(0, 0.01f, 0), w * 0.22f, w * 0.2f, muzzle * 0.85f, Head),
         ring(h + way * l * 1.05f - vec3(0, 0.015f, 0), w * 0.1f, w * 0.09f, muzzle * 0.3f, Head)},
        {.sides = 8, .start = true, .end = true, .axis = {1, 0, 0}, .turn = 0.5f});
    // Balls and cones are given no bone of their own, so they are tied to the head through this;
    // the cones in horns() rely on it too.
    k.bind = {Head, Head, 1};
    k.mirrored([&] {
      Paint eye = b.eyes ? Paint(*b.eyes, 0.5f, 1) : Paint(rgb(0x16121C), 0.6f);
      f32 size = std::max(0.018f, g * 0.09f);
      k.ball(h + way * l * 0.22f + vec3(g * 0.33f, 0.045f, 0), vec3(0.8f, 1.1f, 1.1f) * size, 5, 3, eye, eye);
      if (b.ears > 0) {
        vec3 e = h + vec3(g * 0.2f, g * 0.34f, -0.03f), tip = vec3(0.07f, 0.13f, -0.04f) * b.ears;
        k.loft({ring(e, 0.036f, 0.022f, c, Head), ring(e + tip * 0.5f, 0.044f, 0.018f, c * 1.1f, Head),
                ring(e + tip, 0.004f, 0.004f, c * 0.6f, Head)},
               {.sides = 5, .axis = {1, 0, 0}});
      }
      horns(h, way);
    });
  }
  // Shapes one horn at positive x; head() calls it inside mirrored for the other. Horns::None
  // matches no branch and adds nothing.
  void horns(vec3 h, vec3 way) {
    Paint horn(b.horn, 0.3f);
    std::vector<Ring> r;
    if (b.horns == Horns::Curled) {
      for (i32 i = 0; i <= 8; ++i) {
        // Nine rings go from -30 to 290 degrees, 40 apart, while the radius falls from 0.16 to 0.1
        // and each step moves 0.02 outwards: a narrowing spiral.
        f32 t = f32(i) / 8, turn = rad(-30 + f32(i) * 40), far = mix(0.16f, 0.1f, t);
        r.push_back(ring(h + vec3(g * 0.3f + 0.02f * f32(i), 0.02f + far * std::cos(turn), -0.11f + far * std::sin(turn)),
                         mix(0.055f, 0.008f, t), mix(0.055f, 0.008f, t), horn * (i % 2 ? 0.75f : 1.05f), Head));
      }
      k.loft(r, {.sides = 5, .axis = {1, 0, 0}});
    } else if (b.horns == Horns::Antlers) {
      for (i32 i = 0; i <= 4; ++i) {
        f32 t = f32(i) / 4, thick = mix(0.033f, 0.004f, t);
        r.push_back(ring(h + vec3(g * 0.25f + 0.2f * std::sin(t * 2.4f), 0.06f + 0.46f * t, -0.02f - 0.18f * t + 0.2f * t * t),
                         thick, thick, horn * (0.6f + 0.5f * t), Head));
      }
      k.loft(r, {.sides = 4});
      for (i32 i : {1, 2, 3})
        k.cone(r[size_t(i)].center, r[size_t(i)].center + vec3(0.05f - 0.02f * f32(i), 0.1f, 0.17f - 0.07f * f32(i)), 0.018f,
               0.002f, 3, horn * 0.8f, horn);
    } else if (b.horns == Horns::Tusks) {
      vec3 p = h + way * b.head * 0.75f + vec3(g * 0.22f, -0.03f, 0);
      k.loft({ring(p, 0.024f, 0.024f, horn * 0.8f, Head), ring(p + vec3(0.045f, 0.05f, 0.06f), 0.018f, 0.018f, horn, Head),
              ring(p + vec3(0.05f, 0.15f, 0.05f), 0.002f, 0.002f, horn * 1.1f, Head)},
             {.sides = 4, .axis = {0, 0, 1}});
    } else if (b.horns == Horns::Bull) {
      vec3 p = h + vec3(g * 0.26f, g * 0.26f, -0.02f);
      k.loft({ring(p, 0.05f, 0.05f, horn * 0.5f, Head), ring(p + vec3(0.15f, 0.02f, 0), 0.042f, 0.042f, horn * 0.9f, Head),
              ring(p + vec3(0.25f, 0.12f, 0.04f), 0.026f, 0.026f, horn, Head),
              ring(p + vec3(0.26f, 0.25f, 0.08f), 0.002f, 0.002f, horn * 0.5f, Head)},
             {.sides = 5, .axis = {0, 0, 1}});
    }
  }
  void ridge() {
    if (b.ridge == Ridge::None) return;
    constexpr i32 kPieces = 8;
    f32 r = g / 0.27f;
    for (i32 i = 0; i < kPieces; ++i) {
      // Pieces run from the head down the neck and along the back. t is i / 7, so pieces 0 to 3
      // lie on the neck and 4 to 7 behind it; their bones are Head, Head, Nape, Neck, Neck, Chest,
      // Spine, Spine, to move with the skin below.
      f32 t = f32(i) / (kPieces - 1);
      vec3 p = t < 0.55f ? mix(at(Head), at(Neck), t / 0.55f) + vec3(0, g * 0.38f, -g * 0.25f)
                         : mix(at(Neck) + vec3(0, g * 0.2f, 0), vec3(0, y + g * 0.2f, -z * 0.5f), (t - 0.55f) / 0.45f) +
                               vec3(0, g * 0.55f, 0);
      u8 bone = t < 0.2f ? Head : t < 0.4f ? Nape : t < 0.6f ? Neck : t < 0.85f ? Chest : Spine;
      f32 tall = (0.2f + 0.1f * std::sin(t * kPi)) * r;
      k.bind = {bone, bone, 1};
      if (b.ridge == Ridge::Weed) {  // a cushion of small round leaves
        // j * j lowers the outer leaves, from +0.1 g in the middle to -0.3 g at the edges, to
        // follow the round back.
        for (i32 j = -2; j <= 2; ++j)
          k.ball(p + vec3(f32(j) * g * 0.38f, (0.1f - 0.1f * f32(j * j)) * g, chance(i, j) * 0.05f), vec3(0.24f, 0.1f, 0.24f) * g,
                 6, 2, b.mane * 0.7f, b.mane * (0.9f + 0.4f * chance(j, i)));
        continue;
      }
      bool mane = b.ridge == Ridge::Mane;
      vec3 way = mane ? normalize(vec3(0, 0.35f, -1)) * (0.17f * r) : normalize(vec3(0, 1, -0.6f)) * tall;
      Paint c(b.mane, 0.2f, b.ridge == Ridge::Crystals ? 0.5f : 0);
      k.loft({ring(p - way * 0.3f, (mane ? 0.05f : 0.042f) * r, 0.085f * r, c * 0.7f, bone),
              ring(p + way * 0.35f, 0.032f * r, 0.07f * r, c, bone), ring(p + way, 0.004f, 0.01f, c * 1.7f, bone)},
             {.sides = 4, .axis = {1, 0, 0}});
    }
  }
  void tail() {
    f32 w = b.tailThick;
    Paint c(b.hide), end(b.mane);
    k.loft({ring(at(Tail1) + vec3(0, 0, 0.05f), 0.05f * w, 0.05f * w, c, Hips, Tail1, 0.6f),
            ring(at(Tail2), 0.045f * w, 0.05f * w, mix(c, end, 0.4f), Tail1, Tail2, 0.5f),
            ring(mix(at(Tail2), at(Tail3), 0.6f), 0.055f * w, 0.072f * w, end, Tail2, Tail3, 0.5f),
            ring(at(Tail3) + vec3(0, -0.12f, -0.06f) * b.tail, 0.006f, 0.006f, end * 1.5f, Tail3)},
           {.sides = 6, .axis = {1, 0, 0}});
  }
  void leg(bool front) {
    // Names the left legs alone, with bones from 11 in front and from 17 behind. makeBeast calls
    // this inside mirrored, and otherSide hands the copy to the right legs' bones.
    u8 a = front ? FirstLeg : FirstLeg + 2 * kLeg, m = a + 1, e = a + 2, body = front ? Chest : Hips;
    vec3 top = at(a), knee = at(m), foot = at(e);
    f32 f = g / 0.27f * b.limb, thigh = front ? 1 : b.haunch;
    Paint c(b.hide), dark(b.hide * 0.55f), hoof(b.feet);
    k.crease = 60;
    k.loft(
        {ring(top + vec3(0, 0.12f, 0), 0.06f * f, 0.1f * f, c, a, body, 0.3f),
         ring(top - vec3(0, 0.04f, 0), 0.085f * f * thigh, (front ? 0.12f : 0.15f) * f * thigh, c, a, body, 0.7f),
         ring(mix(top, knee, 0.65f), 0.062f * f, 0.08f * f * thigh, c * 0.95f, a),
         ring(knee, 0.046f * f, 0.055f * f, c * 0.85f, a, m, 0.5f), ring(mix(knee, foot, 0.5f), 0.036f * f, 0.042f * f, dark, m),
         ring(foot + vec3(0, 0.03f, 0), 0.034f * f, 0.04f * f, dark, e, m, 0.5f)},
        {.sides = 6, .axis = {1, 0, 0}});
    // The hoof reaches down to y = 0 although the foot joint lies above the ground.
    k.loft({ring(foot + vec3(0, 0.035f, 0), 0.042f * f, 0.046f * f, hoof, e),
            ring({foot.x, 0, foot.z + 0.02f}, 0.056f * f, 0.066f * f, hoof * 1.4f, e)},
           {.sides = 6, .end = true, .axis = {1, 0, 0}});
  }
  void saddle(const Dye& d) {
    Paint trim = palette::brass, seat = palette::leather;
    k.sheet(8, 2, Kit::Front, [&](f32 u, f32 v, ivec2 cell) {
      // Goes from -25 to 205 degrees over the back, so the cloth hangs a little below the middle
      // of both sides; 1.06 and 1.1 hold it off the trunk, which has 0.84 and 0.88 at the spine.
      vec2 c = onCircle(kPi * (1.28f * u - 0.14f));
      Point p = k.point({c.x * g * 1.06f, y + c.y * g * 1.1f, mix(-z * 0.58f, z * 0.55f, v)});
      p.bind = {Spine, Spine, 1};
      p.paint = cell.x == 0 || cell.x == 7 ? trim * 0.9f
                                           : Paint(mix(d.main, d.dip, std::abs(u - 0.5f) * 1.4f) * (cell.x & 1 ? 1.f : 0.8f));
      return p;
    });
    auto part = [&](f32 high, f32 along, f32 wide, f32 tall, Paint p) {
      return ring({0, y + g * high, z * along}, wide, tall, p, Spine);
    };
    k.loft({part(1.02f, -0.44f, 0.13f, 0.1f, seat), part(1.04f, -0.2f, 0.15f, 0.06f, seat * 1.2f),
            part(1.04f, 0.15f, 0.13f, 0.055f, seat * 1.2f), part(1.02f, 0.4f, 0.1f, 0.08f, seat)},
           {.sides = 6, .start = true, .end = true, .axis = {1, 0, 0}});
    vec3 way = normalize(at(Head) - at(Neck)), n = at(Neck);
    k.loft({ring(n + way * 0.06f, g * 0.6f, g * 0.78f, trim, Neck), ring(n + way * 0.12f, g * 0.56f, g * 0.74f, trim, Neck)},
           {.sides = 8, .axis = {1, 0, 0}});
    // Lamps come last because of this return, and a beast without a saddle gets none, as they are
    // made here alone.
    if (!b.lamps) return;
    k.mirrored([&] {
      k.bind = {Spine, Spine, 1};
      vec3 l(g * 1.25f, y - g * 0.1f, -z * 0.35f);
      k.cone(l + vec3(0, 0.05f, 0), l + vec3(0, 0.13f, 0), 0.075f, 0.012f, 6, palette::darkSteel * 0.5f, palette::darkSteel);
      k.ball(l, {0.055f, 0.075f, 0.055f}, 6, 4, {palette::ember, 0, 1}, {palette::emberBright, 0, 1});
    });
  }
};
}  // namespace

Skeleton beastSkeleton(const Beast& b) {
  Skeleton s(Count);
  f32 y = b.leg, z = b.body / 2;
  auto joint = [&](u8 i, i32 parent, vec3 at) { s[i] = {kNames[i], parent, at}; };
  vec3 up(0, std::sin(rad(b.neckUp)), std::cos(rad(b.neckUp))), neck(0, y + b.girth * 0.45f, z + 0.08f),
      tail(0, y + b.girth * 0.5f, -z - b.girth * 0.7f);
  joint(Root, -1, vec3(0));
  joint(Hips, Root, {0, y, -z});
  joint(Spine, Hips, {0, y + 0.02f, 0});
  joint(Chest, Spine, {0, y + 0.02f, z * 0.8f});
  joint(Neck, Chest, neck);
  joint(Nape, Neck, neck + up * b.neck * 0.55f);
  joint(Head, Nape, neck + up * b.neck);
  joint(Jaw, Head, neck + up * b.neck + vec3(0, -0.05f, 0.06f));
  joint(Tail1, Hips, tail);
  joint(Tail2, Tail1, tail + vec3(0, -0.1f, -0.35f) * b.tail);
  joint(Tail3, Tail2, tail + vec3(0, -0.4f, -0.6f) * b.tail);
  for (i32 leg = 0; leg < 4; ++leg) {
    bool front = leg < 2;
    f32 side = leg & 1 ? -1 : 1, x = b.girth * 0.58f, along = front ? z * 0.92f : -z * 1.05f;
    // sprawl moves knee and foot outwards but not the hip. The foot joint is 0.08 high down to a
    // leg of 0.4 and then shrinks with it: a leg of 0.2 gives 0.04.
    vec3 at[] = {{x, y - 0.05f, along},
                 {x + b.sprawl, y * 0.52f, along + (front ? 0.03f : 0.08f)},
                 {x + b.sprawl, 0.08f * std::min(1.f, y / 0.4f), along + (front ? 0 : -0.06f)}};
    // The three bones of a leg follow one another, so a lower one's parent is i - 1; otherSide
    // relies on this numbering.
    for (i32 part = 0; part < kLeg; ++part) {
      i32 i = FirstLeg + leg * kLeg + part;
      s[size_t(i)] = {std::string(kLegNames[leg]) + kLegParts[part],
                      part    ? i - 1
                      : front ? Chest
                              : Hips,
                      at[part] * vec3(side, 1, 1)};
    }
  }
  return s;
}

Model makeBeast(const Beast& b) {
  Maker m{b};
  m.trunk();
  Model mesh = m.k.finish();
  // Tints the trunk alone, as the other parts are not in the mesh yet: skin facing straight down
  // takes 0.8 of belly, skin facing sideways none.
  for (Point& p : mesh.points) p.paint.color = mix(p.paint.color, b.belly, smoothstep(0.25f, 0.85f, -p.normal.y) * 0.8f);
  m.k = {};
  // Has to come after the reset, which would clear it, and before the first mirrored part.
  m.k.otherSide = otherSide;
  m.head();
  m.ridge();
  m.tail();
  m.k.mirrored([&] { m.leg(true), m.leg(false); });
  if (b.saddle) m.saddle(*b.saddle);
  mesh.add(m.k.finish());
  liftOffGround(mesh, b.leg + b.girth);
  bakeFigureShade(mesh, 0.5f, 0.7f);
  return mesh;
}
