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
}  // namespace

const std::vector<Standing> kThings{
    {"Bench", bench},          {"FieldGate", fieldGate},   {"ShelterPosts", shelterPosts}, {"ShelterRoof", shelterRoof},
    {"WayGate", wayGate},      {"EmberGate", emberGate},   {"WeirGate", weirGate},         {"WeaponStand", weaponStand},
    {"WeirCrown", weirCrown},  {"SiegeTower", siegeTower}, {"Brazier", brazier},           {"EmberBridge", emberBridge},
    {"BannerPole", bannerPole}};

Model makeThing(const Standing& t) {
  Kit k;
  t.make(k);
  Model m = k.finish();
  bakeFigureShade(m, 0.8f, 0.8f);
  return m;
}
