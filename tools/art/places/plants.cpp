/*
 * Builds the meshes of what grows or lies about, and an arrow. Each shape starts in a Kit of its
 * own, and where it varies the numbers come from a Random with a known start, so the same
 * arguments give the same shape. Trees and bushes share one helper that covers a dark core with a
 * cloud of leaves. Only addTree touches a Place: it adds the mesh together with what blocks the
 * way.
 */
#include "places/place.h"

namespace {
struct Leaves {
  vec3 dark, light;
};
Leaves leavesOf(Tree t) {
  switch (t) {
    case Tree::Green: return {rgb(0x3A5E4C), rgb(0x92A95C)};
    case Tree::Rust: return {rgb(0x96492F), rgb(0xE0A650)};
    case Tree::Pine: return {rgb(0x2F5358), rgb(0x6F9A7C)};
    case Tree::Blossom: return {rgb(0x8C4F66), rgb(0xE6B3B4)};
    case Tree::SnowPine: return {rgb(0x4A6878), rgb(0xEEF4F4)};
    case Tree::Weed: return {rgb(0x1F5A58), rgb(0x6FC09A)};
  }
  return {};
}

// Kite-shaped leaves on a spiral over a dark core. Their normals come from the tier: it shades as one soft cloud.
void tier(Kit& k, Random& r, vec3 middle, vec3 radius, const Leaves& c, i32 seed, f32 leaves) {
  k.crease = 60;
  k.ball(middle, radius * 0.82f, 7, 4, c.dark * 0.4f, c.dark * 0.85f, 0.2f, seed);
  // With a radius of 1, leaves 1 gives 102 kites and leaves 1.8 gives 183, each 0.75 times as long
  // and wide. Their total area stays about the same. leaves has to be above 0.
  i32 count = i32((78 * radius.x * radius.x + 24) * leaves);
  f32 larger = 1 / std::sqrt(leaves);
  for (i32 i = 0; i < count; ++i) {
    // y runs from almost 1 down to almost -0.75, so the underside is left to the core. 2.39996 is
    // the golden angle, which keeps leaves from lining up in columns.
    f32 y = 1 - 1.75f * (f32(i) + 0.5f) / f32(count), out = std::sqrt(std::max(0.f, 1 - y * y));
    vec2 c2 = onCircle(f32(i) * 2.39996f) * out;
    // Dividing d by radius gives the normal of a flattened ball; times radius.x, the push upwards
    // of 0.25 weighs the same at each size.
    vec3 d(c2.x, y, c2.y), at = middle + d * radius * r.between(0.86f, 1.08f),
                           normal = normalize(d / radius * radius.x + vec3(0, 0.25f, 0));
    // away has its full length even at the top, where d.x and d.z are near 0 and would give no
    // direction.
    vec2 away = onCircle(f32(i) * 2.39996f);  // they hang; those on top lie
    vec3 down = mix(vec3(d.x, -0.75f - 0.3f * y, d.z), vec3(away.x, -0.3f, away.y), smoothstep(0.3f, 0.8f, y));
    down = normalize(down + vec3(r.between(-0.4f, 0.4f), 0, r.between(-0.4f, 0.4f)));
    vec3 side = normalize(cross(down, normal)) * (r.between(0.105f, 0.165f) * larger);
    down *= r.between(0.27f, 0.42f) * larger;
    at += normal * 0.05f;
    vec3 own = mix(c.dark, c.light, std::clamp(0.5f + 0.5f * y + r.between(-0.22f, 0.22f), 0.f, 1.f)) * r.between(0.9f, 1.1f);
    auto corner = [&](vec3 p, f32 light) {
      Point q = k.point(p);
      q.normal = normal;
      q.paint.color = own * light;
      q.sway = 0.55f;
      return q;
    };
    Point a = corner(at - down * 0.35f, 0.8f), b = corner(at + side, 1), e = corner(at + down, 1.15f), f = corner(at - side, 1);
    k.leaf(a, b, e), k.leaf(a, e, f);
  }
}
}  // namespace

