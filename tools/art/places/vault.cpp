// The Folds: a street of kilns below the ground. Walls only on the two far sides, the near ones drop into mist, so that nothing
// hides the player. Warm fires in the middle, cold crystals at the edge.
#include "engine/core/log.h"
#include "places/map.h"

namespace {
// Both the hollow in height and the water in makeVault are laid around this point.
const vec2 kPool(5.4f, -2.6f);
const Dye kRock{rgb(0x2E2F42), rgb(0x767688)};

// Each max joins two slanted planes into a corner: wall rises towards -x and +z, drop falls
// towards +x and -z. Without noise, (-12, 0) gives wall = 10.8 - 7.2 = 3.6, past 3.2 and so the
// full 5.5 up; (19, 0) gives drop = 15.2 - 12 = 3.2 and the full 5 down.
f32 height(vec2 p) {
  f32 wall = std::max(-p.x * 0.9f + p.y * 0.35f - 7.2f, p.y * 0.95f - p.x * 0.2f - 7.6f) + (clouds(p / 3.5f, 3) - 0.5f) * 3.2f;
  f32 drop = std::max(p.x * 0.8f - p.y * 0.5f - 12, -p.y * 0.9f + p.x * 0.1f - 12) + (clouds(p / 3.f, 2) - 0.5f) * 2;
  f32 h = (clouds(p / 5.f + 4.f, 3) - 0.45f) * 0.5f + 5.5f * smoothstep(0.f, 3.2f, wall) - 5 * smoothstep(0.f, 3.f, drop);
  f32 pool = length((p - kPool) * vec2(0.75f, 1)) + (clouds(p / 2.f, 2) - 0.5f) * 1.5f;
  // The pool comes last and replaces what was there, with its floor at -1, or 0.66 under the
  // water.
  return mix(-1.f, h, smoothstep(1.7f, 3.4f, pool));
}
vec4 ground(vec2 p) {
  // Strong noise frays the edge of the paving, and the height test below keeps it from climbing
  // the walls.
  f32 paved = std::max(std::abs(p.x + 1.2f) * 0.8f, std::abs(p.y) * 0.7f) + (clouds(p / 3.f + 31.f, 3) - 0.5f) * 5;
  vec4 w = mix(vec4(0, 1, 0, 0), vec4(0, 0, 0, 1), (1 - smoothstep(3.3f, 3.9f, paved)) * (1 - smoothstep(0.6f, 0.8f, height(p))));
  return rockWhereSteep(height, p, w);
}

void build(Place& p) {
  Random r(8);
  // Crags belong on the slopes, so spots are drawn until one has a height between 1.2 and 4.6.
  // After 400 tries the last one is taken as it is. The number of draws depends on height, so a
  // change there also shifts everything drawn from r later.
  for (i32 i = 0; i < 46; ++i) {
    vec2 at(0);
    for (i32 tries = 0; tries < 400; ++tries) {
      at = {r.between(-17, 14), r.between(-14, 17)};
      f32 h = height(at);
      if (h > 1.2f && h < 4.6f) break;
    }
    f32 high = r.between(1.8f, 4.2f), yaw = r.unit() * 360;
    addCrag(p, p.at(at.x, at.y, yaw, r.between(0.7f, 1.2f)), high, i + 7, kRock);
  }
  addArch(p, p.at(-2.2f, 5.6f, 160), 2.1f, 2.1f);
  addPillar(p, p.at(-5.4f, 2.4f, 12), 4.2f, 1);
  addPillar(p, p.at(-5.6f, -1.8f, 12), 2.4f, 2);
  addPillar(p, p.at(2.3f, 5.6f, 12), 4.2f, 3);
  addPillar(p, p.at(1.4f, -6, 30), 1.5f, 4);
  addPillar(p, p.at(-4.4f, -6.2f, 12), 2.9f, 5);
  Kit drums;  // of a fallen pillar
  drums.detail = Detail::Masonry;
  drums.crease = 30;
  vec3 stone = rgb(0x7F7B84), first(0.6f, height({0.6f, -5.2f}) + 0.35f, -4.4f);
  // Each drum is 0.56 long and lies about 0.71 from the one before, which leaves a gap. turnZ lays
  // it on its side, and the growing turnY makes the row look rolled.
  for (i32 i = 0; i < 3; ++i)
    drums.within(move(first + vec3(0.62f, -0.05f, 0.35f) * f32(i)) * turnY(30 + f32(i) * 7) * turnZ(90), [&] {
      drums.loft({{{0, -0.28f, 0}, vec2(0.38f), stone * 0.8f}, {{0, 0.28f, 0}, vec2(0.38f), stone}},
                 {.sides = 8, .start = true, .end = true});
    });
  // The drums already stand at their final places, hence no further move.
  p.add(drums, mat4(1));
  for (vec2 at : {vec2(-2.6f, 2.9f), {-3.4f, -3.4f}, {1.9f, 3.6f}}) addBrazier(p, p.at(at.x, at.y));
  struct {
    f32 x, z, size;
    bool teal;
  } crystals[] = {{4.6f, 1.9f, 1.1f, true},  {8.6f, -1.8f, 1.25f, false}, {-6.6f, 5.2f, 1.4f, true},
                  {5.6f, 6.2f, 1.5f, false}, {3.2f, -6.4f, 0.8f, true},   {-7.6f, -3.6f, 1.2f, false}};
  // Turn and shape come from x, so a crystal keeps its look when the list changes: x = 4.6 gives
  // 230 degrees and the number 140.
  for (auto& c : crystals)
    addCrystals(p, p.at(c.x, c.z, c.x * 50, c.size), c.teal ? palette::crystal : palette::violet, i32(c.x * 9 + 99));
  for (i32 i = 0; i < 26; ++i) {
    vec2 at(r.between(-8, 9), r.between(-9, 7));
    // size is drawn before the test, so a spot that is skipped uses as many draws as one that is
    // filled.
    f32 h = height(at), size = r.between(0.4f, 1.2f);
    if (h < -0.2f || h > 1.5f || length(at) < 3) continue;
    // Odd numbers become mushrooms in two colours by turns: 5 % 4 is 1 and takes the crystal
    // colour, 7 % 4 is 3 and takes pink. Even ones become rocks.
    if (i & 1) addMushrooms(p, p.at(at.x, at.y, 0, 0.4f + size * 0.7f), i % 4 == 1 ? palette::crystal : rgb(0xE88FB4), i);
    else p.add(rockKit(i + 20, kRock), p.at(at.x, at.y, f32(i) * 77, size * 0.8f));
  }
  for (vec2 at : {vec2(0.2f, -3.2f), {-2.8f, -4.6f}, {-1.2f, 3.2f}}) p.props.push_back({"element-stone", at, at.x * 40});
}
}  // namespace

