#include "places/things.h"

using namespace palette;

namespace {
const vec3 kWood = rgb(0x6B4E3B);
const Paint kIron(rgb(0x4A4550), 0.6f);

void posts(Kit& k, f32 half, f32 high) {
  k.detail = Detail::Masonry;
  k.paint = stone;
  for (f32 s : {1.f, -1.f}) {
    k.box({s * half, high / 2 - 0.2f, 0}, {0.42f, high / 2 + 0.2f, 0.5f}, 0.86f);
    k.paint = stone * 1.15f;
    k.box({s * half, high + 0.08f, 0}, {0.46f, 0.1f, 0.54f});
    k.paint = stone;
  }
  k.detail = Detail::None;
}
void planks(Kit& k, f32 half, f32 low, f32 high, i32 count) {
  Random r(count);
  k.detail = Detail::Wood;
  for (i32 i = 0; i < count; ++i) {
    k.paint = uneven(r, kWood, 0.14f);
    k.box({half * (2 * (f32(i) + 0.5f) / f32(count) - 1), (low + high) / 2, 0},
          {half / f32(count) * 0.95f, (high - low) / 2, 0.07f});
  }
  k.detail = Detail::None;
}
void emberGate(Kit& k) {  // doors with a fire behind them
  posts(k, 1.9f, 3.4f);
  planks(k, 1.5f, 0, 3, 10);
  k.paint = kIron;
  for (f32 y : {0.5f, 1.5f, 2.5f}) k.box({0, y, 0.08f}, {1.5f, 0.09f, 0.03f});
  splitCircle(k, {0, 1.6f, 0.14f}, 0.62f, 0.08f, brass, -240, 60);
  k.ball({0, 1.6f, 0.12f}, {0.2f, 0.32f, 0.1f}, 6, 4, {ember, 0.2f, 1}, {emberBright, 0.2f, 1});
  beam(k, {-2.4f, 3.35f, 0}, {2.4f, 3.35f, 0}, 0.16f, timber, -1, true);
}
void brazier(Kit& k) { k = brazierKit(); }
void emberBridge(Kit& k) {  // raised: it stands on its lower end, and falls forwards
  planks(k, 4.9f, 0.1f, 6.4f, 18);
  k.paint = kIron;
  for (f32 y : {0.7f, 3.2f, 5.7f}) k.box({0, y, 0.09f}, {4.9f, 0.12f, 0.03f});
  for (f32 x : {-4.8f, 4.8f}) beam(k, {x, 0, 0}, {x, 6.6f, 0}, 0.16f, timber, -1, true);
}
void bannerPole(Kit& k) {  // what hangs from it stands in its prop
  beam(k, {0, -0.2f, 0.12f}, {0, 4.5f, 0.12f}, 0.09f, timber, 0.07f, true);
  beam(k, {-0.95f, 4.05f, 0.02f}, {0.95f, 4.05f, 0.02f}, 0.05f, timber, -1, true);
  k.ball({0, 4.6f, 0.12f}, vec3(0.13f), 6, 4, brass, brass);
}
void weirGate(Kit& k) {  // a sluice: bars in a frame
  posts(k, 2.3f, 3);
  for (i32 i = 0; i < 9; ++i) beam(k, {f32(i) * 0.42f - 1.68f, 0, 0}, {f32(i) * 0.42f - 1.68f, 2.7f, 0}, 0.07f, kWood, -1, true);
  for (f32 y : {0.4f, 1.3f, 2.2f}) beam(k, {-1.9f, y, 0.06f}, {1.9f, y, 0.06f}, 0.08f, timber, -1, true);
  beam(k, {-2.7f, 3.2f, 0}, {2.7f, 3.2f, 0}, 0.15f, timber, -1, true);
  for (f32 s : {1.f, -1.f})
    k.within(move({s * 1.2f, 3.5f, 0}) * turnY(90), [&] { splitCircle(k, vec3(0), 0.3f, 0.05f, kIron, 0, 350); });
}
void weaponStand(Kit& k) {
  auto level = [](f32 y, f32 radius, Paint p) { return Ring{{0, y, 0}, vec2(radius), p}; };
  k.detail = Detail::Masonry;
  k.crease = 30;
  vec3 c = rgb(0x9D9490);
  k.loft({level(-0.2f, 0.8f, c * 0.7f), level(0.2f, 0.74f, c), level(0.2f, 0.5f, c * 1.1f), level(0.7f, 0.36f, c),
          level(0.75f, 0.46f, c * 1.15f), level(0.85f, 0.46f, c * 1.2f)},
         {.sides = 8, .end = true});
  k.detail = Detail::None;
  splitCircle(k, {0, 1.12f, -0.2f}, 0.3f, 0.045f, brass);
}
void weirCrown(Kit& k) {  // a crown of sluice bars on a cushion
  k.crease = 60;
  k.ball({0, 0.14f, 0}, {0.36f, 0.14f, 0.36f}, 8, 4, Paint(madder.dip), Paint(madder.main));
  k.crease = 30;
  k.loft({{{0, 0.26f, 0}, vec2(0.21f), brass * 0.8f},
          {{0, 0.36f, 0}, vec2(0.23f), brass},
          {{0, 0.36f, 0}, vec2(0.2f), brass * 0.5f},
          {{0, 0.27f, 0}, vec2(0.19f), brass * 0.4f}},
         {.sides = 12});
  for (i32 i = 0; i < 9; ++i) {
    if (i == 4) continue;  // one is missing
    vec2 c = onCircle(f32(i) * 2 * kPi / 9) * 0.22f;
    k.cone({c.x, 0.35f, c.y}, {c.x * 1.15f, 0.54f, c.y * 1.15f}, 0.03f, 0.012f, 4, brass, brass * 1.2f);
    k.ball({c.x * 1.17f, 0.56f, c.y * 1.17f}, vec3(0.026f), 5, 3, {crystal * 0.8f, 0.4f, 0.8f}, {crystal, 0.4f, 1});
  }
}
void siegeTower(Kit& k) {
  for (f32 x : {1.f, -1.f})
    for (f32 z : {1.f, -1.f}) {
      beam(k, {x * 1.1f, 0.3f, z * 1.1f}, {x * 0.85f, 4.4f, z * 0.85f}, 0.12f, timber, -1, true);
      k.within(move({x * 1.2f, 0.42f, z * 0.9f}) * turnZ(90), [&] {
        k.detail = Detail::Wood;
        k.loft({{{0, -0.09f, 0}, vec2(0.42f), kWood * 0.8f}, {{0, 0.09f, 0}, vec2(0.42f), kWood}},
               {.sides = 10, .start = true, .end = true});
        k.detail = Detail::None;
        k.ball({0, 0, 0}, {0.09f, 0.13f, 0.09f}, 6, 4, kIron, kIron);
      });
    }
  for (i32 floor = 0; floor < 4; ++floor) {
    f32 y = 0.7f + f32(floor) * 1.15f, half = mix(1.1f, 0.85f, f32(floor) / 3.2f);
    k.paint = kWood;
    k.detail = Detail::Wood;
    k.box({0, y, 0}, {half, 0.06f, half});
    k.detail = Detail::None;
    for (f32 s : {1.f, -1.f}) beam(k, {-half, y, s * half}, {half, std::min(y + 1.1f, 4.4f), s * half}, 0.05f, timber, -1, true);
  }
  Random r(8);
  for (f32 z : {1.f, -1.f})  // hides against fire
    for (i32 i = 0; i < 6; ++i) {
      k.paint = uneven(r, rgb(0x8A6A4A), 0.2f);
      k.box({-0.62f + f32(i % 3) * 0.62f, 1.8f + f32(i / 3) * 1.3f, z * 0.98f}, {0.29f, 0.58f, 0.04f}, 0.9f);
    }
  splitCircle(k, {0, 4.9f, 0}, 0.32f, 0.05f, brass);
}
void wayGate(Kit& k) {  // the split circle, big enough to walk through; a thin light hangs in it
  k.detail = Detail::Masonry;
  constexpr f32 kRadius = 1.35f, kMiddle = 1.35f;
  for (i32 i = 0; i < 15; ++i) {
    if (i == 8 || i == 9) continue;  // the piece that is missing
    k.within(move({0, kMiddle, 0}) * turnZ(-52 + f32(i) * 19) * move({kRadius, 0, 0}), [&] {
      k.paint = stone * (0.86f + 0.2f * chance(i, 3));
      k.box({0, 0, 0}, {0.24f + 0.04f * chance(i, 5), kRadius * 0.155f, 0.3f + 0.04f * chance(i, 8)});
    });
  }
  k.detail = Detail::None;
  splitCircle(k, {0, kMiddle, 0}, kRadius - 0.3f, 0.035f, brass);
}
void bench(Kit& k) {
  k.detail = Detail::Wood;
  k.paint = kWood * 1.25f;
  for (f32 z : {-0.14f, 0.06f}) k.box({0, 0.44f, z}, {0.75f, 0.035f, 0.09f});
  k.box({0, 0.78f, -0.3f}, {0.75f, 0.09f, 0.03f});
  k.paint = kWood;
  for (f32 x : {-0.6f, 0.6f}) {
    k.box({x, 0.2f, -0.04f}, {0.05f, 0.22f, 0.2f});
    k.box({x, 0.6f, -0.27f}, {0.045f, 0.3f, 0.03f});
  }
  k.detail = Detail::None;
}
void fieldGate(Kit& k) {  // its hinge is at the origin
  const vec3 wood = rgb(0x7A5C45);
  for (f32 y : {0.3f, 0.58f, 0.86f}) beam(k, {0.04f, y, 0}, {1.5f, y, 0}, 0.035f, wood * 1.1f, -1, true);
  for (f32 x : {0.08f, 1.46f}) beam(k, {x, 0.18f, 0}, {x, 1, 0}, 0.045f, wood, -1, true);
  beam(k, {0.1f, 0.28f, 0.02f}, {1.42f, 0.88f, 0.02f}, 0.03f, wood, -1, true);
}
constexpr f32 kShelterWide = 2.3f, kShelterDeep = 1.8f, kShelterHigh = 2.3f;
void shelterPosts(Kit& k) {
  for (f32 x : {-1.f, 1.f})
    for (f32 z : {-1.f, 1.f}) {
      vec3 foot(x * (kShelterWide - 0.25f), 0, z * (kShelterDeep - 0.25f));
      beam(k, foot - vec3(0, 0.4f, 0), foot + vec3(0, kShelterHigh, 0), 0.09f, timber, -1, true);
    }
}
void shelterRoof(Kit& k) {
  Random r(8);
  auto at = [](f32 t, f32 x) { return vec3(x, kShelterHigh + 1.15f * t, (kShelterDeep + 0.15f) * (1 - t)); };
  shingles(k, r, {8, 13}, kShelterWide + 0.2f, rgb(0x8A6A3C), at);
  for (f32 z : {-1.f, 1.f})
    beam(k, {-kShelterWide, kShelterHigh, z * (kShelterDeep - 0.25f)}, {kShelterWide, kShelterHigh, z * (kShelterDeep - 0.25f)},
         0.08f, timber, -1, true);
  beam(k, {-kShelterWide, kShelterHigh + 1.08f, 0}, {kShelterWide, kShelterHigh + 1.08f, 0}, 0.07f, timber, -1, true);
}
void slideRail(Kit& k) {  // what the gate below runs along
  for (f32 x : {-1.5f, 1.5f, 4.3f}) beam(k, {x, -0.3f, -0.12f}, {x, 1.75f, -0.12f}, 0.09f, timber, -1, true);
  for (f32 y : {0.12f, 1.6f}) beam(k, {-1.6f, y, -0.06f}, {4.4f, y, -0.06f}, 0.05f, kWood, -1, true);
}
void slideGate(Kit& k) {
  planks(k, 1.4f, 0.2f, 1.45f, 9);
  k.paint = kIron;
  for (f32 y : {0.45f, 1.2f}) k.box({0, y, 0.08f}, {1.38f, 0.05f, 0.02f});
  splitCircle(k, {0, 0.82f, 0.12f}, 0.24f, 0.035f, brass);
}
void blanket(Kit& k) {  // with a basket: whoever sits there has time
  k.crease = 60;
  k.sheet(10, 8, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
    Point p = k.point({(u - 0.5f) * 1.7f, 0.05f + 0.02f * std::sin(u * 9) * std::sin(v * 7), (0.5f - v) * 1.3f});
    p.paint.color = (cell.x + cell.y) % 2 ? rgb(0xE3D3B4) : madder.main;
    return p;
  });
  k.detail = Detail::Wood;
  k.loft({{{0.56f, 0.04f, -0.36f}, vec2(0.15f), kWood * 1.1f}, {{0.56f, 0.24f, -0.36f}, vec2(0.2f), kWood * 1.4f}}, {.sides = 9});
  k.detail = Detail::None;
  k.ball({0.56f, 0.2f, -0.36f}, {0.17f, 0.08f, 0.17f}, 8, 4, rgb(0x9C3B30), rgb(0xD9713D), 0.5f, 3);
}
void waterLilies(Kit& k) {  // they float this high above the bottom
  constexpr f32 kWater = 0.56f;
  Random r(4);
  for (i32 i = 0; i < 9; ++i) {
    vec2 at = onCircle(f32(i) * 2.4f) * r.between(0.9f, 1.5f);
    f32 wide = r.between(0.16f, 0.28f);
    vec3 middle(at.x, kWater, at.y);
    k.loft({{middle, vec2(wide), moss.dip * 0.9f}, {middle + vec3(0, 0.02f, 0), vec2(wide * 0.3f), moss.main * 1.1f}},
           {.sides = 9, .end = true});
    if (i % 3 == 0) k.cone(middle, middle + vec3(0, 0.12f, 0), 0.03f, 0.1f, 6, rgb(0xE9A8B8), rgb(0xFFF0EA));
  }
}
void leanRail(Kit& k) {  // for horses, and for backs: who leans stands at the origin
  constexpr f32 kBehind = -0.34f;
  for (f32 x : {-0.95f, 0.95f}) beam(k, {x, -0.3f, kBehind}, {x, 1.02f, kBehind}, 0.07f, timber, 0.06f, true);
  beam(k, {-1.15f, 0.92f, kBehind}, {1.15f, 0.92f, kBehind}, 0.055f, kWood * 1.2f, -1, true);
}
void windChime(Kit& k) {
  beam(k, {0, -0.3f, 0}, {0, 2.5f, 0}, 0.05f, timber, 0.04f, true);
  beam(k, {0, 2.42f, 0}, {0.55f, 2.5f, 0}, 0.03f, timber, 0.02f, true);
  splitCircle(k, {0.5f, 2.2f, 0}, 0.14f, 0.02f, brass);
  for (i32 i = 0; i < 5; ++i) {
    f32 x = 0.4f + 0.05f * f32(i), low = 1.5f + 0.07f * std::abs(f32(i) - 1.5f);
    k.cone({x, 2.08f, 0}, {x, low, 0}, 0.012f, 0.012f, 5, steel, steel * 1.1f);
  }
}
void waySign(Kit& k) {  // where a path leaves the map
  beam(k, {0, -0.3f, 0}, {0.06f, 2.5f, 0}, 0.09f, timber, 0.07f, true);
  k.detail = Detail::Wood;
  for (f32 s : {1.f, -1.f})
    k.within(move({0.05f, s > 0 ? 1.95f : 1.45f, 0.09f}) * turnZ(s * 5), [&] {
      k.plate({{s * -0.25f, -0.15f}, {s * -0.25f, 0.15f}}, {{s * 0.85f, -0.13f}, {s * 0.85f, 0.13f}}, 0.05f, kWood * 1.2f,
              kWood * 1.5f);
    });
  k.detail = Detail::None;
  lantern(k, {0.05f, 2.62f, 0}, 1);
}
void elementStone(Kit& k) {  // grey: its light comes from the map's element
  Random r(5);
  k.crease = 20;
  for (i32 i = 0; i < 6; ++i) {
    f32 tilt = i ? r.between(0.25f, 0.6f) : 0.05f, high = i ? r.between(0.5f, 0.95f) : 1.7f, wide = 0.1f + 0.08f * high;
    vec2 c = onCircle(f32(i) * 1.2f);
    vec3 way = normalize(vec3(c.x * tilt, 1, c.y * tilt)), foot(i ? c.x * 0.22f : 0, -0.1f, i ? c.y * 0.22f : 0);
    k.loft({{foot, vec2(wide * 0.8f), {vec3(0.1f), 0.5f}},
            {foot + way * high * 0.7f, vec2(wide), {vec3(0.2f), 0.5f}},
            {foot + way * high, vec2(0.01f), {vec3(0.32f), 0.5f, 0.2f}}},
           {.sides = 5});
  }
}
void playBall(Kit& k) {  // of leather, with a band; its middle is at the origin
  constexpr f32 kRadius = 0.42f;
  const vec3 leather = rgb(0xE8D9B8), seam = rgb(0xC0552F);
  k.crease = 60;
  k.ball({0, 0, 0}, vec3(kRadius), 14, 10, leather * 0.75f, leather * 1.05f);
  for (f32 turn : {0.f, 90.f}) k.within(turnY(turn) * turnX(90), [&] { splitCircle(k, vec3(0), kRadius, 0.035f, seam, 0, 350); });
}
void playGoal(Kit& k, vec3 cloth) {  // its front is open; behind it hangs a net
  constexpr f32 kHalf = 2.4f, kHigh = 2.1f, kDeep = 1;
  const vec3 white = rgb(0xEDE6D6), net = cloth * 0.8f + 0.15f;
  for (f32 x : {-kHalf, kHalf}) {
    beam(k, {x, -0.3f, 0}, {x, kHigh, 0}, 0.09f, white, -1, true);
    beam(k, {x, kHigh, 0}, {x, 0, -kDeep}, 0.04f, timber, -1, true);
    k.plate({{x, kHigh + 1}, {x + 0.8f, kHigh + 0.75f}}, {{x, kHigh + 0.5f}, {x + 0.8f, kHigh + 0.75f}}, 0.02f, cloth, cloth);
    beam(k, {x, kHigh, 0}, {x, kHigh + 1.1f, 0}, 0.04f, white, -1, true);
  }
  beam(k, {-kHalf - 0.1f, kHigh, 0}, {kHalf + 0.1f, kHigh, 0}, 0.09f, white, -1, true);
  for (i32 i = 1; i < 12; ++i) {
    const f32 x = kHalf * (f32(i) / 6 - 1);
    beam(k, {x, kHigh, 0}, {x, 0, -kDeep}, 0.012f, net);
  }
  for (i32 i = 1; i < 6; ++i) {
    const f32 part = f32(i) / 6;
    beam(k, {-kHalf, kHigh * (1 - part), -kDeep * part}, {kHalf, kHigh * (1 - part), -kDeep * part}, 0.012f, net);
  }
}
void yardLamp(Kit& k, bool burns) {  // stands on the ground, where lamps are kept for whoever has none
  const vec3 stand = rgb(0x8A8480);
  k.crease = 30;
  k.cone({0, -0.1f, 0}, {0, 0.12f, 0}, 0.26f, 0.2f, 8, stand * 0.7f, stand);
  k.cone({0, 0.12f, 0}, {0, 0.62f, 0}, 0.06f, 0.045f, 6, kIron, kIron);
  constexpr f32 kMiddle = 0.95f, kLarge = 2;
  if (burns) return lantern(k, {0, kMiddle, 0}, kLarge);
  k.ball({0, kMiddle, 0}, vec3(0.1f, 0.13f, 0.1f) * kLarge, 7, 4, rgb(0x1E1B26), rgb(0x3A3742));
  k.cone({0, kMiddle + 0.2f, 0}, {0, kMiddle + 0.48f, 0}, 0.28f, 0.04f, 6, kIron, kIron);
  k.cone({0, kMiddle - 0.34f, 0}, {0, kMiddle - 0.2f, 0}, 0.1f, 0.2f, 6, kIron, kIron);
}
void litLamp(Kit& k) { yardLamp(k, true); }
void darkLamp(Kit& k) { yardLamp(k, false); }
void sluiceWheel(Kit& k) {  // lifts something on the other end of a chain
  constexpr f32 kHigh = 1.15f, kRadius = 0.72f;
  const vec3 wood = kWood * 1.2f;
  k.detail = Detail::Masonry;
  k.paint = stone;
  k.box({0, 0.02f, -0.2f}, {0.85f, 0.16f, 0.5f}, 0.9f);
  k.detail = Detail::None;
  for (f32 x : {-0.55f, 0.55f}) beam(k, {x, 0, -0.3f}, {x * 0.5f, kHigh + 0.35f, -0.3f}, 0.1f, timber, -1, true);
  beam(k, {0, kHigh, -0.45f}, {0, kHigh, 0.2f}, 0.09f, kWood, -1, true);
  splitCircle(k, {0, kHigh, 0.06f}, kRadius, 0.09f, brass, -250, 70);
  for (i32 i = 0; i < 4; ++i) {
    const vec2 out = onCircle(rad(f32(i) * 45 + 20)) * (kRadius + 0.2f);
    beam(k, {-out.x, kHigh - out.y, 0.06f}, {out.x, kHigh + out.y, 0.06f}, 0.045f, wood, -1, true);
  }
}
void redGoal(Kit& k) { playGoal(k, rgb(0xC23B2E)); }
void blueGoal(Kit& k) { playGoal(k, rgb(0x2E6FC2)); }
void scythe(Kit& k) {  // stands along y, the grip at the origin
  k.cone({0, -0.95f, 0}, {0, 1.05f, 0}, 0.024f, 0.02f, 6, kWood * 0.5f, kWood * 0.8f);
  k.cone({0, 0.98f, 0}, {0, 1.12f, 0}, 0.035f, 0.03f, 6, kIron, kIron);
  k.plate({{0, 1.12f}, {0.3f, 1.2f}, {0.62f, 1.08f}, {0.86f, 0.78f}},
          {{0, 0.99f}, {0.28f, 1.05f}, {0.55f, 0.95f}, {0.86f, 0.78f}}, 0.016f, {rgb(0xDDE6F2), 0.9f, 0.25f}, darkSteel);
}
}  // namespace