Kit treeKit(Tree kind, i32 seed, f32 leaves) {
  Kit k;
  // There are fewer than seven kinds, so no two pairs of seed and kind start alike. The tiers draw
  // from the same Random: one number more or fewer changes everything after it.
  Random r(seed * 7 + u32(kind));
  vec3 bark = kind == Tree::Weed ? rgb(0x2A5A50) : rgb(0x5B4438);
  Leaves c = leavesOf(kind);
  bool pine = kind == Tree::Pine || kind == Tree::SnowPine;
  f32 high = pine ? 4.2f : 3.1f, leanX = r.between(-0.5f, 0.5f), leanZ = r.between(-0.4f, 0.4f);
  // t may go past 1: the top tier sits at 1.02 of the height for pines and 1.04 for the others.
  auto trunk = [&](f32 t) {
    return vec3(leanX * t * t + 0.12f * std::sin(t * 5), high * t, leanZ * t * t + 0.1f * std::sin(t * 4 + 1));
  };
  std::vector<Ring> rings;
  // Below 0.8 the whole tree gets coarser: fewer rings and sides too, and fewer tiers unless it is
  // a pine.
  i32 steps = leaves < 0.8f ? 4 : 6;
  for (i32 i = 0; i <= steps; ++i) {
    f32 u = f32(i) / f32(steps);
    // The lowest ring is sunk by 0.3 and widened from 0.2 to 0.34, so the trunk has no gap to
    // uneven ground.
    rings.push_back({trunk(u) - vec3(0, i ? 0 : 0.3f, 0), vec2(mix(0.2f, 0.05f, std::pow(u, 0.7f)) + (i ? 0 : 0.14f)),
                     bark * mix(0.7f, 1.15f, u)});
  }
  k.detail = Detail::Wood;
  k.crease = 60;
  k.loft(rings, {.sides = leaves < 0.8f ? 5 : 7});
  k.detail = Detail::None;
  i32 tiers = pine ? 5 : leaves < 0.8f ? 5 : 6;
  for (i32 i = 0; i < tiers; ++i) {
    f32 t = f32(i) / f32(tiers - 1), u = pine ? 0.32f + 0.7f * t : 0.62f + 0.42f * t;
    bool top = i == tiers - 1;
    f32 wide = pine ? mix(1.25f, 0.4f, t) : top ? 0.95f : r.between(0.75f, 1.05f);
    // Tiers of a pine, and the topmost of other trees, stay on the trunk. The rest move out to the
    // side, and a branch joins each to the trunk a little lower.
    vec2 out = onCircle(f32(i) * 2.4f + f32(seed)) * (pine || top ? 0.f : r.between(0.7f, 1.05f));
    vec3 middle = trunk(u) + vec3(out.x, 0, out.y);
    if (!pine && !top) beam(k, trunk(u - 0.2f), middle - vec3(0, 0.1f, 0), 0.05f, bark, 0.025f);
    tier(k, r, middle, vec3(wide, wide * (pine ? 0.42f : 0.55f), wide), c, seed + i, leaves);
  }
  return k;
}
void addTree(Place& place, const mat4& at, Tree kind, i32 seed) {
  constexpr f32 leaves = 1.8f;  // players stand below these
  place.add(treeKit(kind, seed, leaves), at);
  // This radius is fixed: it does not grow with the size in the matrix.
  place.blocked.push_back({{at[3].x, at[3].z}, 0.35f});
  if (kind == Tree::Rust) place.effect("falling-leaves", pointOf(at, {0, 2.4f, 0}));
}

Kit bushKit(i32 seed, Dye leaves) {
  Kit k;
  Random r(seed + 40);
  for (i32 i = 0; i < 3; ++i) {
    vec2 c = onCircle(f32(i) * 2.1f + f32(seed)) * 0.26f;
    f32 wide = r.between(0.32f, 0.46f);
    // Twice the leaves at 0.71 times the size: a tier 0.4 wide has 72. main serves as the dark end
    // of the colours, dip as the light one.
    tier(k, r, {c.x, 0.2f, c.y}, {wide, wide * 0.7f, wide}, {leaves.main, leaves.dip}, seed + i, 2);
  }
  return k;
}
Kit shardKit(Paint low, Paint middle, Paint tip) {
  Kit k;
  // The start is fixed, so each burst has the same shape and only the paints differ.
  Random r(21);
  k.crease = 15;
  constexpr i32 standing = 6, leaning = 13;
  for (i32 i = 0; i < standing + leaning; ++i) {
    bool stands = i < standing;
    f32 far = stands ? r.between(0.15f, 0.6f) : r.between(1.15f, 1.45f), lean = stands ? 0.25f : r.between(0.9f, 1.5f),
        high = stands ? r.between(1.1f, 1.9f) : r.between(0.6f, 1.05f), wide = high * r.between(0.11f, 0.15f);
    // Each group goes around once: 6 × 1.047 and 13 × 0.483 are both a full turn.
    vec2 c = onCircle(f32(i) * (stands ? 1.047f : 0.483f) + r.between(-0.12f, 0.12f));
    // lean is the way sideways for each unit up: 0.25 tilts a shard by 14 degrees, 1.5 by 56.
    vec3 foot(c.x * far, -0.1f, c.y * far), way = normalize(vec3(c.x * lean, 1, c.y * lean));
    k.loft({{foot, vec2(wide * 0.7f), low},
            {foot + way * (high * 0.62f), vec2(wide), middle},
            {foot + way * high, vec2(0.008f), tip}},
           {.sides = 5});
  }
  return k;
}
Kit arrowKit() {
  Kit k;
  const Paint wood(rgb(0xC9A878)), iron(rgb(0xE4ECF0), 0.8f, 0.35f), feather(rgb(0xEFE6D2), 0, 0.15f);
  k.cone({0, 0, -0.45f}, {0, 0, 0.38f}, 0.014f, 0.014f, 5, wood, wood);
  k.cone({0, 0, 0.36f}, {0, 0, 0.54f}, 0.045f, 0.002f, 4, iron, iron);
  for (i32 i = 0; i < 3; ++i) {
    const vec2 out = onCircle(f32(i) * 2.094f + 1.57f) * 0.075f;
    k.paint = feather;
    k.shape();
    const Point low = k.point({0, 0, -0.46f}), high = k.point({0, 0, -0.24f}), back = k.point({out.x, out.y, -0.5f}),
                front = k.point({out.x, out.y, -0.32f});
    k.quad(low, high, front, back);
    // The same quad with its corners reversed, so that a feather has a face on both sides.
    k.quad(back, front, high, low);
  }
  return k;
}
Kit rockKit(i32 seed, Dye rock) {
  Kit k;
  Random r(seed);
  k.crease = 28;
  k.detail = Detail::Rock;
  k.ball({0, 0.1f, 0}, {r.between(0.4f, 0.6f), r.between(0.3f, 0.5f), r.between(0.35f, 0.55f)}, 7, 5, rock.main, rock.dip, 0.5f,
         seed);
  // A smaller ball, low and to one side, breaks the round outline.
  k.ball({r.between(0.3f, 0.5f), 0, r.between(-0.3f, 0.3f)}, {0.25f, 0.22f, 0.25f}, 6, 4, rock.main, rock.dip, 0.5f, seed + 1);
  return k;
}

