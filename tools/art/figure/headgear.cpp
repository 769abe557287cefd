// Headgear tells the trade: the camera looks down, and no two trades share one.
#include "figure/look.h"

namespace {
constexpr Bind kHead{bone::Head, bone::Head, 1};
Ring ring(f32 y, f32 z, f32 x, f32 depth, Paint p, f32 square = 0) { return {{0, y, z}, {x, depth}, p, kHead, square}; }
Ring round(f32 y, f32 radius, Paint p) { return {{0, y, 0}, vec2(radius), p, kHead}; }

void browBand(Kit& k, f32 low, f32 high, Paint p) {
  k.loft({ring(low, 0, 0.136f, 0.144f, p), ring(high, 0, 0.14f, 0.148f, p * 1.15f)}, {.sides = 8, .turn = 0.5f});
}
// A ring that is open on one side, lying in x and z; it is thickest where it is closed.
void splitRing(Kit& k, f32 inner, f32 outer, f32 thick, Paint p) {
  constexpr i32 kSteps = 10;
  auto at = [&](i32 i, f32 radius, f32 y) {
    f32 swell = std::sin(f32(i) * kPi / kSteps);
    vec2 c = onCircle(rad(-40 + f32(i) * 26));
    f32 r = inner + (radius - inner) * (0.3f + 0.7f * swell);
    return k.point({c.x * r, y * (0.2f + swell), c.y * r});
  };
  for (f32 up : {1.f, -1.f}) {
    k.shape();
    for (i32 i = 0; i < kSteps; ++i) {
      Point a = at(i, inner, up * thick), b = at(i + 1, inner, up * thick), c = at(i + 1, outer, 0), d = at(i, outer, 0);
      a.paint = b.paint = p * 0.75f;
      up < 0 ? k.quad(a, b, c, d) : k.quad(a, d, c, b);
    }
  }
}

void candleBrim(Kit& k, const Look& l) {  // wide flat brim, candles all around
  Paint felt = l.cloth() * 0.8f;
  k.loft({ring(1.69f, 0, 0.14f, 0.148f, felt * 0.5f), round(1.675f, 0.265f, felt * 0.6f), round(1.695f, 0.27f, l.trim),
          round(1.705f, 0.25f, felt), ring(1.72f, 0, 0.15f, 0.155f, felt * 1.3f), ring(1.8f, 0, 0.13f, 0.135f, felt * 1.2f),
          ring(1.85f, 0, 0.06f, 0.065f, felt * 1.3f)},
         {.sides = 10, .end = true});
  for (i32 i = 0; i < 8; ++i) {
    vec2 c = onCircle((f32(i) + 0.5f) * kPi / 4) * 0.205f;
    f32 high = 0.06f + 0.035f * chance(i, 3);
    vec3 foot(c.x, 1.695f, c.y), wick = foot + vec3(0, high, 0);
    k.cone(foot, wick, 0.023f, 0.02f, 4, palette::bone * 0.85f, palette::bone * 1.1f);
    k.cone(wick + vec3(0, 0.02f, 0), wick + vec3(0, 0.075f, 0), 0.02f, 0.001f, 3, {palette::ember, 0, 1},
           {palette::emberBright, 0, 1.2f});
  }
}
void crest(Kit& k, const Look& l) {  // closed helm with a slit and a swept fin
  Paint m = l.metal;
  k.loft({ring(1.43f, 0.01f, 0.115f, 0.12f, m * 0.55f, 0.25f), ring(1.47f, 0.014f, 0.122f, 0.134f, l.trim, 0.25f),
          ring(1.495f, 0.014f, 0.122f, 0.134f, l.trim, 0.25f), ring(1.495f, 0.014f, 0.122f, 0.134f, m, 0.2f),
          ring(1.58f, 0.008f, 0.128f, 0.142f, m, 0.1f), ring(1.7f, 0, 0.128f, 0.138f, m),
          ring(1.79f, -0.01f, 0.09f, 0.105f, m * 1.1f), ring(1.845f, -0.02f, 0.02f, 0.03f, m * 1.1f)},
         {.sides = 8, .start = true, .end = true, .turn = 0.5f, .bend = [](vec3 p, f32, i32 r) {
            if (r > 0 && r < 6 && p.z > 0.1f) p.z += 0.025f;
            return p;
          }});
  k.paint = palette::ink;
  k.mirrored([&] {
    k.shape();
    k.quad(k.point({0, 1.6f, 0.178f}), k.point({0.085f, 1.607f, 0.146f}), k.point({0.085f, 1.637f, 0.144f}),
           k.point({0, 1.63f, 0.176f}));
  });
  k.within(move({0, 1.72f, 0}) * turnY(-90), [&] {
    k.plate({{0.17f, -0.02f}, {0.13f, 0.12f}, {-0.06f, 0.21f}, {-0.36f, 0.06f}},
            {{0.12f, -0.04f}, {0.06f, 0.06f}, {-0.06f, 0.09f}, {-0.33f, 0.04f}}, 0.03f, l.cloth() * 1.3f, l.cloth() * 0.9f);
  });
}
void feathers(Kit& k, const Look& l) {
  browBand(k, 1.665f, 1.72f, l.leather);
  k.mirrored([&] {
    k.within(move({0.125f, 1.7f, -0.01f}) * turnZ(-16) * turnX(-52) * turnY(70), [&] {
      k.plate({{-0.012f, 0}, {-0.045f, 0.12f}, {-0.05f, 0.28f}, {0, 0.46f}},
              {{0.012f, 0}, {0.03f, 0.12f}, {0.035f, 0.28f}, {0, 0.46f}}, 0.012f, l.second, l.cloth() * 1.3f);
    });
  });
}
void horns(Kit& k, const Look& l) {  // open helm, horns that rise into a crescent
  Paint m = l.metal;
  k.loft({ring(1.5f, -0.03f, 0.132f, 0.115f, m * 0.7f), ring(1.64f, -0.02f, 0.137f, 0.133f, m), ring(1.71f, 0, 0.141f, 0.152f, m),
          ring(1.79f, -0.005f, 0.112f, 0.126f, m * 1.1f), ring(1.84f, -0.01f, 0.02f, 0.03f, m)},
         {.sides = 8, .end = true, .turn = 0.5f, .bend = [](vec3 p, f32, i32 r) {
            if (r < 2 && p.z > 0) p = {p.x, p.y + (r ? 0.03f : 0.12f), p.z * 0.15f};
            return p;
          }});
  k.mirrored([&] {
    Paint c = l.trim;
    k.loft({{{0.11f, 1.73f, 0.02f}, vec2(0.042f), c * 0.6f, kHead},
            {{0.23f, 1.78f, -0.02f}, vec2(0.036f), c, kHead},
            {{0.28f, 1.9f, -0.11f}, vec2(0.023f), c, kHead},
            {{0.23f, 2.02f, -0.19f}, vec2(0.002f), c * 1.2f, kHead}},
           {.sides = 5});
  });
}
void hood(Kit& k, const Look& l) {
  Paint c = l.cloth();
  k.crease = 60;
  k.loft({{{0, 1.42f, -0.03f}, {0.155f, 0.14f}, c * 0.8f, {bone::Chest, bone::Head, 0.5f}},
          ring(1.54f, -0.035f, 0.13f, 0.125f, c),
          ring(1.66f, -0.012f, 0.148f, 0.163f, c),
          ring(1.77f, -0.015f, 0.128f, 0.152f, c * 1.2f),
          ring(1.85f, -0.07f, 0.06f, 0.08f, c * 1.2f),
          {{0, 1.86f, -0.2f}, {0.015f, 0.02f}, l.second, {bone::Head, bone::Hair, 0.4f}}},
         {.sides = 9, .end = true, .axis = {1, 0, 0}, .turn = 0.25f, .bend = [](vec3 p, f32, i32 r) {
            if (r == 1 && p.z > 0) p = {p.x, p.y + 0.02f, p.z * 0.3f};
            return p;
          }});
}
void lampHoop(Kit& k, const Look& l) {  // a hoop from ear to ear, its lamp hangs above the brow
  browBand(k, 1.655f, 1.7f, l.trim);
  std::vector<Ring> hoop;
  for (i32 i = 0; i <= 10; ++i) {
    vec2 c = onCircle(kPi * f32(i) / 10);
    hoop.push_back({{c.x * 0.165f, 1.69f + c.y * 0.27f, 0.02f + c.y * 0.1f},
                    vec2(0.014f + 0.008f * c.y),
                    l.trim * (0.8f + 0.4f * c.y),
                    kHead});
  }
  k.loft(hoop, {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
  k.cone({0, 1.9f, 0.125f}, {0, 1.955f, 0.12f}, 0.042f, 0.008f, 6, palette::darkSteel * 0.5f, palette::darkSteel);
  k.ball({0, 1.865f, 0.125f}, {0.036f, 0.045f, 0.036f}, 6, 4, {palette::ember, 0, 1.2f}, {palette::emberBright, 0, 1.3f});
  k.cone({0, 1.81f, 0.125f}, {0, 1.83f, 0.125f}, 0.022f, 0.036f, 6, palette::darkSteel * 0.5f, palette::darkSteel);
}
void bellCap(Kit& k, const Look& l) {  // a bell that is worn: flared rim, a loop on top
  Paint m = l.trim;
  k.loft({ring(1.6f, 0, 0.15f, 0.155f, m * 0.4f), ring(1.585f, 0, 0.205f, 0.21f, m * 0.75f), ring(1.605f, 0, 0.2f, 0.205f, m),
          ring(1.66f, 0, 0.158f, 0.165f, m), ring(1.68f, 0, 0.16f, 0.167f, l.cloth()), ring(1.71f, 0, 0.153f, 0.16f, l.cloth()),
          ring(1.71f, 0, 0.15f, 0.157f, m), ring(1.82f, 0, 0.125f, 0.13f, m * 1.1f), ring(1.88f, 0, 0.07f, 0.075f, m * 1.2f),
          ring(1.895f, 0, 0.01f, 0.01f, m * 1.2f)},
         {.sides = 10, .axis = {1, 0, 0}, .turn = 0.5f, .bend = [](vec3 p, f32, i32 r) {
            if (r < 3 && p.z > 0.05f) p.y += 0.075f;  // lifted over the brow
            return p;
          }});
  std::vector<Ring> loop;
  for (i32 i = 0; i <= 6; ++i) {
    vec2 c = onCircle(kPi * f32(i) / 6) * vec2(0.035f, 0.05f);
    loop.push_back({{c.x, 1.885f + c.y, -0.01f}, vec2(0.012f), m, kHead});
  }
  k.loft(loop, {.sides = 4, .axis = {0, 0, 1}});
}
void foolsCap(Kit& k, const Look& l) {  // two drooping points of two colours, half a mask
  Paint sides[] = {l.cloth(), Paint(l.second)};
  k.crease = 60;
  k.loft({ring(1.655f, -0.005f, 0.14f, 0.148f, l.trim), ring(1.69f, -0.005f, 0.144f, 0.152f, l.trim),
          ring(1.69f, -0.005f, 0.14f, 0.148f, sides[0] * 0.9f), ring(1.8f, -0.005f, 0.125f, 0.13f, sides[0]),
          ring(1.85f, -0.01f, 0.05f, 0.06f, sides[0])},
         {.sides = 8, .end = true, .turn = 0.5f});
  for (i32 side = 0; side < 2; ++side) {
    f32 x = side ? -1 : 1;
    Paint c = sides[side];
    u8 tip = side ? u8(bone::Head) : u8(bone::Hair);
    k.loft({{{x * 0.02f, 1.8f, -0.01f}, {0.09f, 0.08f}, c, kHead},
            {{x * 0.13f, 1.87f, -0.02f}, {0.075f, 0.07f}, c * 1.15f, kHead},
            {{x * 0.24f, 1.85f, -0.03f}, {0.055f, 0.05f}, c, kHead},
            {{x * 0.3f, 1.74f, -0.04f}, {0.032f, 0.03f}, c * 0.9f, {bone::Head, tip, 0.6f}},
            {{x * 0.315f, 1.66f, -0.04f}, vec2(0.01f), c * 0.8f, {bone::Head, tip, 0.5f}}},
           {.sides = 6, .end = true, .axis = {0, 0, 1}});
    k.bind = {bone::Head, tip, 0.5f};
    k.ball({x * 0.315f, 1.635f, -0.04f}, vec3(0.026f), 6, 4, l.trim * 0.8f, l.trim * 1.2f);
    k.bind = kHead;
  }
  if (!l.halfMask) return;
  k.crease = 30;
  k.sheet(3, 3, Kit::Front, [&](f32 u, f32 v, ivec2) {  // over the left half of the face
    Point p = k.point({mix(0.004f, 0.098f, u), mix(1.548f, 1.665f, v), 0.146f - 0.045f * u * u - 0.012f * v});
    p.paint = Paint(palette::bone * (0.9f + 0.2f * v), 0.3f);
    return p;
  });
  k.shape();
  k.paint = palette::ink;
  k.quad(k.point({0.03f, 1.585f, 0.147f}), k.point({0.062f, 1.59f, 0.137f}), k.point({0.06f, 1.614f, 0.135f}),
         k.point({0.032f, 1.61f, 0.145f}));
}
void cone(Kit& k, const Look& l) {  // wide lacquered hat: a disc from above
  Paint c(l.dye.main, 0.35f);
  k.loft({round(1.665f, 0.2f, l.leather * 0.6f), round(1.655f, 0.33f, l.leather * 0.6f), round(1.66f, 0.335f, l.trim),
          round(1.69f, 0.27f, l.trim), round(1.69f, 0.27f, c), round(1.78f, 0.15f, c * 1.2f), round(1.9f, 0.01f, l.trim)},
         {.sides = 10});
}
void squareCap(Kit& k, const Look& l) {  // a flat square board on a tight cap, with a tassel
  Paint c = l.cloth();
  browBand(k, 1.655f, 1.76f, c * 0.8f);
  k.within(move({0, 1.8f, -0.01f}) * turnX(-7) * turnY(45), [&] {
    auto board = [&](f32 y, f32 half, Paint p) { return Ring{{0, y, 0}, vec2(half), p, kHead}; };
    k.crease = 20;
    k.loft({board(-0.05f, 0.12f, c * 0.6f), board(-0.016f, 0.27f, c * 0.6f), board(-0.014f, 0.285f, l.trim),
            board(0.014f, 0.285f, l.trim), board(0.014f, 0.275f, c * 1.1f)},
           {.sides = 4, .end = true});
    k.ball({0, 0.02f, 0}, {0.025f, 0.015f, 0.025f}, 6, 3, l.trim, l.trim);
  });
  k.loft({{{0, 1.825f, -0.01f}, vec2(0.009f), l.trim, kHead},
          {{0.19f, 1.835f, 0.08f}, vec2(0.009f), l.trim, kHead},
          {{0.215f, 1.72f, 0.1f}, vec2(0.012f), l.trim, kHead},
          {{0.215f, 1.62f, 0.1f}, vec2(0.026f), l.trim * 1.2f, kHead}},
         {.sides = 4, .end = true});
}
void crescent(Kit& k, const Look& l) {  // carried behind the head, open at the top
  k.paint = l.trim;
  k.within(move({0, 1.76f, -0.15f}) * turnX(-62), [&] { splitRing(k, 0.19f, 0.295f, 0.014f, l.trim); });
  browBand(k, 1.665f, 1.71f, l.trim);
  Paint gem(l.dye.main * 1.6f + 0.1f, 0.5f, 0.6f);
  k.ball({0, 1.7f, 0.15f}, {0.02f, 0.028f, 0.014f}, 5, 3, gem, gem);
}
void shavings(Kit& k, const Look& l) {  // curled strips of pale wood, fanned from ear to ear
  Paint wood = rgb(0xE2C08A);
  browBand(k, 1.66f, 1.71f, l.leather);
  for (i32 i = 0; i < 9; ++i) {
    f32 lean = (f32(i) - 4) * 21, curl = 150 + 40 * chance(i, 7);
    k.within(move({0, 1.74f, -0.02f}) * turnZ(-lean) * move({0, 0.07f, 0}), [&] {
      k.sheet(1, 6, Kit::Both, [&](f32 u, f32 v, ivec2) {
        f32 turn = rad(curl * std::max(0.f, v - 0.35f) / 0.65f), radius = 0.05f;
        vec3 up(0, 0.17f * std::min(v, 0.35f) / 0.35f + radius * std::sin(turn), -radius * (1 - std::cos(turn)));
        Point p = k.point(up + vec3((0.5f - u) * (0.062f - 0.02f * v), 0, i % 2 ? 0.01f : -0.01f));
        p.paint = wood * (0.8f + 0.35f * v + 0.1f * f32(i % 2));
        return p;
      });
    });
  }
}
void linenCap(Kit& k, const Look& l) {
  Paint c = l.cloth();
  k.crease = 60;
  k.loft({ring(1.57f, -0.04f, 0.132f, 0.12f, c * 0.8f), ring(1.68f, -0.01f, 0.15f, 0.157f, c),
          ring(1.76f, -0.01f, 0.135f, 0.145f, c * 1.1f), ring(1.84f, -0.03f, 0.05f, 0.06f, c * 1.15f)},
         {.sides = 8, .end = true, .turn = 0.5f, .bend = [](vec3 p, f32, i32 r) {
            if (r == 0 && p.z > 0) p = {p.x, p.y + 0.1f, p.z * 0.8f};
            return p;
          }});
}
void rivetedHelm(Kit& k, const Look& l) {  // kettle hat over a mail collar
  Paint m = l.metal;
  k.loft({{{0, 1.42f, -0.01f}, {0.15f, 0.14f}, m * 0.4f, {bone::Chest, bone::Head, 0.5f}},
          ring(1.52f, 0, 0.122f, 0.128f, m * 0.5f),
          ring(1.62f, 0, 0.13f, 0.135f, m * 0.55f)},
         {.sides = 8, .turn = 0.5f});
  k.paint = palette::ink;
  k.mirrored([&] {
    k.shape();
    k.quad(k.point({0.012f, 1.585f, 0.134f}), k.point({0.07f, 1.588f, 0.125f}), k.point({0.07f, 1.612f, 0.127f}),
           k.point({0.012f, 1.61f, 0.136f}));
  });
  k.loft({ring(1.65f, 0, 0.14f, 0.145f, m * 0.5f), ring(1.625f, 0, 0.215f, 0.22f, m * 0.8f),
          ring(1.64f, 0, 0.217f, 0.222f, l.trim), ring(1.68f, 0, 0.143f, 0.15f, m),
          ring(1.77f, -0.005f, 0.118f, 0.125f, m * 1.1f), ring(1.85f, -0.01f, 0.02f, 0.02f, m * 1.2f)},
         {.sides = 10});
  for (i32 i = 0; i < 10; ++i) {
    vec2 c = onCircle((f32(i) + 0.5f) * kPi / 5) * 0.146f;
    k.ball({c.x, 1.695f, c.y}, vec3(0.012f), 4, 2, l.trim, l.trim * 1.2f);
  }
}
void cloverHelm(Kit& k, const Look& l) {
  linenCap(k, l);
  for (i32 i = 0; i < 4; ++i)
    k.within(move({0, 1.83f, -0.02f}) * turnY(f32(i) * 90 + 45) * turnX(70), [&] {
      k.plate({{-0.01f, 0}, {-0.075f, 0.08f}, {-0.05f, 0.15f}, {0, 0.125f}},
              {{0.01f, 0}, {0.075f, 0.08f}, {0.05f, 0.15f}, {0, 0.126f}}, 0.02f, Paint(rgb(0x6FA052)), Paint(rgb(0x456E3C)));
    });
}
void harvestCrown(Kit& k, const Look& l) {  // ears of corn
  browBand(k, 1.69f, 1.73f, l.leather);
  for (i32 i = 0; i < 12; ++i)
    k.within(turnY(f32(i) * 30) * move({0, 1.72f, 0.145f}) * turnX(22), [&] {
      k.plate({{-0.008f, 0}, {-0.022f, 0.06f}, {0, 0.14f}}, {{0.008f, 0}, {0.022f, 0.06f}, {0, 0.141f}}, 0.016f,
              Paint(rgb(0xE6C36A)), Paint(rgb(0xB98A3C)));
    });
}
}  // namespace

void addHeadgear(Kit& k, const Look& l) {
  static constexpr void (*kMakers[])(Kit&, const Look&) = {nullptr,  candleBrim, crest,       feathers,   horns,       hood,
                                                           lampHoop, bellCap,    foolsCap,    cone,       squareCap,   crescent,
                                                           shavings, linenCap,   rivetedHelm, cloverHelm, harvestCrown};
  k.crease = 35;
  k.bind = kHead;
  if (auto make = kMakers[size_t(l.headgear)]) make(k, l);
}
