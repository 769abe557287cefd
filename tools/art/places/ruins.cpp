#include "places/place.h"

using namespace palette;

void addCrag(Place& place, const mat4& at, f32 high, i32 seed, Dye rock) {  // a leaning column with strata
  Kit k;
  Random r(seed);
  k.detail = Detail::Rock;
  k.crease = 26;
  f32 leanX = r.between(-0.25f, 0.25f), leanZ = r.between(-0.25f, 0.25f);
  std::vector<Ring> rings;
  constexpr i32 kRings = 6;
  for (i32 i = 0; i <= kRings; ++i) {
    f32 u = f32(i) / kRings, wide = mix(1.f, 0.35f, u * u);
    rings.push_back({{leanX * u * high, high * u - 0.5f, leanZ * u * high},
                     {wide * r.between(0.8f, 1.15f), wide * r.between(0.8f, 1.15f)},
                     mix(rock.main, rock.dip, u * u) * (i & 1 ? 0.85f : 1.08f)});
  }
  k.loft(rings, {.sides = 7, .end = true, .axis = {1, 0, 0}, .turn = r.unit(), .bend = [&](vec3 p, f32 angle, i32 ring) {
                   vec2 c = onCircle(angle) * ((chance(i32(angle * 9), ring, seed) - 0.5f) * 0.45f);
                   return p + vec3(c.x, 0, c.y);
                 }});
  place.add(k, at);
}

void addCrystals(Place& place, const mat4& at, vec3 color, i32 seed) {
  Kit k;
  Random r(seed);
  k.crease = 20;
  for (i32 i = 0; i < 6; ++i) {
    f32 tilt = i ? r.between(0.25f, 0.7f) : 0.08f, high = i ? r.between(0.5f, 1) : 1.5f, wide = 0.1f + 0.07f * high;
    vec2 c = onCircle(f32(i) * 1.2f + r.unit());
    vec3 way = normalize(vec3(c.x * tilt, 1, c.y * tilt)), foot(i ? c.x * 0.2f : 0, -0.1f, i ? c.y * 0.2f : 0);
    k.loft({{foot, vec2(wide * 0.8f), {color * 0.3f, 0.5f, 0.35f}},
            {foot + way * high * 0.7f, vec2(wide), {color, 0.5f, 0.8f}},
            {foot + way * high, vec2(0.01f), {color * 1.7f + 0.1f, 0.5f, 1}}},
           {.sides = 5});
  }
  place.add(k, at);
  place.lamp(vec3(at[3]) + vec3(0, 1.1f, 0), 5.4f, color * 1.7f);
  place.effect("crystal-dust", vec3(at[3]) + vec3(0, 0.5f, 0));
}

void addMushrooms(Place& place, const mat4& at, vec3 color, i32 seed) {
  Kit k;
  Random r(seed);
  for (i32 i = 0; i < 4; ++i) {
    f32 high = r.between(0.18f, 0.6f), wide = high * r.between(0.4f, 0.6f);
    vec2 c = onCircle(f32(i) * 1.7f) * 0.28f;
    vec3 foot(c.x, -0.05f, c.y), top = foot + vec3(r.between(-0.08f, 0.08f), high, r.between(-0.08f, 0.08f));
    auto ring = [&](f32 up, f32 radius, f32 light, f32 glow) {
      return Ring{top + vec3(0, up, 0), vec2(radius), {color * light, 0.2f, glow}};
    };
    k.crease = 60;
    k.cone(foot, top, 0.035f, 0.025f, 5, rgb(0x8E9AA5), rgb(0xC9D3D0));
    k.loft({ring(-0.02f, wide * 0.3f, 1.5f, 0.9f), ring(-0.03f, wide, 0.8f, 0.5f), ring(wide * 0.35f, wide * 0.7f, 0.45f, 0.12f),
            ring(wide * 0.6f, wide * 0.12f, 0.7f, 0.2f)},
           {.sides = 8, .end = true, .axis = {1, 0, 0}});
  }
  place.add(k, at);
}