Map makeVault() {
  Map m;
  m.world = 123;
  m.place.height = height;
  m.place.ground = ground;
  m.light =
      "toSun=\"-0.1 1.4 -0.5\" sun=\"#9DB8E8\" sunPower=\"0.62\" sky=\"#5470B4\" skyPower=\"0.40\" bounce=\"#3C2A50\" "
      "bouncePower=\"0.45\" rim=\"#9FD8FF\" rimPower=\"0.70\" "
      "fill=\"#A8B4CC\" fillPower=\"0.55\" fog=\"#1A2438\" fogPower=\"0.8\" fogNear=\"19\" fogFar=\"34\" mistFull=\"-4.5\" "
      "mistGone=\"-0.9\" glow=\"1.15\" vignette=\"0.42\"";
  m.water = -0.34f;
  m.waterPaint = {rgb(0x2FA79C), 0, 0.5f};
  // The ground beyond the drop also lies below the water level, so the water has to be held to the
  // surroundings of the pool.
  m.hasWater = [](vec2 p) { return distance(p, kPool) < 6; };
  m.tint = 0.35f;
  m.groundTint = [](vec2, f32 h) { return mix(vec3(0.72f, 0.8f, 1), vec3(0.5f, 0.6f, 0.85f), smoothstep(0.5f, 3.f, h)); };
  build(m.place);
  return m;
}
