/*
 * Models a timber-framed house and a roofed gate and adds them to a Place. addHouse fills one Kit
 * through walls, frame, cover and openings, which work in house space with the ridge along x and
 * share one seeded random sequence, so reordering the calls that draw from it changes shades and
 * flowers. The roof's shingles, underside, cap and gable boards all sample roofAt and so stay
 * together when its curve changes. Lamps and smoke bypass the Kit and are given in place
 * coordinates. Last, addHouse enters the inside of the house as blocked.
 */
#include "places/place.h"

using namespace palette;

namespace {
struct House {
  Place& place;
  mat4 at;
  vec3 size;  // width along x, height of the walls, depth
  vec3 roof;
  Random r;
  Kit k{};
  // Members are initialised in order of declaration, so these have to come after size, and ridge
  // after halfWide.
  f32 halfWide = size.x / 2, halfDeep = size.z / 2, high = size.y, rise = size.z * 0.62f;
  static constexpr f32 kLean = 0.1f, kOver = 0.5f;
  f32 ridge = halfWide + 0.55f;

  // t goes from the eaves at 0 to the ridge at 1. This is the slope towards +z; callers negate z
  // for the other. With a depth of 4 the rise is 2.48 and the middle of the ridge lies at high +
  // 2.26. The cap passes an x beyond ridge, where the curl just keeps growing.
  vec3 roofAt(f32 t, f32 x) const {  // sags, and curls up at the ends
    f32 end = std::abs(x) / ridge;
    return {x, high - 0.22f + rise * std::pow(t, 1.28f) + 0.34f * std::pow(end, 3.f) * (0.35f + 0.65f * t),
            (halfDeep + kOver) * (1 - t)};
  }
  void walls() {
    for (i32 s = 0; s < 4; ++s)
      k.within(turnY(f32(s) * 90), [&] {
        // Odd turns are the gable walls, so width and distance from the middle change places.
        f32 wide = s % 2 ? halfDeep : halfWide, out = s % 2 ? halfWide : halfDeep, foot = wide + 0.07f;
        k.detail = Detail::Masonry;
        panel(k, {-foot, -0.6f, out + 0.07f}, {2 * foot, 0, 0}, {0, 1.05f, 0}, {i32(wide * 4), 2},
              [](vec2 p) { return stone * (0.75f + 0.35f * p.y); });
        // The top of the plinth runs from 0.07 outside the wall line to 0.03 inside it and covers
        // the foot of the plaster, which starts 0.05 lower.
        panel(k, {-foot, 0.45f, out + 0.07f}, {2 * foot, 0, 0}, {0, 0, -0.1f}, {i32(wide * 2), 1},
              [](vec2) { return stone * 1.2f; });
        k.detail = Detail::Plaster;
        k.sheet(i32(wide * 4), 5, Kit::Front, [&](f32 u, f32 v, ivec2) {
          // Half width and distance shrink by the same amount at each height, so neighbouring
          // walls meet along a shared leaning edge.
          Point p = k.point({(wide - kLean * v) * (2 * u - 1), 0.4f + v * (high - 0.4f), out - kLean * v});
          p.paint.color = plaster * mix(0.82f, 1.05f, v) * (0.94f + 0.12f * noise(vec2(u * 9 + f32(s) * 7, v * 5)));
          return p;
        });
      });
    k.detail = Detail::Plaster;
    for (f32 s : {1.f, -1.f}) {  // gables
      k.shape();
      auto edge = [&](f32 z, bool top) {
        // The same curve as roofAt, with t worked back from z, but 0.08 lower so that the gable
        // stays under the shingles. The lower edge dips 0.05 below the wall top to leave no slit.
        f32 y = top ? high - 0.3f + rise * std::pow(std::max(0.f, 1 - std::abs(z) / (halfDeep + kOver)), 1.28f) : high - 0.05f;
        Point p = k.point({s * (halfWide - kLean), y, z});
        p.paint.color = plaster * (top ? 0.85f : 1.f);
        return p;
      };
      // An even number of strips puts an edge at z = 0, where the gable has its peak.
      for (i32 i = 0; i < 6; ++i) {
        f32 z0 = mix(-halfDeep + kLean, halfDeep - kLean, f32(i) / 6),
            z1 = mix(-halfDeep + kLean, halfDeep - kLean, f32(i + 1) / 6);
        // The order of corners is reversed on the far gable so that both face outward.
        s > 0 ? k.quad(edge(z0, false), edge(z0, true), edge(z1, true), edge(z1, false))
              : k.quad(edge(z0, false), edge(z1, false), edge(z1, true), edge(z0, true));
      }
    }
    k.detail = Detail::None;
  }
  void frame() {
    f32 in = kLean;
    for (f32 sx : {1.f, -1.f})
      for (f32 sz : {1.f, -1.f}) {
        // The posts lean in by kLean like the plaster and cover the corner where two walls meet.
        beam(k, {sx * halfWide, 0.35f, sz * halfDeep}, {sx * (halfWide - in), high, sz * (halfDeep - in)}, 0.1f, timber);
        beam(k, {sx * (halfWide - 0.08f), 0.55f, sz * halfDeep},
             {sx * (halfWide - 0.75f), high - 0.1f, sz * (halfDeep - in + 0.02f)}, 0.05f, timber);
        beam(k, {sx * (halfWide - in + 0.03f), high + 0.05f, sz * halfDeep * 0.6f},
             {sx * (halfWide - in + 0.03f), high + rise * 0.42f, 0}, 0.05f, timber);
      }
    for (f32 s : {1.f, -1.f}) {
      f32 z = s * (halfDeep - in + 0.02f), x = s * (halfWide - in + 0.02f);
      beam(k, {-halfWide, high - 0.06f, z}, {halfWide, high - 0.06f, z}, 0.09f, timber, -1, true);
      beam(k, {x, high - 0.06f, -halfDeep}, {x, high - 0.06f, halfDeep}, 0.09f, timber, -1, true);
      beam(k, {-halfWide, 0.5f, s * (halfDeep + 0.01f)}, {halfWide, 0.5f, s * (halfDeep + 0.01f)}, 0.07f, timber * 0.9f, -1,
           true);
      beam(k, {s * (halfWide + 0.01f), 0.5f, -halfDeep}, {s * (halfWide + 0.01f), 0.5f, halfDeep}, 0.07f, timber * 0.9f, -1,
           true);
      beam(k, {x, high, 0}, {x, high + rise * 0.86f, 0}, 0.07f, timber);
    }
  }
  void cover(bool lit) {
    // The numbers of rows and columns grow with the house: a width of 5 and a depth of 4 give 12
    // rows of 17.
    shingles(k, r, {i32(7 + size.z * 1.3f), i32(size.x * 3.4f)}, ridge, roof, [&](f32 t, f32 x) { return roofAt(t, x); });
    for (f32 s : {1.f, -1.f})  // closed from below, or light would fall through
      k.sheet(6, 8, Kit::Front, [&](f32 u, f32 v, ivec2) {
        // Drawn slightly short of the edges and 0.1 below the shingles, so it doesn't show from
        // above. u is mirrored between the slopes to keep both facing the same way.
        vec3 p = roofAt(v * 0.97f, ridge * 2 * (s > 0 ? 0.5f - u : u - 0.5f) * 0.98f);
        Point q = k.point({p.x, p.y - 0.1f, p.z * s});
        q.paint.color = timber * 0.5f;
        return q;
      });
    std::vector<Ring> cap;
    for (i32 i = 0; i <= 10; ++i) {
      f32 t = f32(i) / 5 - 1, end = std::abs(t);
      vec3 p = roofAt(1, t * (ridge + 0.14f));
      // Of the eleven rings just the first and last pass 0.95 and are lifted to 0.21, which turns
      // up the tips of the cap.
      cap.push_back({p + vec3(0, end > 0.95f ? 0.21f : 0.05f, 0), vec2(0.1f - 0.03f * end), roof * (end > 0.7f ? 0.5f : 0.65f)});
    }
    k.crease = 50;
    k.loft(cap, {.sides = 6, .start = true, .end = true, .axis = {0, 0, 1}});
    for (f32 s : {1.f, -1.f}) {
      for (f32 e : {1.f, -1.f}) {  // boards along the gable
        std::vector<Ring> board;
        for (i32 i = 0; i <= 4; ++i) {
          vec3 p = roofAt(f32(i) / 4, s * ridge);
          board.push_back({{p.x + s * 0.03f, p.y - 0.02f, p.z * e}, {0.045f, 0.11f}, timber * 1.2f, {}, 0.6f});
        }
        k.loft(board, {.sides = 4, .start = true, .end = true, .axis = {1, 0, 0}, .turn = 0.5f});
      }
      vec3 p = roofAt(1, s * (ridge + 0.14f)) + vec3(0, 0.3f, 0);
      k.within(move(p) * turnY(90), [&] { splitCircle(k, vec3(0), 0.13f, 0.024f, brass, -55, 235); });
    }
    k.paint = stone;
    k.detail = Detail::Masonry;
    // The chimney has to pierce the back slope. With a depth of 4 it spans high + 0.84 to high +
    // 2.74, while the roof there is near high + 1.25 and the ridge at high + 2.26.
    f32 top = high + rise * 0.72f;
    k.box({halfWide * 0.5f, top, -halfDeep * 0.42f}, {0.26f, 0.95f, 0.26f}, 0.86f);
    k.detail = Detail::None;
    k.paint = stone * 0.7f;
    k.box({halfWide * 0.5f, top + 1, -halfDeep * 0.42f}, {0.3f, 0.07f, 0.3f});
    if (lit) place.effect("chimney-smoke", pointOf(at, {halfWide * 0.5f, top + 1.1f, -halfDeep * 0.42f}));
  }
  void window(const mat4& where) {  // lit from within, with shutters and a box of flowers
    constexpr f32 w = 0.3f, h = 0.36f;
    k.within(where, [&] {
      k.paint = {rgb(0xFFB866), 0, 0.55f};
      panel(k, {-w, -h, 0}, {2 * w, 0, 0}, {0, 2 * h, 0}, {2, 2},
            [](vec2 p) { return mix(rgb(0xE07A34), rgb(0xFFD691), p.y * 0.7f + 0.3f * p.x); });
      for (f32 s : {1.f, -1.f}) {
        beam(k, {s * w, -h - 0.05f, 0.02f}, {s * w, h + 0.05f, 0.02f}, 0.045f, timber);
        beam(k, {-w - 0.08f, s * h, 0.03f}, {w + 0.08f, s * h, 0.03f}, 0.05f, timber);
        k.paint = roof * 0.9f;
        k.detail = Detail::Wood;
        k.box({s * (w + 0.19f), 0, 0.03f}, {0.14f, h, 0.025f});
        k.detail = Detail::None;
      }
      beam(k, {0, -h, 0.015f}, {0, h, 0.015f}, 0.022f, timber);
      beam(k, {-w, 0, 0.015f}, {w, 0, 0.015f}, 0.022f, timber);
      k.paint = rgb(0x6A4A36);
      k.box({0, -h - 0.16f, 0.13f}, {w + 0.05f, 0.07f, 0.1f}, 1.1f);
      for (i32 i = 0; i < 7; ++i) {
        // Seven plants spread from -0.26 to 0.32, within the box's half width of 0.35. The first,
        // fourth and seventh are flowers, the others leaves.
        vec3 p(-w + 0.04f + f32(i) * w * 0.32f, -h - 0.04f + r.between(-0.02f, 0.03f), 0.13f + r.between(-0.05f, 0.05f));
        vec3 c = i % 3 ? rgb(0x5F7F45) : r.pick({rgb(0xC9584A), rgb(0xD98A3C), rgb(0xE0C9D8)});
        k.ball(p, vec3(0.07f), 4, 2, c * 0.7f, c);
      }
    });
  }
  void door(const mat4& side, f32 x, bool lit) {
    // Kept in a variable because the lamp below needs the same transform as the door.
    mat4 here = side * move({x, 0, halfDeep + 0.02f});
    k.within(here, [&] {
      k.detail = Detail::Wood;
      // The top tilts back by 0.06, close to what the wall leans at that height.
      panel(k, {-0.42f, 0.02f, 0.01f}, {0.84f, 0, 0}, {0, 1.85f, -0.06f}, {2, 3},
            [](vec2 p) { return mix(rgb(0x2C535C), rgb(0x4C8088), p.y); });
      for (f32 s : {1.f, -1.f}) beam(k, {s * 0.48f, 0, 0.02f}, {s * 0.48f, 1.95f, -0.03f}, 0.07f, timber * 1.1f);
      beam(k, {-0.62f, 1.98f, 0}, {0.62f, 1.98f, 0}, 0.09f, timber * 1.2f, -1, true);
      k.paint = stone;
      k.detail = Detail::Masonry;
      k.box({0, -0.02f, 0.35f}, {0.6f, 0.1f, 0.3f});
      k.detail = Detail::None;
      k.ball({0.3f, 0.95f, 0.05f}, vec3(0.04f), 5, 3, brass, brass);
      beam(k, {0.85f, 2.05f, 0}, {0.85f, 2.1f, 0.42f}, 0.03f, timber * 0.7f);
      lantern(k, {0.85f, 1.8f, 0.42f}, 1);
    });
    // The same point as the lantern above, but taken through at, since the Kit's own transform
    // doesn't reach the Place.
    if (lit) place.lamp(pointOf(at * here, {0.85f, 1.8f, 0.42f}), 3.6f, kLampLight);
  }
  void openings(bool lit) {
    // The door takes the middle of three openings or the first of two.
    i32 count = size.x > 4 ? 3 : 2, doorAt = count > 2 ? 1 : 0;
    for (bool back : {false, true}) {
      mat4 side = turnY(back ? 180 : 0);
      for (i32 i = 0; i < count; ++i) {
        // Centred on the wall: a width of 5 gives -1.59, 0 and 1.59, a width of 4 gives -0.93 and
        // 0.93.
        f32 x = (f32(i) - f32(count - 1) / 2) * size.x / (f32(count) + 0.15f);
        // The tilt follows the lean of the wall: 0.1 over a plaster height of 2.3 is about 2.5
        // degrees.
        if (!back && i == doorAt) door(side, x, lit);
        else window(side * move({x, 1.45f, halfDeep - 0.02f}) * turnX(-2.5f));
      }
    }
    for (f32 s : {1.f, -1.f}) window(turnY(s * 90) * move({0, 1.45f, halfWide - 0.02f}));
  }
};
}  // namespace

