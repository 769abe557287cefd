/*
 * Builds the small things that stand about a place, from a fountain to a rowing boat. Most are
 * modelled in a Kit around their own origin and added to the Place with a matrix; fences and
 * buntings run between two points and are modelled where they stand. Lamps, effects and blocked
 * circles are separate from the mesh, so whoever moves a lantern has to move its light as well.
 * Fences and ford poles ask the place for its height, which must be set before.
 */
#include "places/place.h"

using namespace palette;

static Ring level(f32 y, f32 radius, Paint p) { return {{0, y, 0}, vec2(radius), p}; }

void addFountain(Place& place, const mat4& at) {  // the town's heart: an ember in a broken ring over a basin
  Kit k;
  vec3 c = rgb(0x9D9490);
  k.crease = 35;
  k.detail = Detail::Masonry;
  // The rings run up the outside, over the rim and down the inside. Two of them share height and
  // radius and differ only in colour, which gives the rim a sharp edge.
  auto basin = [&](f32 low, f32 high, f32 radius, f32 top, f32 inner) {
    k.loft({level(low, radius, c * 0.75f), level(high, top, c), level(high, top, c * 1.15f),
            level(high + 0.01f, inner, c * 1.15f), level(low + 0.1f, inner * 0.96f, c * 0.6f)},
           {.sides = 14});
  };
  basin(-0.3f, 0.18f, 2.1f, 2.05f, 1.3f);
  basin(-0.1f, 0.62f, 1.45f, 1.38f, 1.16f);
  k.cone({0, 0, 0}, {0, 0.75f, 0}, 0.5f, 0.34f, 8, c * 0.7f, c);
  k.detail = Detail::Rock;
  k.crease = 30;
  std::vector<Ring> broken;
  for (i32 i = 0; i <= 14; ++i) {
    // From -240 to 60 degrees, which leaves a gap of 60 at the top. At the bottom the ring is
    // thickest, 0.22, and sinks into the pedestal, which ends at 0.75.
    f32 t = f32(i) / 14, w = 0.09f + 0.13f * std::sin(kPi * t);
    broken.push_back({{std::cos(rad(-240 + t * 300)), 1.85f + std::sin(rad(-240 + t * 300)), 0},
                      {w, w * 1.2f},
                      mix(c * 0.7f, c * 1.2f, t),
                      {},
                      0.5f});
  }
  k.loft(broken, {.sides = 6, .start = true, .end = true, .axis = {0, 0, 1}});
  k.detail = Detail::None;
  k.crease = 10;
  k.ball({0, 1.86f, 0}, {0.17f, 0.22f, 0.17f}, 6, 4, {rgb(0xD9481F), 0, 1}, {rgb(0xFFC46B), 0, 1}, 0.3f);
  place.add(k, at);
  place.effect("well-flame", pointOf(at, {0, 1.8f, 0}));
  place.effect("well-spray", pointOf(at, {0, 0.55f, 0}));
  Kit water;
  constexpr f32 depth = 0.42f;
  // The outer edge lies inside the basin's wall and the hole in the middle inside the pedestal, so
  // neither edge of the water shows.
  water.loft({level(0.5f, 1.19f, rgb(0x4C9C98)), level(0.505f, 0.75f, rgb(0x4C9C98)), level(0.5f, 0.3f, rgb(0x4C9C98))},
             {.sides = 14});
  Model surface = water.finish();
  // The water's depth is carried in shade, written once finish has made the points.
  for (Point& p : surface.points) p.shade = depth;
  place.water.add(surface, at);
  place.lamp(pointOf(at, {0, 1.9f, 0}), 6.5f, kLampLight);
  // Four circles that reach 1.1 from the middle on the diagonals. Their offsets follow the axes of
  // the place, whichever way the fountain is turned.
  for (f32 x : {-0.5f, 0.5f})
    for (f32 z : {-0.5f, 0.5f}) place.blocked.push_back({vec2(at[3].x + x, at[3].z + z), 0.4f});
}