Kit tuftKit(Tuft kind, i32 seed) {  // blades with upright normals: they melt into the ground
  struct Look {
    vec3 root, tip;
    f32 size;
  };
  // Tuft is the index, so the entries have to keep its order, and a new kind needs one here.
  static const Look kLooks[] = {{rgb(0x4F6339), rgb(0x86A04A), 0.27f}, {rgb(0x58693A), rgb(0xA2B058), 0.3f},
                                {rgb(0x66763C), rgb(0xC8C070), 0.33f}, {rgb(0x58693A), rgb(0x9CAA54), 0.26f},
                                {rgb(0x4E6B4A), rgb(0xA3AC62), 0.8f},  {rgb(0x8FA0AC), rgb(0xD9E2E4), 0.2f}};
  const Look& look = kLooks[size_t(kind)];
  Kit k;
  Random r(seed * 31 + u32(kind));
  i32 blades = 6 + i32(r.unit() * 3);
  for (i32 i = 0; i < blades; ++i) {
    vec2 c = onCircle((f32(i) + r.unit()) * 2.4f);
    f32 high = look.size * r.between(0.6f, 1.3f);
    vec3 out(c.x, 0, c.y), wide = vec3(-out.z, 0, out.x) * (0.016f + 0.055f * look.size),
                           root = out * (r.between(0, 0.45f) * look.size);
    Point a = k.point(root - wide), b = k.point(root + wide),
          tip = k.point(root + out * (high * r.between(0.3f, 0.6f)) + vec3(0, high, 0));
    a.paint.color = b.paint.color = look.root;
    tip.paint.color = mix(look.root, look.tip, r.between(0.55f, 1));
    // Only tips are given a sway, more the taller they are: 0.8 high gives 2.08.
    tip.sway = high * 2.6f;
    k.leaf(a, b, tip);
  }
  if (kind != Tuft::Flowers) return k;
  vec3 petals = r.pick({rgb(0xF4EEDF), rgb(0xE9A86C), rgb(0xC9A6DC), rgb(0xD9604A)});
  for (i32 i = 0; i < 3; ++i) {
    vec2 c = onCircle(f32(i) * 2.1f + r.unit()) * r.between(0.05f, 0.16f);
    vec3 at(c.x, r.between(0.2f, 0.36f), c.y);
    auto corner = [&](vec2 out, f32 up, vec3 color) {
      Point p = k.point(at + vec3(out.x, up, out.y));
      p.paint.color = color;
      // All corners of a flower move alike, so it does not stretch.
      p.sway = at.y * 2;
      return p;
    };
    constexpr i32 count = 5;
    for (i32 petal = 0; petal < count; ++petal) {
      f32 turn = f32(petal) * 2 * kPi / count;
      k.leaf(corner({}, 0, mix(petals, rgb(0xE0B040), 0.3f)), corner(onCircle(turn + 0.5f) * 0.07f, 0.02f, petals),
             corner(onCircle(turn - 0.5f) * 0.07f, 0.03f, petals * 0.85f));
    }
  }
  return k;
}