const std::vector<Standing> kThings{{"Bench", bench},
                                    {"FieldGate", fieldGate},
                                    {"ShelterPosts", shelterPosts},
                                    {"ShelterRoof", shelterRoof},
                                    {"WayGate", wayGate},
                                    {"EmberGate", emberGate},
                                    {"WeirGate", weirGate},
                                    {"WeaponStand", weaponStand},
                                    {"WeirCrown", weirCrown},
                                    {"SiegeTower", siegeTower},
                                    {"Brazier", brazier},
                                    {"EmberBridge", emberBridge},
                                    {"BannerPole", bannerPole},
                                    {"SlideRail", slideRail},
                                    {"SlideGate", slideGate},
                                    {"Blanket", blanket},
                                    {"WaterLilies", waterLilies},
                                    {"LeanRail", leanRail},
                                    {"WindChime", windChime},
                                    {"WaySign", waySign},
                                    {"Scythe", scythe},
                                    {"ElementStone", elementStone},
                                    {"PlayBall", playBall},
                                    {"BlueGoal", blueGoal},
                                    {"RedGoal", redGoal},
                                    {"YardLamp", litLamp},
                                    {"DarkLamp", darkLamp},
                                    {"SluiceWheel", sluiceWheel}};

Model makeThing(const Standing& t) {
  Kit k;
  t.make(k);
  Model m = k.finish();
  bakeFigureShade(m, 0.8f, 0.8f);
  return m;
}