void addHouse(Place& place, const mat4& at, vec3 size, vec3 roof, i32 seed, bool lit) {
  House h{place, at, size, roof, Random(seed)};
  h.walls();
  h.frame();
  h.cover(lit);
  h.openings(lit);
  place.add(h.k, at);
  const mat4 fromPlace = inverse(at);
  // Half width plus half depth is at least the distance to a corner, so the square searched below
  // holds the house however it is turned.
  const f32 around = std::ceil(h.halfWide + h.halfDeep), wall = 0.4f;
  for (f32 x = std::floor(at[3].x) + 0.5f - around; x < at[3].x + around; ++x)  // tiles whose middle is well behind the walls
    for (f32 z = std::floor(at[3].z) + 0.5f - around; z < at[3].z + around; ++z) {
      const vec3 inside = pointOf(fromPlace, {x, at[3].y, z});
      // The walls are thin shells, so the downward rays in Writer::tiles can miss the hollow
      // inside; these circles close it. An unturned house of 5 by 4 at (10, 10) blocks 16 tiles,
      // with middles from 8.5 to 11.5 both ways.
      if (std::abs(inside.x) < h.halfWide - wall && std::abs(inside.z) < h.halfDeep - wall)
        place.blocked.push_back({{x, z}, 0.25f});
    }
}