void addPillar(Place& place, const mat4& at, f32 high, i32 seed) {
  Kit k;
  vec3 c = rgb(0x7F7B84);
  k.detail = Detail::Masonry;
  k.crease = 30;
  k.paint = c * 0.9f;
  k.box({0, 0.1f, 0}, {0.72f, 0.3f, 0.72f}, 0.94f);
  k.box({0, 0.5f, 0}, {0.58f, 0.12f, 0.58f}, 0.9f);
  bool broken = high < 3.4f;
  i32 pieces = std::max(2, i32(high * 2));
  std::vector<Ring> rings;
  for (i32 i = 0; i <= pieces; ++i) {
    f32 u = f32(i) / f32(pieces);
    rings.push_back({{0, 0.6f + (high - 0.6f) * u, 0}, vec2(mix(0.46f, 0.38f, u)), c * mix(0.75f, 1.05f, u)});
  }
  k.loft(rings, {.sides = 8, .end = true, .axis = {1, 0, 0}, .turn = 0.5f, .bend = [&](vec3 p, f32 angle, i32 ring) {
                   if (broken && ring == pieces) p.y += 0.35f * (chance(i32(angle * 7), seed) - 0.5f) + 0.25f * std::cos(angle);
                   return p;
                 }});
  if (!broken) {
    k.paint = c;
    k.box({0, high + 0.1f, 0}, {0.5f, 0.12f, 0.5f}, 1.2f);
    k.box({0, high + 0.32f, 0}, {0.64f, 0.12f, 0.64f});
  }
  place.add(k, at);
}

void addArch(Place& place, const mat4& at, f32 radius, f32 high) {  // the split circle as a ruined gate
  Kit k;
  vec3 c = rgb(0x87828A);
  k.detail = Detail::Masonry;
  for (i32 i = 0; i < 15; ++i) {
    if (i == 8 || i == 9) continue;  // the piece that is missing
    f32 turn = -52 + f32(i) * 19;
    k.within(move({0, high, 0}) * turnZ(turn) * move({radius, 0, 0}), [&] {
      k.paint = c * (0.82f + 0.25f * chance(i, 3));
      k.box({0, 0, 0}, {0.34f + 0.06f * chance(i, 5), radius * 0.155f, 0.42f + 0.05f * chance(i, 8)});
    });
  }
  k.paint = c * 0.85f;
  for (f32 s : {1.f, -1.f}) k.box({s * radius * 0.72f, 0.35f, 0}, {0.55f, 0.6f, 0.62f}, 0.9f);
  place.add(k, at);
}

Kit brazierKit() {
  Kit k;
  vec3 iron = rgb(0x3B3640);
  for (i32 i = 0; i < 3; ++i) {
    vec2 low = onCircle(f32(i) * 2.094f) * 0.3f, up = onCircle(f32(i) * 2.094f + 0.5f) * 0.16f;
    beam(k, {low.x, -0.05f, low.y}, {up.x, 0.85f, up.y}, 0.028f, iron * 1.5f);
  }
  k.crease = 40;
  auto ring = [](f32 y, f32 radius, Paint p) { return Ring{{0, y, 0}, vec2(radius), p}; };
  k.loft({ring(0.72f, 0.14f, {iron, 0.6f}), ring(0.98f, 0.36f, {iron * 2.f, 0.6f}), ring(1, 0.3f, {iron, 0.6f}),
          ring(0.92f, 0.26f, {rgb(0xFF7A2E), 0, 1})},
         {.sides = 8, .end = true, .axis = {1, 0, 0}});
  Random r(3);
  for (i32 i = 0; i < 6; ++i)
    k.ball({r.between(-0.16f, 0.16f), 0.95f, r.between(-0.16f, 0.16f)}, vec3(0.08f), 5, 3, {rgb(0xD9481F), 0, 1},
           {rgb(0xFFC46B), 0, 1}, 0.5f, i);
  return k;
}
void addBrazier(Place& place, const mat4& at) {
  place.add(brazierKit(), at);
  vec3 fire = vec3(at[3]) + vec3(0, 0.95f, 0);
  place.lamp(fire + vec3(0, 0.55f, 0), 6.5f, ember * 2.7f);
  place.effect("flame", fire);
}