void addLampPost(Place& place, const mat4& at) {
  Kit k;
  vec3 wood = rgb(0x4A3A3A);
  k.detail = Detail::Wood;
  std::vector<Ring> post;
  for (i32 i = 0; i <= 8; ++i) {
    // Straight for the first 0.6, then bending over: at the end bent is 1, which puts the tip
    // about 0.75 to the side at a height of 2.15, where the thin beam to the lantern begins.
    f32 u = f32(i) / 8, bent = std::max(0.f, u - 0.6f) / 0.4f;
    post.push_back({{0.75f * bent * bent + 0.05f * std::sin(u * 6), 2.7f * u - 0.55f * bent * bent * bent, 0},
                    vec2(mix(0.085f, 0.03f, u)),
                    wood * mix(0.8f, 1.3f, u)});
  }
  k.loft(post, {.sides = 6, .start = true, .end = true, .axis = {0, 0, 1}});
  k.detail = Detail::Masonry;
  k.cone({0, -0.2f, 0}, {0, 0.22f, 0}, 0.2f, 0.13f, 7, rgb(0x6F6A70), rgb(0x9A9390));
  beam(k, {0.75f, 2.15f, 0}, {0.75f, 1.95f, 0}, 0.012f, wood);
  lantern(k, {0.75f, 1.72f, 0}, 1.25f);
  place.effect("lamp-glow", pointOf(at, {0.75f, 1.72f, 0}));
  place.add(k, at);
  place.lamp(pointOf(at, {0.75f, 1.72f, 0}), 5.2f, kLampLight);
  // Only the foot gets a circle, not the lantern beside it.
  place.blocked.push_back({{at[3].x, at[3].z}, 0.2f});
}

void addStall(Place& place, const mat4& at, vec3 cloth) {
  Kit k;
  // A fixed start: the fruit lies the same on each stall.
  Random r(9);
  vec3 wood = rgb(0x6B4E3B);
  for (f32 x : {1.f, -1.f})
    for (f32 z : {1.f, -1.f}) beam(k, {x * 1.1f, -0.1f, z * 0.6f}, {x * 1.15f, z > 0 ? 1.8f : 2.2f, z * 0.62f}, 0.05f, wood);
  k.paint = wood;
  k.detail = Detail::Wood;
  k.box({0, 0.78f, 0.35f}, {1.15f, 0.05f, 0.38f});
  k.box({0, 0.4f, 0.62f}, {1.1f, 0.36f, 0.03f});
  k.detail = Detail::None;
  k.crease = 60;
  // Each strip is a sheet of its own, so colours change sharply at the seams; eight of 0.35 reach
  // from -1.4 to 1.4. The cloth falls from 2.45 at the back to 1.71 in front, the last 0.04 of it
  // as a small hem.
  for (i32 i = 0; i < 8; ++i)
    k.sheet(1, 4, Kit::Both, [&](f32 u, f32 v, ivec2) {
      Point p = k.point({-1.4f + (f32(i) + u) * 0.35f, 2.45f - v * 0.7f - 0.1f * std::sin(v * kPi) - (v > 0.99f ? 0.04f : 0),
                         -0.8f + v * 1.85f});
      p.paint.color = (i & 1 ? rgb(0xE3D3B4) : cloth) * mix(1.1f, 0.85f, v);
      return p;
    });
  for (i32 i = 0; i < 16; ++i) {
    vec3 fruit = i < 6 ? rgb(0xC8553D) : i < 11 ? rgb(0xD9A441) : rgb(0x6F8F4C);
    // Two rows of eight: i = 13 is the sixth of the second row.
    k.ball({-0.95f + f32(i % 8) * 0.26f + r.between(-0.04f, 0.04f), 0.9f, 0.22f + f32(i / 8) * 0.24f}, vec3(0.09f), 6, 4,
           fruit * 0.6f, fruit * 1.1f);
  }
  place.add(k, at);
}

