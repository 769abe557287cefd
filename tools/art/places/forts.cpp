/*
 * Builds stone walls, round towers and stake fences from parametric shapes and adds them to a
 * Place. Each function fills a Kit of its own and hands it over once, at the end, with a matrix.
 * Walls and towers are modelled around their own origin and moved by that matrix, while a palisade
 * is built straight in place coordinates because its stakes follow the ground one by one. The
 * palisade also records a blocked circle for each stake.
 */
#include "places/place.h"

using namespace palette;

static const vec3 kMasonry = rgb(0x938B88);

void addWall(Place& place, vec2 from, vec2 to, f32 high) {
  Kit k;
  vec2 way = normalize(to - from);
  f32 length = distance(from, to), low = std::min(place.height(from), place.height(to));
  // The wall is level and stands on the lowest of five heights along its line, so a dip there
  // doesn't leave it hanging; higher ground buries part of it.
  for (f32 t = 0; t <= 1; t += 0.25f) low = std::min(low, place.height(mix(from, to, t)));
  auto side = [&](f32 z, f32 out) {  // leans in
    k.sheet(std::max(2, i32(length)), 4, Kit::Front, [&](f32 u, f32 v, ivec2) {
      // u runs the other way on the back, so both sheets face outward. Half the thickness goes
      // from 0.62 at the foot to 0.5 at the top; the end panels use the mean, 0.56.
      Point p = k.point({(out > 0 ? u - 0.5f : 0.5f - u) * length, -0.6f + (high + 0.6f) * v, z - out * 0.12f * v});
      p.paint.color = kMasonry * mix(0.72f, 1.08f, v);
      return p;
    });
  };
  k.detail = Detail::Masonry;
  k.crease = 30;
  side(0.62f, 1), side(-0.62f, -1);
  for (f32 end : {1.f, -1.f})
    panel(k, {end * length / 2, -0.6f, end * 0.56f}, {0, 0, end * -1.12f}, {0, high + 0.6f, 0}, {1, 4},
          [](vec2 p) { return kMasonry * mix(0.72f, 1.08f, p.y); });
  k.paint = kMasonry * 1.05f;
  k.box({0, high, 0}, {length / 2, 0.08f, 0.56f});
  // With a length of 6 the pairs stand at -2.6, -1.5, -0.4, 0.7 and 1.8; the next, 2.9, is past
  // the limit of 2.8.
  for (f32 x = -length / 2 + 0.4f; x < length / 2 - 0.2f; x += 1.1f)
    for (f32 z : {0.46f, -0.46f}) k.box({x, high + 0.36f, z}, {0.32f, 0.3f, 0.11f}, 0.92f);
  vec2 middle = mix(from, to, 0.5f);
  place.add(k, move({middle.x, low, middle.y}) * turnY(glm::degrees(std::atan2(-way.y, way.x))));
}

void addTower(Place& place, const mat4& at, f32 radius, f32 high, vec3 roof) {
  Kit k;
  Random r(i32(radius * 100 + high));
  auto ring = [](f32 y, f32 wide, Paint p) { return Ring{{0, y, 0}, vec2(wide), p}; };
  k.detail = Detail::Masonry;
  k.crease = 40;
  // Two rings share the height high, which makes the flat underside of the ledge that juts out
  // below the roof.
  k.loft({ring(-0.8f, radius * 1.15f, kMasonry * 0.65f), ring(high * 0.5f, radius, kMasonry * 0.9f),
          ring(high, radius * 0.94f, kMasonry * 1.05f), ring(high, radius * 1.1f, kMasonry * 1.1f),
          ring(high + 0.3f, radius * 1.1f, kMasonry * 1.15f)},
         {.sides = 10, .end = true});
  k.detail = Detail::None;
  for (i32 row = 0; row < 6; ++row)  // a pointed roof of shingles
    for (i32 i = 0; i < 14; ++i) {
      // Each row reaches 0.12 of a row under the next, and odd rows are turned by half a shingle
      // so that the joints don't line up.
      f32 low = f32(row) / 6, top = std::min(1.f, (f32(row) + 1.12f) / 6), turn = (f32(i) + 0.5f * f32(row & 1)) * 2 * kPi / 14,
          half = kPi / 14;
      auto corner = [&](f32 t, f32 angle, f32 lift, f32 light) {
        vec2 c = onCircle(angle) * (radius * 1.3f * (1 - std::pow(t, 0.8f)) + 0.03f);
        Point p = k.point({c.x, high + 0.35f + radius * 2.1f * std::pow(t, 1.25f) + lift, c.y});
        p.paint.color = roof * light;
        return p;
      };
      f32 own = r.between(0.86f, 1.14f);
      k.shape();
      k.quad(corner(low, turn + half, 0.07f, 1.1f * own), corner(low, turn - half, 0.07f, 1.1f * own),
             corner(top, turn - half, 0.01f, 0.72f * own), corner(top, turn + half, 0.01f, 0.72f * own));
    }
  k.within(move({0, high + 0.6f + radius * 2.1f, 0}), [&] { splitCircle(k, vec3(0), 0.24f, 0.035f, brass); });
  // At 0.62 of the height the wall has narrowed to about 0.985 of the radius, so the windows sit
  // on its surface.
  for (i32 i = 0; i < 3; ++i)
    k.within(turnY(f32(i) * 120) * move({0, high * 0.62f, radius * 0.985f}), [&] {
      panel(k, {-0.16f, -0.36f, 0.02f}, {0.32f, 0, 0}, {0, 0.72f, 0}, {1, 2},
            [](vec2 p) { return mix(rgb(0xE07A34), rgb(0xFFD691), p.y); });
      beam(k, {-0.24f, 0.4f, 0.03f}, {0.24f, 0.4f, 0.03f}, 0.05f, timber, -1, true);
    });
  place.add(k, at);
}

void addPalisade(Place& place, vec2 from, vec2 to, i32 seed) {
  Kit k;
  Random r(seed);
  // Rounded down: 2 units give 6 stakes, 0.33 apart. Less than 0.3 gives none, and the division
  // below isn't reached.
  i32 stakes = i32(distance(from, to) / 0.3f);
  for (i32 i = 0; i < stakes; ++i) {
    vec2 p = mix(from, to, (f32(i) + 0.5f) / f32(stakes));
    vec3 foot(p.x, place.height(p) - 0.4f, p.y),
        top = foot + vec3(r.between(-0.08f, 0.08f), r.between(2.2f, 2.7f), r.between(-0.08f, 0.08f)),
        wood = uneven(r, rgb(0x7A5C45), 0.15f);
    beam(k, foot, top, 0.15f, wood, 0.13f);
    k.cone(top, top + vec3(0, 0.3f, 0), 0.15f, 0.01f, 4, wood * 1.2f, wood * 1.4f);
    // Stakes are entered in order and stand less than 0.5 apart, which is what Writer::tiles needs
    // to join neighbours into a closed fence.
    place.blocked.push_back({p, 0.3f});
  }
  place.add(k, mat4(1));
}
