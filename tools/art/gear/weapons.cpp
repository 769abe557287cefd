#include "engine/core/log.h"
#include "gear/gear.h"
#include "kit/bake.h"

using namespace palette;
using Outline = std::vector<vec2>;

namespace {
const Paint kGlass(rgb(0x8FD2C8), 0.9f, 0.18f), kLitGlass(rgb(0xC8F0E4), 0.9f, 0.35f), kFlame(ember, 0, 1),
    kFlameTip(emberBright, 0, 1.2f);
const Paint kAsh(rgb(0x9A6E4A)), kDark(rgb(0x4A3428)), kIron(rgb(0x5C5A66), 0.7f);

void handle(Kit& k, f32 low, f32 high, f32 radius, Paint p = leather) {
  k.cone({0, low, 0}, {0, high, 0}, radius, radius * 0.9f, 6, p * 0.7f, p);
}
void pommel(Kit& k, f32 y, f32 radius, Paint p = brass) { k.ball({0, y, 0}, vec3(radius), 6, 4, p * 0.7f, p); }
void wings(Kit& k, f32 y, f32 wide, Paint p) {  // a guard that sweeps up on both sides
  k.within(move({0, y, 0}), [&] {
    k.plate({{-0.02f, -0.02f}, {-0.1f * wide, 0.03f}, {-0.13f * wide, 0.075f}},
            {{0.02f, -0.035f}, {0, -0.01f}, {-0.09f * wide, 0.05f}}, 0.022f, p, p * 1.1f);
    k.plate({{-0.02f, -0.035f}, {0, -0.01f}, {0.09f * wide, 0.05f}},
            {{0.02f, -0.02f}, {0.1f * wide, 0.03f}, {0.13f * wide, 0.075f}}, 0.022f, p, p * 1.1f);
  });
}
void leafBlade(Kit& k, f32 from, f32 length, f32 wide, Paint edge, Paint ridge, f32 thick = 0.016f) {
  auto at = [&](f32 x, f32 y) { return vec2(x * wide, from + y * length); };
  k.plate({at(-0.03f, 0), at(-0.036f, 0.28f), at(-0.05f, 0.68f), at(-0.045f, 0.8f), at(0.01f, 1)},
          {at(0.03f, 0), at(0.03f, 0.28f), at(0.034f, 0.68f), at(0.03f, 0.8f), at(0.012f, 1)}, thick, edge, ridge);
}
void arc(Kit& k, vec3 center, f32 radius, f32 from, f32 to, f32 thick, Paint p, i32 steps = 9, bool lying = false) {
  std::vector<Ring> rings;
  for (i32 i = 0; i <= steps; ++i) {
    f32 part = f32(i) / f32(steps);
    vec2 c = onCircle(rad(mix(from, to, part))) * radius;
    rings.push_back({center + (lying ? vec3(c.x, 0, c.y) : vec3(c, 0)), vec2(thick * (0.55f + 0.45f * std::sin(kPi * part))),
                     p * (0.8f + 0.3f * part)});
  }
  k.loft(rings, {.sides = 4, .start = true, .end = true, .axis = lying ? vec3(0, 1, 0) : vec3(0, 0, 1)});
}
void flame(Kit& k, vec3 foot, f32 high) {
  k.cone(foot, foot + vec3(0, high * 0.4f, 0), high * 0.12f, high * 0.24f, 5, kFlame, kFlame);
  k.cone(foot + vec3(0, high * 0.4f, 0), foot + vec3(0, high, 0), high * 0.24f, 0.002f, 5, kFlame, kFlameTip);
}
void stone(Kit& k, vec3 at, f32 size, vec3 color, f32 glow = 1) {
  k.ball(at, vec3(0.6f, 1, 0.6f) * size, 5, 4, Paint(color * 0.7f, 0.4f, glow), Paint(color * 1.3f + 0.1f, 0.4f, glow));
}
void sword(Kit& k, f32 large, f32 wide, Paint edge, Paint ridge, Paint guard = brass) {
  handle(k, -0.1f * large, 0.07f, 0.018f);
  pommel(k, -0.12f * large, 0.03f, guard);
  wings(k, 0.08f, wide, guard);
  leafBlade(k, 0.08f, 0.8f * large, wide, edge, ridge);
}

void reedKnife(Kit& k) {
  handle(k, -0.07f, 0.05f, 0.016f, kAsh);
  k.cone({0, 0.045f, 0}, {0, 0.07f, 0}, 0.03f, 0.026f, 6, brass, brass);
  k.plate({{-0.018f, 0.07f}, {-0.03f, 0.22f}, {0.005f, 0.42f}}, {{0.018f, 0.07f}, {0.02f, 0.22f}, {0.008f, 0.42f}}, 0.012f, blade,
          blade * 0.55f);
}
void ferrymansBlade(Kit& k) { sword(k, 1, 1.1f, blade, blade * 0.55f); }
void ferrymansBladeGlass(Kit& k) { sword(k, 1.05f, 1.25f, kLitGlass, kGlass, steel); }
void willowFoil(Kit& k) {
  handle(k, -0.09f, 0.05f, 0.015f, kDark);
  pommel(k, -0.1f, 0.022f, steel);
  k.ball({0, 0.05f, 0}, {0.055f, 0.02f, 0.055f}, 8, 3, steel * 0.7f, steel);
  arc(k, {0, -0.02f, 0}, 0.07f, -80, 80, 0.008f, steel, 6);
  k.plate({{-0.012f, 0.07f}, {-0.014f, 0.5f}, {0.001f, 0.92f}}, {{0.012f, 0.07f}, {0.01f, 0.5f}, {0.003f, 0.92f}}, 0.01f, blade,
          blade * 0.6f);
}
void windowSword(Kit& k) {  // a leaded window to swing: panes between bars
  handle(k, -0.2f, 0.08f, 0.02f, kDark);
  pommel(k, -0.22f, 0.035f, steel);
  wings(k, 0.1f, 1.5f, steel);
  const vec3 panes[] = {rgb(0x8FD2C8), rgb(0xE0A650), rgb(0x9A86C8), rgb(0x6FB0D8)};
  for (i32 i = 0; i < 5; ++i) {
    f32 y = 0.12f + f32(i) * 0.2f, low = 0.06f + 0.014f * f32(i), high = i == 4 ? 0.004f : 0.074f + 0.014f * f32(i);
    Paint pane(panes[i % 4], 0.85f, 0.3f);
    k.plate({{-low, y}, {-high, y + 0.2f}}, {{low, y}, {high, y + 0.2f}}, 0.014f, pane * 1.2f, pane * 0.8f);
    k.within(move({0, y, 0}), [&] { k.paint = kIron, k.box({0, 0, 0}, {low + 0.008f, 0.009f, 0.018f}); });
  }
}
void shardBlade(Kit& k) {
  handle(k, -0.1f, 0.06f, 0.018f, kDark);
  k.cone({0, 0.05f, 0}, {0, 0.09f, 0}, 0.045f, 0.03f, 6, steel, steel);
  k.plate({{-0.045f, 0.08f}, {-0.075f, 0.3f}, {-0.03f, 0.52f}, {-0.028f, 0.8f}},
          {{0.03f, 0.08f}, {0.03f, 0.34f}, {0.055f, 0.55f}, {-0.02f, 0.81f}}, 0.024f, kLitGlass, kGlass);
}
void cargoHook(Kit& k) {
  k.within(turnZ(90), [&] { handle(k, -0.07f, 0.07f, 0.02f, kAsh); });
  k.cone({0, 0, 0}, {0, 0.1f, 0}, 0.014f, 0.014f, 5, kIron, steel);
  std::vector<Ring> hook;
  for (i32 i = 0; i <= 7; ++i) {
    vec2 c = onCircle(rad(180 - f32(i) * 33)) * 0.1f;
    hook.push_back({{c.x + 0.1f, 0.1f + c.y * 1.3f + f32(i) * 0.012f, 0},
                    vec2(mix(0.019f, 0.003f, f32(i) / 7)),
                    steel * (0.8f + 0.05f * f32(i))});
  }
  k.loft(hook, {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
}
void pickaxe(Kit& k) {
  handle(k, -0.12f, 0.52f, 0.02f, kAsh);
  std::vector<Ring> head;
  for (i32 i = 0; i <= 6; ++i) {
    f32 t = f32(i) / 3 - 1;
    head.push_back({{t * 0.26f, 0.5f - 0.08f * t * t, 0},
                    vec2(0.03f * (1.05f - std::abs(t)), 0.026f * (1.1f - std::abs(t))),
                    kIron * (0.9f + 0.5f * std::abs(t)),
                    {},
                    0.6f});
  }
  k.loft(head, {.sides = 4, .start = true, .end = true, .axis = {0, 0, 1}, .turn = 0.5f});
}
void twoManSaw(Kit& k) {  // with a grip at both ends; the teeth are the edge
  for (f32 y : {0.f, 1.34f}) {
    handle(k, y - 0.1f, y + 0.1f, 0.022f, kAsh);
    pommel(k, y + (y > 0 ? 0.11f : -0.11f), 0.028f, brass);
  }
  Outline back, teeth;
  for (i32 i = 0; i <= 16; ++i) {
    f32 t = f32(i) / 16, y = 0.14f + t * 1.06f;
    back.push_back({-0.03f - 0.035f * std::sin(kPi * t), y});
    teeth.push_back({0.075f + 0.03f * std::sin(kPi * t) + (i & 1 ? 0.035f : 0), y});
  }
  k.plate(back, teeth, 0.008f, blade, blade * 0.6f);
}
void stageDagger(Kit& k) {
  handle(k, -0.06f, 0.04f, 0.015f, madder.main);
  stone(k, {0, -0.08f, 0}, 0.028f, rgb(0xD9953E), 0.2f);
  wings(k, 0.045f, 0.7f, brass);
  k.plate({{-0.016f, 0.05f}, {-0.03f, 0.16f}, {-0.016f, 0.26f}, {0, 0.42f}},
          {{0.016f, 0.05f}, {0.012f, 0.16f}, {0.026f, 0.26f}, {0.003f, 0.42f}}, 0.012f, blade, blade * 0.6f);
}
void vigilBlade(Kit& k) {  // a ring of light where the blade begins
  handle(k, -0.11f, 0.06f, 0.018f, kDark);
  pommel(k, -0.13f, 0.028f, steel);
  arc(k, {0, 0.17f, 0}, 0.085f, -60, 240, 0.02f, brass, 10);
  stone(k, {0, 0.17f, 0}, 0.04f, ember, 1);
  leafBlade(k, 0.26f, 0.72f, 1.15f, blade * 1.1f, blade * 0.7f);
}
void masterworkBlade(Kit& k) {
  sword(k, 1.18f, 1.4f, blade * 1.15f, Paint(rgb(0xC9A45E), 0.95f), brass);
  stone(k, {0, 0.1f, 0.02f}, 0.032f, rgb(0xB4482E), 0.5f);
  stone(k, {0, -0.17f, 0}, 0.03f, rgb(0xB4482E), 0.5f);
}
void seedbedSabre(Kit& k) {
  handle(k, -0.09f, 0.06f, 0.018f, moss.main);
  arc(k, {0.01f, -0.01f, 0}, 0.085f, -100, 80, 0.011f, brass, 7);
  k.plate({{-0.024f, 0.06f}, {-0.05f, 0.3f}, {-0.02f, 0.6f}, {0.09f, 0.88f}},
          {{0.024f, 0.06f}, {0.012f, 0.3f}, {0.05f, 0.58f}, {0.1f, 0.87f}}, 0.014f, blade, Paint(rgb(0x93A878), 0.9f));
}
void axeHead(Kit& k, f32 y, f32 size) {
  k.within(move({0, y, 0}) * glm::scale(mat4(1), vec3(size)), [&] {
    k.plate({{0, -0.07f}, {-0.06f, -0.09f}, {-0.15f, -0.17f}, {-0.2f, -0.05f}},
            {{0, 0.07f}, {-0.06f, 0.08f}, {-0.13f, 0.17f}, {-0.205f, 0.06f}}, 0.03f, blade, blade * 0.55f);
    k.plate({{0, -0.05f}, {0.06f, -0.04f}, {0.16f, 0.03f}}, {{0, 0.05f}, {0.06f, 0.04f}, {0.165f, 0.04f}}, 0.025f, blade,
            blade * 0.55f);
  });
}
void hedgeAxe(Kit& k) {
  handle(k, -0.2f, 0.62f, 0.02f, kAsh);
  axeHead(k, 0.52f, 0.95f);
}
void fullersMallet(Kit& k) {
  handle(k, -0.16f, 0.5f, 0.02f, kAsh);
  k.within(move({0, 0.52f, 0}) * turnZ(90), [&] {
    k.loft({{{0, -0.17f, 0}, vec2(0.085f), brass},
            {{0, -0.14f, 0}, vec2(0.09f), brass},
            {{0, -0.14f, 0}, vec2(0.08f), kAsh * 0.8f},
            {{0, 0.14f, 0}, vec2(0.08f), kAsh},
            {{0, 0.14f, 0}, vec2(0.09f), brass},
            {{0, 0.17f, 0}, vec2(0.085f), brass}},
           {.sides = 8, .start = true, .end = true});
  });
}
void halfringMace(Kit& k) {
  handle(k, -0.14f, 0.46f, 0.019f, kDark);
  arc(k, {0, 0.6f, 0}, 0.14f, -230, 50, 0.042f, Paint(rgb(0xA79A90), 0.3f), 10);
  stone(k, {0, 0.6f, 0}, 0.055f, ember, 0.8f);
}
void droversGoad(Kit& k) {
  handle(k, -0.3f, 0.78f, 0.018f, kAsh);
  k.cone({0, 0.77f, 0}, {0, 0.95f, 0}, 0.028f, 0.002f, 5, steel, steel * 1.2f);
  arc(k, {0.07f, 0.74f, 0}, 0.075f, 180, 20, 0.016f, steel, 6);
  k.within(move({0, 0.66f, 0}), [&] {
    k.plate({{-0.02f, 0.03f}, {-0.08f, -0.07f}, {-0.05f, -0.2f}}, {{0, 0.03f}, {0, -0.07f}, {-0.035f, -0.2f}}, 0.01f,
            Paint(madder.main * 1.3f), Paint(madder.main));
  });
}
void clapperMace(Kit& k) {  // the tongue of a bell
  handle(k, -0.12f, 0.42f, 0.02f, Paint(rgb(0x6A5048), 0.5f));
  arc(k, {0, -0.16f, 0}, 0.045f, -90, 270, 0.013f, brass, 8);
  k.loft({{{0, 0.4f, 0}, vec2(0.03f), brass * 0.8f},
          {{0, 0.5f, 0}, vec2(0.095f), brass},
          {{0, 0.58f, 0}, vec2(0.115f), brass * 1.1f},
          {{0, 0.66f, 0}, vec2(0.08f), brass * 1.1f},
          {{0, 0.7f, 0}, vec2(0.05f), brass * 0.9f},
          {{0, 0.76f, 0}, vec2(0.05f), brass * 1.2f}},
         {.sides = 8, .start = true, .end = true});
}
void lampPole(Kit& k) {
  k.cone({0, -0.75f, 0}, {0, 0.95f, 0}, 0.018f, 0.016f, 6, kDark, kAsh);
  k.plate({{-0.015f, 0.93f}, {-0.07f, 1.04f}, {-0.03f, 1.18f}, {0, 1.42f}},
          {{0.015f, 0.93f}, {0.07f, 1.04f}, {0.03f, 1.18f}, {0.001f, 1.42f}}, 0.02f, blade, blade * 0.55f);
  arc(k, {0.085f, 0.86f, 0}, 0.085f, 180, 30, 0.014f, brass, 6);
  k.cone({0.16f, 0.86f, 0}, {0.16f, 0.9f, 0}, 0.045f, 0.01f, 6, kIron, kIron);
  k.ball({0.16f, 0.82f, 0}, {0.036f, 0.048f, 0.036f}, 6, 4, kFlame, kFlameTip);
  pommel(k, -0.77f, 0.03f);
}
void longHayfork(Kit& k) {
  k.cone({0, -0.7f, 0}, {0, 0.9f, 0}, 0.019f, 0.017f, 6, kDark, kAsh);
  for (f32 x : {-1.f, 0.f, 1.f})
    k.loft({{{0, 0.88f, 0}, vec2(0.02f), kIron},
            {{x * 0.09f, 0.98f, 0}, vec2(0.016f), kIron * 1.2f},
            {{x * 0.1f, 1.3f, 0.03f}, vec2(0.003f), steel}},
           {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
}
void eelSpear(Kit& k) {
  k.cone({0, -0.72f, 0}, {0, 0.9f, 0}, 0.017f, 0.015f, 6, kDark, petrol.main);
  leafBlade(k, 0.88f, 0.5f, 1.3f, blade, blade * 0.55f, 0.018f);
  for (f32 x : {-1.f, 1.f})
    k.within(move({0, 0.9f, 0}), [&] {
      k.plate({{x * 0.02f - 0.008f, 0}, {x * 0.085f - 0.012f, 0.1f}, {x * 0.05f, 0.22f}},
              {{x * 0.02f + 0.008f, 0}, {x * 0.085f + 0.012f, 0.1f}, {x * 0.05f + 0.002f, 0.22f}}, 0.01f, steel, steel * 0.6f);
    });
  pommel(k, -0.74f, 0.026f, steel);
}
void book(Kit& k, Paint cover, Paint mark) {
  k.paint = cover;
  k.box({0, 0.02f, 0.05f}, {0.09f, 0.12f, 0.012f});
  k.box({0, 0.02f, 0.1f}, {0.09f, 0.12f, 0.008f});
  k.paint = palette::bone;
  k.box({0.005f, 0.02f, 0.075f}, {0.08f, 0.11f, 0.02f});
  k.paint = mark;
  k.within(move({0, 0.02f, 0.112f}) * turnX(90), [&] { arc(k, {0, 0, 0}, 0.035f, -50, 230, 0.009f, mark, 7, true); });
}
void staffPole(Kit& k, f32 high, Paint wood = kAsh) { k.cone({0, -0.62f, 0}, {0, high, 0}, 0.017f, 0.02f, 6, wood * 0.6f, wood); }
void candleStaff(Kit& k) {
  staffPole(k, 0.72f);
  k.loft({{{0, 0.7f, 0}, vec2(0.025f), brass * 0.7f},
          {{0, 0.76f, 0}, vec2(0.085f), brass},
          {{0, 0.775f, 0}, vec2(0.08f), brass * 0.6f}},
         {.sides = 8, .end = true});
  k.cone({0, 0.77f, 0}, {0, 0.92f, 0}, 0.042f, 0.036f, 7, palette::bone * 0.8f, palette::bone * 1.15f);
  flame(k, {0, 0.935f, 0}, 0.15f);
}
void halfringStaff(Kit& k) {
  staffPole(k, 0.72f, kDark);
  arc(k, {0, 0.88f, 0}, 0.14f, -80, 200, 0.021f, brass, 10);
  stone(k, {0, 0.88f, 0}, 0.085f, rgb(0x6FA8E0));
}
void bellRod(Kit& k) {
  handle(k, -0.16f, 0.62f, 0.017f, kDark);
  arc(k, {0.08f, 0.62f, 0}, 0.08f, 180, 0, 0.014f, brass, 7);
  k.loft({{{0.16f, 0.6f, 0}, vec2(0.01f), brass},
          {{0.16f, 0.57f, 0}, vec2(0.035f), brass * 1.1f},
          {{0.16f, 0.5f, 0}, vec2(0.046f), brass},
          {{0.16f, 0.475f, 0}, vec2(0.064f), brass * 0.9f}},
         {.sides = 8});
  k.ball({0.16f, 0.47f, 0}, vec3(0.018f), 5, 3, kIron, kIron);
}
void bookOfAbsentNames(Kit& k) { book(k, Paint(wine.main, 0.2f), Paint(brass.color, 0.9f, 0.3f)); }
void looseLeafLedger(Kit& k) {
  book(k, Paint(petrol.main, 0.2f), brass);
  k.paint = palette::bone * 1.05f;
  for (i32 i = 0; i < 4; ++i)
    k.within(move({0.02f, 0.05f - 0.03f * f32(i), 0.078f}) * turnZ(f32(i) * 9 - 10),
             [&] { k.box({0.06f, 0, 0}, {0.05f, 0.035f, 0.002f}); });
}
void glowingPipe(Kit& k) {  // a glazier's blowing iron, the glass still soft
  k.cone({0, -0.62f, 0}, {0, 0.78f, 0}, 0.013f, 0.015f, 6, kIron, kIron * 1.4f);
  k.ball({0, 0.9f, 0}, {0.085f, 0.13f, 0.085f}, 8, 6, {rgb(0xFFC070), 0.5f, 1}, {rgb(0xD05A30), 0.5f, 0.8f});
}
void penStaff(Kit& k) {
  staffPole(k, 0.66f, kDark);
  k.plate({{-0.018f, 0.64f}, {-0.05f, 0.76f}, {-0.004f, 0.96f}}, {{0.018f, 0.64f}, {0.05f, 0.76f}, {0.004f, 0.96f}}, 0.022f,
          brass * 1.1f, brass * 0.7f);
  k.ball({0, 0.72f, 0.02f}, {0.014f, 0.02f, 0.01f}, 5, 3, Paint(ink), Paint(ink));
  k.plate({{-0.012f, -0.3f}, {-0.07f, -0.45f}, {-0.01f, -0.66f}}, {{0.012f, -0.3f}, {0.06f, -0.47f}, {0.01f, -0.66f}}, 0.014f,
          Paint(palette::bone), Paint(palette::bone * 0.7f));
}
void lampGlobe(Kit& k) {
  k.ball({0, 0.06f, 0.12f}, vec3(0.075f), 8, 6, {rgb(0xD98A4A), 0.5f, 0.9f}, {rgb(0xFFE0A0), 0.5f, 1});
  k.within(move({0, 0.06f, 0.12f}) * turnX(25), [&] { arc(k, {0, 0, 0}, 0.115f, -50, 230, 0.013f, brass, 10, true); });
}
void gun(Kit& k, f32 mirror) {
  k.paint = leather;
  k.box({0, 0, 0}, {0.022f, 0.06f, 0.03f}, 0.9f);
  auto ring = [](f32 y, f32 r, Paint p, f32 square = 0) { return Ring{{0, y, 0.05f}, vec2(r), p, {}, square}; };
  k.loft({ring(-0.06f, 0.032f, leather, 0.4f), ring(0.1f, 0.037f, leather * 1.2f, 0.4f), ring(0.1f, 0.028f, brass),
          ring(0.36f, 0.03f, brass), ring(0.42f, 0.055f, brass * 1.2f), ring(0.41f, 0.03f, {ember, 0, 0.8f})},
         {.sides = 8, .start = true, .end = true});
  stone(k, {0.035f * mirror, 0.14f, 0.05f}, 0.035f, petrol.main * 2.f, 0.8f);
}
void fowlingPieceRight(Kit& k) { gun(k, 1); }
void fowlingPieceLeft(Kit& k) { gun(k, -1); }

void reedShield(Kit& k) {
  for (i32 i = 0; i < 7; ++i) {  // bundles of reed, bound across
    f32 x = (f32(i) - 3) * 0.062f, high = 0.27f - 0.012f * f32((i - 3) * (i - 3));
    k.loft({{{x, -high, 0.04f}, vec2(0.03f), straw.dip},
            {{x, 0, 0.055f}, vec2(0.036f), straw.main * (i & 1 ? 0.85f : 1.f)},
            {{x, high, 0.04f}, vec2(0.03f), straw.main}},
           {.sides = 5, .start = true, .end = true});
  }
  k.paint = leather;
  for (f32 y : {-0.14f, 0.14f}) k.box({0, y, 0.055f}, {0.215f, 0.018f, 0.042f});
}
void tallShield(Kit& k, Paint field, Paint rim, f32 large) {
  Outline left, right, innerLeft, innerRight;
  for (i32 i = 0; i <= 6; ++i) {
    f32 y = -0.36f + f32(i) * 0.11f, t = std::clamp((y + 0.34f) / 0.64f * 0.82f + 0.1f, 0.f, 1.f);
    f32 wide = i == 0 ? 0.01f : 0.03f + 0.22f * std::pow(std::sin(kPi * t), 0.8f);
    left.push_back(vec2(-wide, y) * large), right.push_back(vec2(wide, y) * large);
    innerLeft.push_back(vec2(-wide * 0.82f, y * 0.86f) * large), innerRight.push_back(vec2(wide * 0.82f, y * 0.86f) * large);
  }
  k.within(move({0, 0, 0.05f}), [&] { k.plate(left, right, 0.05f, rim, rim * 0.8f); });
  k.within(move({0, 0, 0.064f}), [&] { k.plate(innerLeft, innerRight, 0.055f, field * 1.1f, field * 0.85f); });
}
void ringShield(Kit& k) {
  tallShield(k, Paint(madder.main, 0.25f), brass, 1);
  k.within(move({0, 0.03f, 0.125f}), [&] { arc(k, {0, 0, 0}, 0.085f, -50, 230, 0.016f, brass, 9); });
}
void masterworkShield(Kit& k) {
  tallShield(k, steel * 1.1f, brass, 1.12f);
  k.within(move({0, 0.03f, 0.13f}), [&] { arc(k, {0, 0, 0}, 0.1f, -50, 230, 0.022f, brass, 9); });
  stone(k, {0, 0.03f, 0.13f}, 0.05f, rgb(0xB4482E), 0.5f);
}
void masterworkArmGuard(Kit& k) {  // worn on the forearm
  k.plate({{-0.05f, -0.2f}, {-0.11f, 0}, {-0.05f, 0.2f}, {0, 0.27f}},
          {{0.05f, -0.2f}, {0.11f, 0}, {0.05f, 0.2f}, {0.001f, 0.27f}}, 0.05f, brass, steel);
  stone(k, {0, 0.02f, 0.05f}, 0.035f, rgb(0x5C9A6A), 0.5f);
}
void arrows(Kit& k) {
  for (i32 i = 0; i < 5; ++i) {
    vec2 c = onCircle(f32(i) * 1.257f) * 0.025f;
    k.cone({c.x, -0.3f, c.y}, {c.x * 1.4f, 0.3f, c.y * 1.4f}, 0.006f, 0.006f, 3, kAsh, kAsh);
    k.within(move({c.x * 1.4f, 0.24f, c.y * 1.4f}), [&] {
      k.plate({{-0.02f, 0}, {-0.022f, 0.08f}}, {{0.02f, 0}, {0.022f, 0.08f}}, 0.004f, Paint(palette::bone), Paint(madder.main));
    });
  }
}
}  // namespace

const std::vector<Gear> kWeapons{{"ReedKnife", reedKnife},
                                 {"FerrymansBlade", ferrymansBlade},
                                 {"FerrymansBladeGlass", ferrymansBladeGlass},
                                 {"WillowFoil", willowFoil},
                                 {"WindowSword", windowSword},
                                 {"ShardBlade", shardBlade},
                                 {"CargoHookRight", cargoHook},
                                 {"CargoHookLeft", cargoHook},
                                 {"Pickaxe", pickaxe},
                                 {"TwoManSaw", twoManSaw},
                                 {"StageDaggerRight", stageDagger},
                                 {"StageDaggerLeft", stageDagger},
                                 {"VigilBlade", vigilBlade},
                                 {"MasterworkBlade", masterworkBlade},
                                 {"SeedbedSabre", seedbedSabre},
                                 {"HedgeAxe", hedgeAxe},
                                 {"FullersMallet", fullersMallet},
                                 {"HalfringMace", halfringMace},
                                 {"DroversGoad", droversGoad},
                                 {"ClapperMace", clapperMace},
                                 {"LampPole", lampPole},
                                 {"LongHayfork", longHayfork},
                                 {"EelSpear", eelSpear},
                                 {"FowlingPieceRight", fowlingPieceRight},
                                 {"FowlingPieceLeft", fowlingPieceLeft},
                                 {"CandleStaff", candleStaff},
                                 {"HalfringStaff", halfringStaff},
                                 {"BellRod", bellRod},
                                 {"BookOfAbsentNames", bookOfAbsentNames},
                                 {"LooseLeafLedger", looseLeafLedger},
                                 {"GlowingPipe", glowingPipe},
                                 {"PenStaff", penStaff},
                                 {"LampGlobe", lampGlobe},
                                 {"ReedShield", reedShield},
                                 {"RingShield", ringShield},
                                 {"MasterworkShield", masterworkShield},
                                 {"MasterworkArmGuard", masterworkArmGuard},
                                 {"Arrows", arrows},
                                 {"Bolts", arrows}};

Model makeGear(const Gear& g) {
  Kit k = figureKit();
  k.crease = 30;
  g.make(k);
  Model m = k.finish();
  bakeShade(m, Rays({&m}), 0.2f, 0.6f, 24);
  return m;
}
Model makeGear(const std::vector<Gear>& from, sv name) {
  for (auto& g : from)
    if (g.name == name) return makeGear(g);
  throw std::runtime_error(str("no gear is called ", name));
}