void addBarrel(Place& place, const mat4& at) {
  Kit k;
  Paint wood = rgb(0x7C5A40), iron(rgb(0x4A4550), 0.5f);
  k.detail = Detail::Wood;
  k.crease = 40;
  // Two levels at one height make a step: at 0.18 wood of radius 0.29 meets the hoop of 0.3, and
  // the paints do not blend along the side.
  k.loft({level(0, 0.24f, wood * 0.7f), level(0.18f, 0.29f, wood), level(0.18f, 0.3f, iron), level(0.25f, 0.31f, iron),
          level(0.25f, 0.3f, wood), level(0.5f, 0.3f, wood * 1.1f), level(0.5f, 0.31f, iron), level(0.57f, 0.295f, iron),
          level(0.57f, 0.285f, wood), level(0.74f, 0.24f, wood * 1.2f)},
         {.sides = 9, .end = true});
  place.add(k, at);
}
void addCrate(Place& place, const mat4& at) {
  Kit k;
  vec3 wood = rgb(0x8A6A4A);
  k.paint = wood;
  k.detail = Detail::Wood;
  k.box({0, 0.3f, 0}, vec3(0.28f));
  for (f32 x : {1.f, -1.f})
    for (f32 z : {1.f, -1.f}) {
      beam(k, {x * 0.28f, 0, z * 0.28f}, {x * 0.28f, 0.6f, z * 0.28f}, 0.04f, wood * 1.2f, -1, true);
      // x also chooses the edge: 1 draws the upper beam and -1 the lower, so front and back get
      // each of them once.
      f32 y = x > 0 ? 0.58f : 0.04f;
      beam(k, {-0.3f, y, z * 0.28f}, {0.3f, y, z * 0.28f}, 0.04f, wood * 1.1f, -1, true);
    }
  place.add(k, at);
}

void addFence(Place& place, vec2 from, vec2 to, i32 seed) {
  Kit k;
  Random r(seed);
  vec3 wood = rgb(0x7A5C45), last(0);
  // Rounded down, so that spans are not shorter than 1.15: a length of 5 gives 4 spans of 1.25 and
  // 5 posts. A shorter fence still gets a post at each end.
  i32 posts = std::max(1, i32(distance(from, to) / 1.15f));
  for (i32 i = 0; i <= posts; ++i) {
    vec2 p = mix(from, to, f32(i) / f32(posts));
    vec3 foot(p.x, place.height(p), p.y),
        top = foot + vec3(r.between(-0.05f, 0.05f), 0.95f + r.between(-0.06f, 0.06f), r.between(-0.05f, 0.05f));
    beam(k, foot - vec3(0, 0.2f, 0), top, 0.065f, wood, 0.05f);
    k.cone(top, top + vec3(0, 0.1f, 0), 0.075f, 0.005f, 4, wood * 1.2f, wood * 1.3f);
    // Rails run from the post before to this one, so the first has none. Both ends are measured
    // from the foot, which makes them follow the ground.
    for (f32 y : {0.38f, 0.72f})
      if (i)
        beam(k, last + vec3(0, y + r.between(-0.04f, 0.04f), 0), foot + vec3(0, y + r.between(-0.04f, 0.04f), 0), 0.035f,
             wood * 1.1f);
    // Three circles a span, at 0, 0.34 and 0.68 of it. In a span of 1.25 they are 0.43 apart and
    // overlap, as each is 0.5 across.
    for (f32 step = 0; i && step < 1; step += 0.34f) place.blocked.push_back({mix(vec2(last.x, last.z), p, step), 0.25f});
    last = foot;
  }
  place.add(k, mat4(1));
}

