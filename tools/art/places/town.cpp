// Thornwater: Ringwell Square and its houses, the river with its ford, pine woods and meadows around.
#include "engine/core/log.h"
#include "places/map.h"

namespace {
// kFord is a point of the river and of two roads, so these move with it. The boats, the camp and
// the clearing that wild keeps near it have numbers of their own and would stay behind.
const vec2 kPond(9.5f, 8.5f), kFord(-5, -46);
const vec2 kRiver[] = {{-140, -72}, {-84, -60}, {-46, -56}, {-22, -47}, kFord, {18, -50}, {46, -64}, {90, -58}, {140, -74}};
// Fences use this type too, as they need no more than two ends.
struct Road {
  vec2 from, to;
};
// Pieces that meet repeat the same end point, so a junction has to be moved in each piece that
// touches it, or the road breaks there.
const Road kRoads[] = {{{0, 0}, {-1.6f, -12}},       {{-1.6f, -12}, {-3, -26}}, {{0, 0}, {-5.4f, 2.6f}},
                       {{0, 0}, {13, -2}},           {{0, 1}, {-1.5f, 6}},      {{-3, -26}, kFord},
                       {kFord, {-16, -72}},          {{-16, -72}, {-10, -110}}, {{13, -2}, {44, 6}},
                       {{44, 6}, {78, -6}},          {{78, -6}, {112, 8}},      {{-10.5f, 8}, {-34, 26}},
                       {{-5.4f, 2.6f}, {-10.5f, 8}}, {{-34, 26}, {-52, 64}},    {{-52, 64}, {-44, 110}},
                       {{-3, -26}, {-48, -24}},      {{-48, -24}, {-100, -16}}};

// The distance to the nearest piece, bent by noise so that the banks wander: 4 away, where clouds
// gives 0.7, counts as 4 + 0.2 * 3 = 4.6. Close to the middle it can fall below zero.
f32 river(vec2 p) {
  f32 d = 1e9f;
  for (size_t i = 0; i + 1 < std::size(kRiver); ++i) d = std::min(d, toSegment(p, kRiver[i], kRiver[i + 1]));
  return d + (clouds(p / 7.f + 3.f, 2) - 0.5f) * 3;
}
// Like river, with weaker and finer noise. The road bed, the ground paint, the plants and the
// loose rocks all ask here, so a moved road takes its cleared strip along.
f32 road(vec2 p) {
  f32 d = 1e9f;
  for (auto& r : kRoads) d = std::min(d, toSegment(p, r.from, r.to));
  return d + (clouds(p / 2.f, 2) - 0.5f) * 1.1f;
}
// Layers, of which later ones cut into earlier ones: town, hill, open country, rim, road, river,
// ford, pond. The limits 60, 5, 9 and 6 lie at or beyond the end of their blends, so they save
// work and leave no step in the ground. Whoever widens a blend must raise its limit too.
f32 height(vec2 p) {
  f32 far = smoothstep(11.f, 22.f, length(vec2(p.x * 0.9f, p.y + 1))), away = length(p);
  // Bumps count 0.25 around the square, where far is 0, and 3.2 once far is 1, which keeps the
  // middle level for houses and stalls.
  f32 h = (clouds(p / 9.f + 20.f, 3) - 0.45f) * mix(0.25f, 3.2f, far) + far;
  if (away < 60)
    h += 2.6f * smoothstep(8.f, 15.f, -p.x * 0.55f + p.y * 0.8f) * smoothstep(0.3f, 0.6f, clouds(p / 7.f, 2) + 0.2f) *
         smoothstep(52.f, 30.f, away);
  if (away > 24) {  // calmer beyond the town, with a few hills and a rim of rock
    // field is 0 at 24, just where this part begins, and 1 from 40 on, so the town's own height
    // fades out without an edge.
    f32 field = smoothstep(24.f, 40.f, away), hills = smoothstep(0.55f, 0.72f, clouds(p / 34.f + 7.f, 2));
    h = mix(h, 0.6f + (clouds(p / 14.f + 20.f, 2) - 0.45f) * 1.8f + hills * (2.5f + 2 * clouds(p / 6.f, 2)), field);
    h += 8 * smoothstep(112.f, 126.f, std::max(std::abs(p.x), std::abs(p.y)) + 6 * clouds(p / 9.f, 2));
    f32 way = road(p);
    // On the road the small hills are left out and only a weak, broad swell stays; from 1.4 to 5
    // it climbs back to the land beside it.
    if (way < 5) h = mix(0.45f + (clouds(p / 14.f + 20.f, 2) - 0.45f) * 1.4f, h, smoothstep(1.4f, 5.f, way));
    f32 r = river(p);
    // After the road, so that the river cuts through it. The bed at -1.5 lies 1.08 under the water
    // that makeTown sets to -0.42.
    if (r < 9) h = mix(-1.5f, h, smoothstep(3.2f, 8.5f, r));
    // The ford lifts the bed again along a line of 20 across the river, to -0.58 or 0.16 under
    // water. It must follow the river, which would dig it away, and max leaves banks that are
    // higher as they are.
    h = mix(std::max(h, -0.58f), h, smoothstep(1.8f, 5.f, toSegment(p, kFord + vec2(-1.2f, 10), kFord - vec2(1.5f, 10))));
  }
  // Scaling x by 0.8 before measuring stretches the pond along x. Its floor at -1.1 is reached
  // within 2.2 of the middle, and from 4.6 on the land is untouched.
  f32 pond = length((p - kPond) * vec2(0.8f, 1)) + (clouds(p / 3.f, 2) - 0.5f) * 1.6f;
  return pond < 6 ? mix(-1.1f, h, smoothstep(2.2f, 4.6f, pond)) : h;
}
// Shares of four kinds of ground. Each mix takes its part from what is there already, so the sum
// stays 1 up to the last line and later kinds win: the square covers the roads that run into it.
vec4 ground(vec2 p) {
  // Beyond 8 the noise is not worth asking for: 9 is well past 4.9, where the square ends.
  f32 square = length(p) < 8 ? length(p) + (clouds(p / 1.7f, 2) - 0.5f) * 1.6f : 9.f;
  vec4 w(1, 0, 0, 0);
  w = mix(w, vec4(0, 1, 0, 0), smoothstep(0.62f, 0.74f, clouds(p / 11.f + 60.f, 3)) * smoothstep(24.f, 34.f, length(p)) * 0.8f);
  w = mix(w, vec4(0, 1, 0, 0), 1 - smoothstep(0.9f, 1.9f, road(p)));
  // The blend from -0.5 to -0.2 straddles the water level of -0.42, so the bare ground reaches a
  // little up the shore.
  w = mix(w, vec4(0, 1, 0, 0), 1 - smoothstep(-0.5f, -0.2f, height(p)));
  w = mix(w, vec4(0, 0, 0, 1), 1 - smoothstep(4.f, 4.9f, square));
  return rockWhereSteep(height, p, w);
}

// Decides what grows at one spot, if anything. One number, what, is cut into bands: trees from
// below up to 0.72 * dense, bushes from 0.78, rocks from 0.92, single trees from 0.97. As dense is
// at most 1, the woods never reach into the bush band.
std::optional<WildThing> wild(vec2 p, Random& r) {
  // Clearings for the town, the farm, the ferrymen's camp, the standing stones and the hunters'
  // tents, whose places are set by hand in build and countryside. Move one of those and its circle
  // here has to follow.
  if (length(p) < 27 || (distance(p, {36, 16}) < 14) || distance(p, {6, -39}) < 6 || distance(p, {70, 52}) < 10 ||
      distance(p, {-65, 42}) < 6 || std::max(std::abs(p.x), std::abs(p.y)) > 121)
    return {};
  f32 h = height(p), woods = clouds(p / 26.f + 30.f, 3) + 0.12f * smoothstep(60.f, 110.f, length(p)), way = road(p),
      yaw = r.unit() * 360, size = r.between(0.85f, 1.2f);
  if (h < -0.1f || way < 2.6f) return {};
  f32 what = r.unit(), dense = smoothstep(0.45f, 0.6f, woods);
  i32 variant = r.unit() < 0.5f ? 0 : 1;
  if (what < 0.72f * dense) {
    // Slow noise rather than a draw picks pines, so they stand together in groups. Elsewhere a
    // quarter of the trees are rust-coloured.
    bool pine = clouds(p / 18.f + 80.f, 2) > 0.42f;
    return WildThing{str(pine ? "Pine" : r.unit() < 0.25f ? "RustTree" : "GreenTree", variant), size, yaw, 0.35f, 1.4f};
  }
  if (what > 0.97f) return WildThing{str("GreenTree", variant), size, yaw, 0.35f, 1.4f};
  if (what > 0.92f) return WildThing{str("Rock", variant), r.between(0.6f, 1.7f), yaw, 0.45f, 0.5f};
  if (what > 0.78f && woods > 0.42f) return WildThing{str("Bush", variant), size, yaw, 0, 0.5f};
  return {};
}
// Picks the tuft for one spot. Reeds come first and return either way, so no grass grows in the
// reed belt even where the draw gives no reed.
std::optional<Tuft> grass(vec2 p, Random& r) {
  f32 h = height(p), pond = length((p - kPond) * vec2(0.78f, 1));
  // The belt follows the water line at -0.42 on both sides. Near the ford there are no reeds, to
  // keep the crossing open.
  if ((pond > 3 && pond < 4.6f && h > -0.75f && h < -0.1f) || (river(p) < 6.5f && h > -0.8f && h < 0 && distance(p, kFord) > 5))
    return r.unit() < 0.35f ? std::optional(Tuft::Reed) : std::nullopt;
  if (h < -0.32f || road(p) < 1.35f || length(p) < 4.6f || clouds(p / 3.f + 9.f, 2) < 0.42f) return {};
  // Bare ground thins the grass: where its share is 1, the chance to skip is 0.35 + 0.9 in the
  // country, more than any draw, and 0.95 near the town.
  if (r.unit() < (length(p) < 30 ? 0.05f : 0.35f) + 0.9f * ground(p).y) return {};
  f32 dry = clouds(p / 6.f + 70.f, 2), flowers = smoothstep(0.56f, 0.7f, clouds(p / 5.f + 33.f, 2));
  if (r.unit() < 0.04f + 0.5f * flowers) return Tuft::Flowers;
  return dry < 0.45f ? Tuft::Dark : dry < 0.58f ? Tuft::Green : Tuft::Pale;
}

void countryside(Place& p) {
  // The vec3 holds x, z and a turn in degrees, not a height.
  for (vec3 at : {vec3(-5.2f, -27.5f, 40),
                  {-2.2f, -59, 200},
                  {46, 9.2f, 130},
                  {-36.5f, 27, 80},
                  {-50, -21.4f, 10},
                  {-18.4f, -74, 60},
                  {80.5f, -8.4f, 300},
                  {-54.6f, 62, 190}})
    addWaystone(p, p.at(at.x, at.y, at.z));
  // The ferrymen's camp at the ford.
  addHouse(p, p.at(7.5f, -36.5f, 200), {3.8f, 2.4f, 3.2f}, rgb(0x8A6A3C), 11);
  // The boats have a fixed height just below the water level of -0.42, so they must be moved when
  // the water is.
  addRowBoat(p, move({5.2f, -0.5f, -42.8f}) * turnY(100));
  addRowBoat(p, move({9.2f, -0.5f, -44}) * turnY(60));
  addCrate(p, p.at(3.8f, -38.4f, 15)), addBarrel(p, p.at(3.2f, -39.3f)), addBarrel(p, p.at(4.6f, -39.6f));
  // A farm on the east road with a gate in its fence, hunters in the woods, and stones that were there before.
  addHouse(p, p.at(40, 14, 20), {5, 2.6f, 3.8f}, rgb(0x9C5540), 12);
  addHouse(p, p.at(32.6f, 17, 80), {3.8f, 2.3f, 3.2f}, rgb(0x42647A), 13, false);
  // The openings belong to props in build: the field-gate at (36.1, 9) and the slide-gate at
  // (27.4, 16.4), between the second and the third piece.
  const Road fences[] = {
      {{28, 10}, {36, 9}}, {{28, 10}, {27.5f, 14.8f}}, {{27.1f, 18}, {26.6f, 22}}, {{26.6f, 22}, {38, 24}}, {{38, 24}, {46, 20}}};
  // Numbers from 20 on, as the town's fences use 1 to 5.
  for (i32 i = 0; auto& f : fences) addFence(p, f.from, f.to, 20 + i++);
  addStall(p, p.at(44.6f, 3, 190), rgb(0x5F7F52));
  // The turn also picks the colour: only the tent turned by 250 is blue.
  for (vec3 at : {vec3(-64, 40, 30), {-67.8f, 42.6f, 100}, {-62, 45, 250}})
    addTent(p, p.at(at.x, at.y, at.z), at.z > 200 ? rgb(0x4A5C9A) : rgb(0xC9B58E));
  addBrazier(p, p.at(-64.6f, 43));
  for (i32 i = 0; i < 9; ++i) {
    // The ring of 7.5 fits into the circle of 10 that wild leaves free around the same point.
    vec2 at = vec2(70, 52) + onCircle(f32(i) * 0.62f + 0.5f) * 7.5f;
    addPillar(p, p.at(at.x, at.y, f32(i) * 31), 1.6f + 2.8f * chance(i, 4), i);
  }
  addArch(p, p.at(70, 52, 150), 2.1f, 2.1f);
  addTent(p, p.at(-22.6f, -80, 70), rgb(0x96403C));
  addBrazier(p, p.at(-19.6f, -82));
}

void build(Place& p) {
  addFountain(p, p.at(0, 0, 152));
  addHouse(p, p.at(-6.6f, 3.4f, 118), {4.6f, 2.5f, 3.6f}, rgb(0x9C5540), 1);
  addHouse(p, p.at(-1.4f, 7.6f, 176), {3.6f, 2.4f, 3.2f}, rgb(0x42647A), 2);
  addHouse(p, p.at(-7.2f, -4.4f, 62), {4.2f, 2.6f, 3.4f}, rgb(0x8A6A3C), 3);
  addHouse(p, p.at(7.6f, -6.8f, -40), {3.8f, 2.5f, 3.4f}, rgb(0x6E4A68), 4, false);
  addHouse(p, p.at(-13.4f, 8.4f, 130), {4, 2.5f, 3.4f}, rgb(0x42647A), 5);
  addHouse(p, p.at(16.4f, -6.2f, -14), {4.4f, 2.6f, 3.6f}, rgb(0x9C5540), 6);
  addHouse(p, p.at(-9.8f, -16.4f, 34), {3.8f, 2.4f, 3.4f}, rgb(0x6E4A68), 7);
  addGate(p, p.at(-1.6f, -11.6f, 8), rgb(0x3E5F73));
  addLampPost(p, p.at(3.4f, -2.8f, 160));
  addLampPost(p, p.at(-3.3f, -3.4f, 20));
  addLampPost(p, p.at(3, 4.3f, 230));
  addLampPost(p, p.at(-9.2f, 5.6f, 60));
  addLampPost(p, p.at(12.2f, -3.6f, 130));
  addLampPost(p, p.at(-4.4f, -19.5f, 10));
  addStall(p, p.at(4.8f, 1.6f, -72), rgb(0x96403C));
  addStall(p, p.at(10.4f, -0.4f, -160), rgb(0x42647A));
  for (vec2 at : {vec2(5.9f, 3.2f), {6.3f, 2.7f}, {-4.2f, 5.9f}, {-10.6f, -1.6f}, {13.8f, -3.2f}}) addBarrel(p, p.at(at.x, at.y));
  addCrate(p, p.at(5.7f, -0.2f, 20));
  addCrate(p, p.at(6.2f, 0.3f, 50));
  addCrate(p, p.at(5.9f, -0.1f, 34, 0.8f, 0.6f));
  addCrate(p, p.at(-4.6f, -2.4f, 10));
  // The second and third run outward from both sides of the gate at (-1.6, -11.6) and leave the
  // road free between them.
  const Road fences[] = {{{3.3f, 7.2f}, {5.6f, 4.9f}},
                         {{2.4f, -11.4f}, {9.5f, -10.2f}},
                         {{-5.2f, -11.8f}, {-8.4f, -12.6f}},
                         {{-16.5f, 12.2f}, {-9.5f, 13.8f}},
                         {{13, -9.6f}, {20.5f, -10.4f}}};
  // Lines of pennants from roof to roof, where they hang over nobody's head for long.
  const vec3 lines[][2] = {
      {{-4.9f, 3.1f, 2.2f}, {-2.4f, 3.1f, 5.7f}}, {{-5, 3.2f, 1}, {-5.2f, 3.2f, -2.6f}}, {{0.6f, 3, 5.8f}, {3, 2.5f, 4.6f}}};
  for (i32 i = 0; i < 3; ++i) addBunting(p, lines[i][0], lines[i][1], 0.45f, i);
  i32 seed = 1;
  for (auto& f : fences) addFence(p, f.from, f.to, seed++);
  // Trees inside the town are placed by hand, because wild gives nothing within 27 of the middle.
  struct {
    f32 x, z;
    Tree kind;
  } trees[] = {
      {4.6f, 7.4f, Tree::Rust},    {-4.6f, 9.4f, Tree::Green},   {-10.5f, 0.2f, Tree::Green}, {18.5f, 9.5f, Tree::Pine},
      {10.8f, -3.9f, Tree::Green}, {4.4f, -8.6f, Tree::Blossom}, {-4.9f, -8.6f, Tree::Rust},  {-11.6f, -7.5f, Tree::Pine},
      {14, 6, Tree::Green},        {6, 13, Tree::Pine},          {1.5f, 12.4f, Tree::Green},  {-9, 11.6f, Tree::Pine},
      {-14.6f, 4, Tree::Rust},     {13, -12, Tree::Green},       {7, -14, Tree::Pine},        {-13.5f, -12, Tree::Green},
      {15, 12, Tree::Pine},        {-15, -2, Tree::Green},       {-17, 12, Tree::Pine},       {3, 17, Tree::Rust},
      {19.5f, 1.5f, Tree::Green},  {21, -14, Tree::Pine},        {-20, 4, Tree::Pine},        {-21, -8, Tree::Green},
      {-18, -18, Tree::Rust},      {5.5f, -20, Tree::Green},     {13, -20, Tree::Blossom},    {-11, 20, Tree::Pine},
      {8, 21, Tree::Pine},         {18, 18, Tree::Green},        {-4, 22, Tree::Green},       {23, 8, Tree::Rust}};
  // Four pairs across the ford. i / 2 is a whole division, so both poles of a pair share one step:
  // i = 5 gives 2 / 3 of the way, z = -49, and the odd number puts it on the +x side.
  for (i32 i = 0; i < 8; ++i) {
    vec2 side(i % 2 ? 2.1f : -2.3f, 0);
    addFordPole(p, mix(kFord + vec2(-0.6f, 9), kFord - vec2(1.3f, 9), f32(i / 2) / 3) + side, i + 1);
  }
  countryside(p);
  // This sets the whole list, so more props go into it or are added after it.
  p.props = {{"bench", {-3.9f, 1.6f}, 158},      {"bench", {2.2f, 5.4f}, 64},        {"field-gate", {36.1f, 9}, 263},
             {"shelter", {24, 5.4f}, 90},        {"toll-bar", {24.4f, 2.9f}, 180},   {"slide-gate", {27.4f, 16.4f}},
             {"blanket", {16.5f, 6.5f}, 30},     {"lean-rail", {-3.5f, -7.5f}, 135}, {"water-lilies", {10.5f, 5.5f}},
             {"wind-chime", {-3.2f, -1.4f}, 20}, {"dye-pot", {12.4f, 1.2f}}};
  p.effect("fireflies", {kPond.x, 0.35f, kPond.y});
  // The fixed number makes the same town at each run. Trees and rocks draw from the same r, so one
  // more tree also shifts the rocks.
  Random r(3);
  for (auto& t : trees)
    addTree(p, p.at(t.x, t.z, r.unit() * 360, r.between(0.85f, 1.15f)), t.kind, i32(t.x * 13 + t.z * 7 + 900));
  for (i32 i = 0; i < 34; ++i) {
    // The first 12 follow the shore: 4.9 * 0.8 is about 3.9, the same stretched shape as in
    // height. The others scatter between 9 and 24 from the middle.
    vec2 at = i < 12 ? kPond + onCircle(f32(i) * 0.55f) * vec2(4.9f, 3.9f) * r.between(0.92f, 1.1f)
                     : onCircle(f32(i) * 2.4f) * r.between(9, 24);
    if (road(at) > 1.8f) p.add(rockKit(i + 50, kGreyRock), p.at(at.x, at.y, r.unit() * 360, r.between(0.5f, 1.4f)));
  }
}
}  // namespace

Map makeTown() {
  Map m;
  m.world = 0;
  m.place.height = height;
  m.place.ground = ground;
  m.light =
      "toSun=\"-0.42 1.0 -0.86\" sun=\"#FFD796\" sunPower=\"2.1\" sky=\"#8C9CE4\" skyPower=\"0.64\" bounce=\"#7E4A60\" "
      "bouncePower=\"0.5\" rim=\"#CFE0FF\" rimPower=\"0.75\" clouds=\"0.22\" glow=\"1\" vignette=\"0.32\"";
  // The beds, the ford, the reeds, the boats and the wet ground above are all tuned to this level
  // by plain numbers, so a change here means going through them.
  m.water = -0.42f;
  m.wild = wild;
  m.grass = grass;
  m.tile = [](vec2 p) -> u8 { return length(p) < 22 ? 1 : 0; };  // Ringwell Square is safe
  build(m.place);
  return m;
}