// ---- the bar
enum : u8 { Post, Bar };
static constexpr f32 kBarHigh = 0.95f;
const Skeleton& tollBarSkeleton() {
  static const Skeleton s{{"Post", -1, {0, 0, 0}}, {"Bar", Post, {0, kBarHigh, 0}}};
  return s;
}
Model makeTollBar() {
  Kit k;
  for (f32 z : {-0.13f, 0.13f}) beam(k, {0, -0.3f, z}, {0, 1.25f, z}, 0.08f, timber, -1, true);
  beam(k, {3.5f, -0.3f, 0}, {3.5f, 0.88f, 0}, 0.09f, timber, -1, true);
  lantern(k, {3.5f, 1.1f, 0}, 0.9f);
  k.bind = {Bar, Bar, 1};
  constexpr i32 kStripes = 8;
  for (i32 i = 0; i < kStripes; ++i)
    beam(k, {mix(-0.5f, 3.6f, f32(i) / kStripes), kBarHigh, 0}, {mix(-0.5f, 3.6f, f32(i + 1) / kStripes), kBarHigh, 0}, 0.055f,
         i % 2 ? rgb(0xE3D3B4) : madder.main, -1, true);
  k.paint = stone;
  k.box({-0.66f, kBarHigh - 0.04f, 0}, {0.2f, 0.2f, 0.1f});
  Model m = k.finish();
  bakeFigureShade(m, 0.8f, 0.8f);
  return m;
}
ClipData bakeTollBar(bool opens) {
  constexpr i32 kFrames = 36;
  auto& s = tollBarSkeleton();
  std::vector<Pose> poses;
  for (i32 i = 0; i <= kFrames; ++i) {
    f32 t = f32(i) / kFrames, up = smoothstep(0.f, 0.85f, opens ? t : 1 - t),
        swings = std::sin(t * 26) * std::exp(-t * 5) * t * 8;
    poses.push_back({mat4(1), move(s[Bar].at) * turnZ(76 * up + swings)});
  }
  ClipData c = clipOf(poses, s, kFrames / 30.f, false, Bar);
  c.name = opens ? "TollBar-open" : "TollBar-close";
  return c;
}