void addGate(Place& place, const mat4& at, vec3 roof) {  // two leaning towers, a bowed roof between them, a banner
  Kit k;
  // A fixed seed, so gates differ in place and roof colour but not in their shingles.
  Random r(4);
  vec3 masonry = rgb(0x938B88);
  for (f32 s : {1.f, -1.f}) {
    k.crease = 30;
    k.detail = Detail::Masonry;
    for (i32 side = 0; side < 4; ++side)
      k.within(move({s * 1.9f, 0, 0}) * turnY(f32(side) * 90), [&] {
        k.sheet(3, 7, Kit::Front, [&](f32 u, f32 v, ivec2) {
          // Used for width and depth alike, so the four tapering sides meet at the corners.
          f32 half = mix(0.72f, 0.5f, v);
          Point p = k.point({half * (2 * u - 1), -0.4f + 3.9f * v, half});
          p.paint.color = masonry * mix(0.72f, 1.1f, v);
          return p;
        });
      });
    k.paint = masonry * 1.1f;
    k.box({s * 1.9f, 3.55f, 0}, {0.64f, 0.1f, 0.64f});
    k.detail = Detail::None;
    for (f32 front : {1.f, -1.f}) {
      lantern(k, {s * 1.05f, 2.5f, front * 0.62f}, 1.2f);
      beam(k, {s * 1.5f, 2.9f, front * 0.4f}, {s, 2.85f, front * 0.65f}, 0.035f, timber);
    }
    // Lanterns hang on both faces of the gate, but a lamp is placed just at the one towards -z.
    place.lamp(pointOf(at, {s * 1.05f, 2.5f, -0.62f}), 4.5f, kLampLight);
  }
  for (f32 y : {3.f, 3.75f}) beam(k, {-2.5f, y, 0}, {2.5f, y, 0}, 0.13f, timber, -1, true);
  auto bow = [](f32 t, f32 x, f32 y) {
    f32 end = std::abs(x) / 3.1f;
    return vec3(x, y + 0.85f * std::pow(t, 1.3f) + 0.5f * end * end * end, 1.05f * (1 - t));
  };
  shingles(k, r, {6, 22}, 3.1f, roof, [&](f32 t, f32 x) { return bow(t, x, 3.85f); });
  for (f32 s : {1.f, -1.f})
    k.sheet(8, 4, Kit::Front, [&](f32 u, f32 v, ivec2) {
      vec3 p = bow(v, 3.05f * (s > 0 ? 1 - 2 * u : 2 * u - 1), 3.76f);
      Point q = k.point({p.x, p.y, p.z * s});
      q.paint.color = timber * 0.5f;
      return q;
    });
  std::vector<Ring> cap;
  for (i32 i = 0; i <= 10; ++i)
    cap.push_back({vec3(0, 0.05f, 0) + bow(1, (f32(i) / 5 - 1) * 3.25f, 3.85f), vec2(0.1f), roof * 0.6f});
  k.crease = 50;
  k.loft(cap, {.sides = 6, .start = true, .end = true, .axis = {0, 0, 1}});
  k.sheet(4, 5, Kit::Both, [&](f32 u, f32 v, ivec2) {
    Point p = k.point(
        {(0.5f - u) * 1.3f, 2.9f - v * (1.15f + 0.25f * (1 - std::abs(u - 0.5f) * 2)), -0.16f + 0.05f * std::sin(u * 6 + v * 3)});
    p.paint.color = mix(rgb(0x96403C), rgb(0x6E2B33), v);
    // Zero at the top, where the banner hangs from the beam, and growing downward.
    p.sway = v * 0.6f;
    return p;
  });
  // The cloth waves between -0.21 and -0.11, so the two emblems stay clear of it on either side.
  for (f32 z : {-0.235f, -0.06f}) splitCircle(k, {0, 2.3f, z}, 0.3f, 0.03f, brass, 30, 330);
  place.add(k, at);
}