void addBunting(Place& place, vec3 from, vec3 to, f32 sag, i32 seed) {
  Kit k;
  Random r(seed);
  const vec3 cloth[] = {rgb(0x96403C), rgb(0xD9B060), rgb(0x3F7580), rgb(0xE3D3B4)};
  i32 count = std::max(4, i32(distance(from, to) / 0.42f));
  // The ends must not lie straight above each other, or there is no direction to normalize.
  vec3 way = normalize(vec3(to.x - from.x, 0, to.z - from.z));
  // A parabola: 4t(1 - t) is 1 in the middle, where the line hangs by the whole sag, and 0 at both
  // ends.
  auto line = [&](f32 t) { return mix(from, to, t) - vec3(0, sag * 4 * t * (1 - t), 0); };
  auto corner = [&](vec3 at, vec3 color, f32 sway) {
    Point p = k.point(at);
    // Front and back leaves get this same normal and so shade alike. 1.06 is about the length of
    // the vector, which brings it back to 1.
    p.normal = vec3(way.z, 0.35f, -way.x) / 1.06f;
    p.paint.color = color;
    p.sway = sway;
    return p;
  };
  for (i32 i = 0; i < count; ++i) {
    f32 hangs = std::sin(kPi * (f32(i) + 0.5f) / f32(count)) * 0.6f;  // the middle of the line moves most
    vec3 a = line(f32(i) / f32(count)), b = line(f32(i + 1) / f32(count)), middle = (a + b) / 2.f,
         color = uneven(r, cloth[i % 4], 0.1f);
    vec3 half = way * 0.13f, low = middle - vec3(0, 0.34f, 0) + vec3(way.z, 0, -way.x) * r.between(-0.08f, 0.08f);
    Point left = corner(middle - half, color * 0.85f, hangs), right = corner(middle + half, color * 0.85f, hangs),
          tip = corner(low, color * 1.1f, hangs + 0.5f);
    k.leaf(left, right, tip), k.leaf(left, tip, right);
    vec3 up(0, 0.012f, 0), rope = rgb(0x5E4A3A);
    k.leaf(corner(a - up, rope, hangs), corner(b - up, rope, hangs), corner(b + up, rope, hangs));
    k.leaf(corner(a - up, rope, hangs), corner(b + up, rope, hangs), corner(b - up, rope, hangs));
  }
  place.add(k, mat4(1));
}

void addFordPole(Place& place, vec2 at, i32 seed, vec3 cloth) {
  Kit k;
  Random r(seed);
  vec3 wood = rgb(0x6B4E3B), lean(r.between(-0.2f, 0.2f), 0, r.between(-0.2f, 0.2f));
  beam(k, {0, -0.6f, 0}, vec3(0, 2.1f, 0) + lean, 0.06f, wood, 0.035f, true);
  k.crease = 60;
  k.sheet(3, 2, Kit::Both, [&](f32 u, f32 v, ivec2) {
    // The cloth follows the leaning pole by taking the share of lean that belongs to its height.
    // It narrows from 0.34 at the pole to 0.14 at the free end, and as sway is u, the edge at the
    // pole stays put.
    Point p = k.point(lean * (0.95f - 0.2f * v) +
                      vec3(0.04f + u * 0.62f, 2 - v * (0.34f - 0.2f * u) - 0.1f * u * u, 0.07f * std::sin(u * 5)));
    p.paint.color = mix(cloth, rgb(0x96403C), v > 0.9f ? 0.7f : 0.f) * (0.85f + 0.2f * u);
    p.sway = u;
    return p;
  });
  place.add(k, move({at.x, place.height(at), at.y}) * turnY(r.between(-70, -20)));
}

void addTent(Place& place, const mat4& at, vec3 cloth) {
  Kit k;
  k.crease = 60;
  auto side = [&](f32 s) {
    k.sheet(4, 3, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
      f32 sag = 0.1f * std::sin(kPi * u) * std::sin(kPi * v);
      // s mirrors x, which alone would turn one side inside out; running z the other way as well
      // sets that right.
      Point p = k.point({s * (1.05f * (1 - v) - sag), 1.7f * v - sag, (s > 0 ? 0.5f - u : u - 0.5f) * 2.4f});
      p.paint.color = cloth * (cell.x & 1 ? 1.f : 0.86f) * (0.8f + 0.3f * v);
      return p;
    });
  };
  side(1), side(-1);
  // The two poles of a pair cross at about 1.74, where the ridge beam at 1.72 meets them.
  for (f32 z : {1.25f, -1.25f})
    for (f32 s : {1.f, -1.f}) beam(k, {s * 1.12f, -0.1f, z}, {-s * 0.1f, 1.9f, z}, 0.04f, timber, 0.03f, true);
  beam(k, {0, 1.72f, -1.4f}, {0, 1.72f, 1.4f}, 0.04f, timber, -1, true);
  k.paint = cloth * 0.45f;
  k.box({0, 0.04f, 0}, {0.75f, 0.07f, 1});
  place.add(k, at);
}
void addWaystone(Place& place, const mat4& at) {
  Kit k;
  vec3 c = rgb(0x8B8587);
  k.detail = Detail::Rock;
  k.crease = 26;
  k.ball({0, 0, 0}, {0.75f, 0.28f, 0.7f}, 8, 4, c * 0.7f, c, 0.4f, 4);
  k.loft({{{0, 0, 0}, {0.34f, 0.26f}, c * 0.8f, {}, 0.7f},
          {{0.03f, 0.8f, 0}, {0.28f, 0.2f}, c, {}, 0.7f},
          {{0.06f, 1.35f, 0.02f}, {0.2f, 0.15f}, c * 1.15f, {}, 0.7f}},
         {.sides = 6, .end = true});
  k.detail = Detail::None;
  // The circle covers 290 degrees and leaves 70 open, with the lantern inside it.
  splitCircle(k, {0.06f, 1.78f, 0.02f}, 0.4f, 0.075f, c * 1.1f, -235, 55);
  lantern(k, {0.06f, 1.72f, 0.02f}, 0.8f);
  place.add(k, at);
  place.lamp(pointOf(at, {0.06f, 1.75f, 0}), 4.6f, kLampLight);
  place.blocked.push_back({{at[3].x, at[3].z}, 0.4f});
}
void addRowBoat(Place& place, const mat4& at) {
  Kit k;
  vec3 wood = rgb(0x7A5C45);
  k.detail = Detail::Wood;
  k.crease = 50;
  std::vector<Ring> hull;
  for (i32 i = 0; i <= 8; ++i) {
    // At t = ±1 the width would be 0; the floor of 0.02 leaves the end rings a half width of 0.07.
    f32 t = f32(i) / 4 - 1, wide = 0.52f * std::sqrt(std::max(0.02f, 1 - t * t));
    hull.push_back({{0, 0.12f + 0.22f * t * t, t * 1.5f}, {wide, 0.26f}, wood * (i & 1 ? 0.9f : 1.05f), {}, 0.3f});
  }
  k.loft(hull, {.sides = 8, .start = true, .end = true, .axis = {1, 0, 0}, .turn = 0.5f, .bend = [](vec3 p, f32, i32 ring) {
                  // t and the rise of 0.22 have to match the hull above, so a change in the number
                  // of rings concerns both. In the middle, points up to 0.38 are pressed down to
                  // 0.2.
                  f32 t = f32(ring) / 4 - 1, rim = 0.2f + 0.22f * t * t;
                  return vec3(p.x, std::min(p.y, rim), p.z);  // cut open
                }});
  k.detail = Detail::None;
  for (f32 z : {-0.5f, 0.45f}) beam(k, {-0.48f, 0.3f, z}, {0.48f, 0.3f, z}, 0.06f, wood * 1.3f, -1, true);
  beam(k, {0.2f, 0.36f, -1}, {0.5f, 0.42f, 0.9f}, 0.025f, wood * 1.4f, 0.06f, true);
  place.add(k, at);
}
