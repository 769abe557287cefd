// The other places of the world, each with a few things of its own.
#include "engine/core/log.h"
#include "places/map.h"

namespace {
constexpr f32 kEdge = 120;
bool outside(vec2 p) { return std::max(std::abs(p.x), std::abs(p.y)) > kEdge; }
f32 rim(vec2 p) { return 8 * smoothstep(112.f, 126.f, std::max(std::abs(p.x), std::abs(p.y)) + 6 * clouds(p / 9.f, 2)); }

struct Growth {  // how often, of what, how large; the first that fits is taken
  f32 often;
  const char* mesh;
  vec2 size;
  f32 radius, shade;
};
std::optional<WildThing> grow(Random& r, std::initializer_list<Growth> kinds) {
  f32 what = r.unit();
  for (auto& k : kinds) {
    if (what < k.often)
      return WildThing{str(k.mesh, r.unit() < 0.5f ? 0 : 1), r.between(k.size.x, k.size.y), r.unit() * 360, k.radius, k.shade};
    what -= k.often;
  }
  return {};
}

// ---- Hoarcote: a village of the Cairnfolk in the snow, stones piled where a road is hard to find
const vec2 kSnowRoad[] = {{-116, 30}, {-60, 18}, {-22, 4}, {0, 0}, {14, -22}, {30, -64}, {20, -116}};
f32 snowRoad(vec2 p) {
  f32 d = 1e9f;
  for (size_t i = 0; i + 1 < std::size(kSnowRoad); ++i) d = std::min(d, toSegment(p, kSnowRoad[i], kSnowRoad[i + 1]));
  return d + (clouds(p / 2.f, 2) - 0.5f) * 1.2f;
}
f32 snowHeight(vec2 p) {
  f32 calm = smoothstep(10.f, 26.f, std::min(length(p), snowRoad(p) * 3));
  return (clouds(p / 10.f + 30.f, 3) - 0.45f) * mix(0.3f, 3.4f, calm) + calm * 4 * smoothstep(0.5f, 0.75f, clouds(p / 30.f, 2)) +
         rim(p);
}
vec4 snowGround(vec2 p) {
  vec4 w = mix(vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), 1 - smoothstep(1.f, 2.2f, std::min(snowRoad(p), length(p) - 4)));
  return rockWhereSteep(snowHeight, p, w);
}

// ---- Drownlea: a meadow and a church under water
f32 deepHeight(vec2 p) {
  return (clouds(p / 12.f + 11.f, 3) - 0.45f) * mix(0.6f, 4.2f, smoothstep(9.f, 24.f, length(p))) + rim(p);
}
vec4 deepGround(vec2 p) {
  vec4 w = mix(vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), smoothstep(0.44f, 0.56f, clouds(p / 9.f + 3.f, 3)));
  return rockWhereSteep(
      deepHeight, p,
      mix(w, vec4(0, 0, 0, 1), 1 - smoothstep(0.f, 1.2f, std::max(std::abs(p.x) - 5, std::abs(p.y) - 8) + clouds(p, 2) * 2)));
}

// ---- Overeave: pieces of the ring that never came down. Between them there is nothing but mist.
f32 islands(vec2 p) {  // above 0 inside
  f32 d = std::max(0.f, 17 - length(p)), broad = (clouds(p / 22.f + 15.f, 2) - 0.44f) * 60;
  f32 ring = 7 - std::abs(length(p) - 58);
  return std::max({d, broad, ring}) + (clouds(p / 4.f, 2) - 0.5f) * 3 -
         10 * smoothstep(108.f, 118.f, std::max(std::abs(p.x), std::abs(p.y)));
}
f32 skyHeight(vec2 p) { return mix(-14.f, 0.4f + (clouds(p / 8.f + 5.f, 3) - 0.45f) * 1.6f, smoothstep(-2.f, 1.4f, islands(p))); }
vec4 skyGround(vec2 p) {
  vec4 w = mix(vec4(1, 0, 0, 0), vec4(0, 0, 0, 1), smoothstep(4.6f, 3.2f, std::abs(length(p) - 58) + clouds(p / 2.f, 2) * 2));
  return rockWhereSteep(skyHeight, p, w);
}

const vec4 kBroken(0, 0.5f, 0.5f, 0);  // paving that has gone

// ---- Ember Gate: a bridge, the gate, a statue behind it
f32 gateHeight(vec2 p) {
  f32 yard = std::min({5.5f - std::abs(p.x), 62 - std::abs(p.y)}),
      ends = std::min(17 - std::abs(p.x), 13 - std::abs(std::abs(p.y) - 52));
  return mix(-14.f, 0.2f, smoothstep(-0.8f, 0.3f, std::max(yard, ends) + (clouds(p / 2.f, 2) - 0.5f) * 0.8f));
}
// ---- Sinking Ring: a long floor in rings of two tiles, which fall one after the other
const vec2 kRing(36, 94), kRingHalf(17, 11);  // the tiles 23 to 44 and 75 to 108
f32 ringDepth(vec2 p) {                       // how far inside its rim
  constexpr f32 kRound = 4;
  vec2 d = abs(p - kRing) - kRingHalf + kRound;
  return kRound - length(max(d, vec2(0))) - std::min(std::max(d.x, d.y), 0.f);
}
f32 ringHeight(vec2 p) { return mix(-14.f, 0.2f, smoothstep(-1.4f, -0.3f, ringDepth(p) + (clouds(p / 2.f, 2) - 0.5f) * 0.6f)); }

constexpr const char* kEmberLight =
    "toSun=\"-0.3 1.12 -0.6\" sun=\"#FFC890\" sunPower=\"1.1\" sky=\"#6A5A94\" skyPower=\"0.55\" bounce=\"#8A3A2E\" "
    "bouncePower=\"0.6\" fog=\"#5A2E34\" fogNear=\"19\" fogFar=\"44\" mistFull=\"-9\" "
    "mistGone=\"-1\" glow=\"1.1\" vignette=\"0.4\" fill=\"#FFD8C0\" fillPower=\"0.7\"";
Map arena(i32 world, f32 (*height)(vec2), vec4 (*ground)(vec2)) {
  Map m;
  m.world = world;
  m.place.height = height;
  m.place.ground = ground;
  m.light = kEmberLight;
  m.tint = 0.3f;
  m.groundTint = [](vec2 p, f32 h) {  // something glows far below
    return mix(vec3(1), vec3(0.5f, 0.1f, 0.05f) * (0.3f + 1.6f * smoothstep(0.5f, 0.7f, clouds(p / 7.f, 3))),
               smoothstep(-2.f, -8.f, h));
  };
  return m;
}

// ---- Crownweir: a castle on a weir. Before it lies a meadow with a field for ball games
const vec2 kSeal(-75, -46);  // the middle of the castle's yard: tiles 174, 203
const vec2 kField = fromMap(185, 152.5f), kFieldHalf(8, 19);
f32 toFieldLine(vec2 p) {  // worn into the grass: around it, across its middle, and a circle there
  vec2 d = p - kField, out = abs(d) - kFieldHalf;
  f32 across = out.x < 0 ? std::abs(d.y) : 9, circle = std::abs(length(d) - 4.5f);
  f32 around = std::max(out.x, out.y) > 0 ? length(max(out, vec2(0))) : -std::max(out.x, out.y);
  return std::min({around, across, circle});
}
const vec2 kCamp = fromMap(174, 165);
bool onField(vec2 p) { return std::abs(p.x - kField.x) < kFieldHalf.x + 1 && std::abs(p.y - kField.y) < kFieldHalf.y + 1; }
f32 castleHeight(vec2 p) {
  vec2 c = abs(p - kSeal);
  f32 moat = std::abs(std::max(c.x, c.y) - 27) + (clouds(p / 5.f, 2) - 0.5f) * 2,
      bridge = std::max(std::abs(p.x + 45) - 9, std::abs(p.y + 46) - 2.2f);
  f32 h = 0.5f + (clouds(p / 14.f + 9.f, 3) - 0.45f) * 2.4f * smoothstep(24.f, 40.f, std::max(c.x, c.y)) + rim(p);
  return mix(mix(-1.8f, h, smoothstep(2.2f, 5.f, moat)), 0.3f, 1 - smoothstep(-0.2f, 1.2f, bridge));
}
vec4 castleGround(vec2 p) {
  vec2 c = abs(p - kSeal);
  f32 road = std::min(toSegment(p, {-40, -46}, {0, 0}), toSegment(p, {0, 0}, {60, 70})) + (clouds(p / 2.f, 2) - 0.5f) * 1.4f;
  f32 line = toFieldLine(p) + (clouds(p, 2) - 0.5f) * 0.4f;
  vec4 w = mix(vec4(0, 1, 0, 0), vec4(1, 0, 0, 0), std::min(smoothstep(1.4f, 2.6f, road), smoothstep(0.1f, 0.5f, line)));
  f32 ring = std::abs(length(p - kSeal - vec2(2, 0)) - 5) + (clouds(p, 2) - 0.5f) * 0.4f;  // around the fountain
  vec4 yard = mix(vec4(0, 0, 0, 1), kBroken,
                  std::max(smoothstep(0.5f, 0.62f, clouds(p / 3.f + 7.f, 3)), 1 - smoothstep(0.3f, 0.6f, ring)));
  return rockWhereSteep(castleHeight, p, mix(w, yard, 1 - smoothstep(17.f, 19.f, std::max(c.x, c.y) + clouds(p / 2.f, 2) * 2)));
}

// ---- Gravenhold: a hill fort
f32 fortHeight(vec2 p) {
  f32 hill = smoothstep(34.f, 17.f, length(p) + (clouds(p / 6.f, 2) - 0.5f) * 4),
      ramp = 1 - smoothstep(2.f, 5.f, std::abs(p.x) + (p.y > 0 ? 99.f : 0.f));
  f32 way = smoothstep(46.f, 15.f, -p.y);
  return mix(5.5f * hill, 5.5f * way, ramp) +
         (clouds(p / 9.f + 40.f, 3) - 0.45f) * mix(0.3f, 3.f, smoothstep(16.f, 40.f, length(p)) * (1 - ramp)) + rim(p);
}
vec4 fortGround(vec2 p) {
  f32 road = p.y < 0 ? std::abs(p.x) : length(p) - 5;
  return rockWhereSteep(fortHeight, p,
                        mix(vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), 1 - smoothstep(1.8f, 3.f, road + clouds(p / 2.f, 2))));
}
}  // namespace

Map makeSnowVillage() {
  Map m;
  m.world = 2;
  m.layers = "snow-layers";
  m.tint = 0.12f;
  m.place.height = snowHeight;
  m.place.ground = snowGround;
  m.light =
      "sun=\"#F2EEFF\" sunPower=\"1.2\" sky=\"#A4BCEC\" skyPower=\"0.52\" bounce=\"#7A86A8\" bouncePower=\"0.5\" "
      "fog=\"#AFC0D0\" clouds=\"0.2\" fill=\"#FFF0E0\" fillPower=\"1\"";
  m.wild = [](vec2 p, Random& r) -> std::optional<WildThing> {
    if (outside(p) || length(p) < 24 || snowRoad(p) < 3) return {};
    f32 woods = smoothstep(0.42f, 0.6f, clouds(p / 24.f + 12.f, 3));
    return grow(r, {{0.6f * woods, "SnowPine", {0.8f, 1.25f}, 0.35f, 1.3f}, {0.06f, "Rock", {0.6f, 2.f}, 0.45f, 0.5f}});
  };
  m.grass = [](vec2 p, Random& r) -> std::optional<Tuft> {
    return snowRoad(p) > 2 && clouds(p / 5.f, 2) > 0.58f && r.unit() < 0.5f ? std::optional(Tuft::Snow) : std::nullopt;
  };
  m.tile = [](vec2 p) -> u8 { return length(p) < 18 ? 1 : 0; };
  Place& p = m.place;
  const vec3 roofs[] = {rgb(0xA9B8C8), rgb(0xB8C2CC), rgb(0x9AACC2)};
  const vec3 houses[] = {{-8, 6, 130}, {3.5f, 10, 185}, {-11, -5, 60}, {10, -7, -35}, {13.5f, 5, 250}, {-4, 16, 160}};
  for (i32 i = 0; i < 6; ++i)
    addHouse(p, p.at(houses[i].x, houses[i].y, houses[i].z), {4 + 0.3f * f32(i % 3), 2.2f, 3.4f}, roofs[i % 3], 30 + i, i != 3);
  addBrazier(p, p.at(0, 0));
  for (vec3 at : {vec3(4, -4, 160), {-4, 4.4f, 20}, {-18, 4.8f, 70}}) addLampPost(p, p.at(at.x, at.y, at.z));
  for (vec2 at : {vec2(-24, 7), {-42, 10}, {-62, 21}, {-88, 27}, {12, -26}, {20, -46}, {32, -66}, {24, -92}}) {  // cairns
    for (i32 i = 0; i < 4; ++i)
      p.add(rockKit(i + i32(at.x), {rgb(0x6A6E7C), rgb(0xB4BCC4)}),
            p.at(at.x, at.y, f32(i) * 80, 1.15f - 0.25f * f32(i), f32(i) * 0.42f));
    p.blocked.push_back({at, 0.4f});
  }
  addTent(p, p.at(6, 3, 120), rgb(0x735079));
  return m;
}

Map makeDrownedMeadow() {
  Map m;
  m.world = 7;
  m.place.height = deepHeight;
  m.place.ground = deepGround;
  m.tint = 0.5f;
  m.groundTint = [](vec2, f32) { return vec3(0.55f, 0.92f, 1); };
  m.light =
      "sun=\"#9FE0D8\" sunPower=\"1.15\" sky=\"#3F8FA8\" skyPower=\"0.7\" bounce=\"#1F4A58\" bouncePower=\"0.5\" rim=\"#BFFFF0\" "
      "rimPower=\"0.6\" fog=\"#1F6A78\" fogNear=\"17\" fogFar=\"38\" glow=\"1\" vignette=\"0.4\"";
  m.wild = [](vec2 p, Random& r) -> std::optional<WildThing> {
    if (outside(p) || length(p) < 13) return {};
    f32 thick = smoothstep(0.45f, 0.62f, clouds(p / 20.f + 8.f, 3));
    return grow(r, {{0.45f * thick, "WeedTree", {0.8f, 1.3f}, 0.35f, 1.2f}, {0.08f, "Rock", {0.6f, 1.8f}, 0.45f, 0.5f}});
  };
  m.grass = [](vec2 p, Random& r) -> std::optional<Tuft> {
    if (clouds(p / 4.f + 2.f, 2) < 0.46f || (std::abs(p.x) < 6 && std::abs(p.y) < 9)) return {};
    return r.unit() < 0.3f ? Tuft::Reed : Tuft::Dark;
  };
  Place& p = m.place;
  for (f32 z = -7; z <= 7; z += 3.5f)  // the nave
    for (f32 x : {-4.6f, 4.6f}) addPillar(p, p.at(x, z, z * 9), 1.5f + 3 * chance(i32(x), i32(z)), i32(z * 3 + x));
  addArch(p, p.at(0, 9, 0), 2.4f, 2.4f);
  addArch(p, p.at(0, -9, 10), 2.1f, 2.1f);
  for (vec3 at : {vec3(8, 4, 1.1f),
                  {-9, -3, 1.3f},
                  {3, 14, 0.9f},
                  {-6, 12, 1.2f},
                  {22, -18, 1.5f},
                  {-30, 20, 1.6f},
                  {44, 30, 1.4f},
                  {-52, -44, 1.5f}})
    addCrystals(p, p.at(at.x, at.y, at.x * 40, at.z), i32(at.x) % 2 ? palette::crystal : rgb(0xFFB46A), i32(at.x + 60));
  for (i32 i = 1; i < 40; ++i) {  // where the first one would be, one arrives
    vec2 at = onCircle(f32(i) * 2.4f) * (10 + f32(i) * 2);
    addMushrooms(p, p.at(at.x, at.y, 0, 1.4f), i % 2 ? rgb(0xE88FB4) : rgb(0xFFB46A), i);
  }
  return m;
}

Map makeHighIslands(i32 world) {
  Map m;
  m.world = world;
  m.place.height = skyHeight;
  m.place.ground = skyGround;
  bool upper = world != 10;
  m.light =
      upper
          ? "sun=\"#FFC8A8\" sunPower=\"1.8\" sky=\"#A88FD8\" skyPower=\"0.66\" fog=\"#C8A8C0\" mistFull=\"-9\" mistGone=\"-1.5\""
          : "sky=\"#9CC0F0\" skyPower=\"0.7\" fog=\"#C4D4E0\" mistFull=\"-9\" mistGone=\"-1.5\"";
  m.wild = [upper](vec2 p, Random& r) -> std::optional<WildThing> {
    if (outside(p) || islands(p) < 3 || length(p) < 9) return {};
    return grow(r, {{0.12f, upper ? "BlossomTree" : "GreenTree", {0.8f, 1.15f}, 0.35f, 1.3f},
                    {0.06f, "Rock", {0.6f, 1.8f}, 0.45f, 0.5f},
                    {0.08f, "Bush", {0.8f, 1.2f}, 0, 0.5f}});
  };
  m.grass = [](vec2 p, Random& r) -> std::optional<Tuft> {
    if (islands(p) < 1.6f || clouds(p / 4.f, 2) < 0.45f) return {};
    return r.unit() < 0.12f ? Tuft::Flowers : Tuft::Green;
  };
  Place& p = m.place;
  addWaystone(p, p.at(0, 0, 140));
  addTent(p, p.at(5, 4, 60), upper ? rgb(0x735079) : rgb(0x4A5C9A));
  addStall(p, p.at(-5, 3, 110), rgb(0x96403C));
  for (i32 i = 0; i < 10; ++i) {  // what is left of the great ring's rail
    vec2 at = onCircle(rad(f32(i) * 34 + 10)) * 58.f;
    if (islands(at) > 3) addPillar(p, p.at(at.x, at.y, f32(i) * 34), 1.6f + 3 * chance(i, 2), i);
  }
  return m;
}

Map makeGateArena() {
  Map m = arena(11, gateHeight, [](vec2 p) {
    f32 middle = std::abs(p.x) + (clouds(p / 2.f, 2) - 0.5f);
    return rockWhereSteep(gateHeight, p,
                          gateHeight(p) < -2 ? vec4(0, 0, 1, 0)
                          : middle < 1.4f    ? vec4(0, 1, 0, 0)
                                             : mix(vec4(0, 0, 0, 1), kBroken, smoothstep(0.5f, 0.62f, clouds(p / 3.f + 7.f, 3))));
  });
  Place& p = m.place;
  for (f32 z = -36; z < 36; z += 12)
    for (f32 x : {-5.f, 5.f}) addWall(p, {x, z + 0.8f}, {x, z + 11.2f}, 0.7f);
  for (f32 z : {-12.f, 12.f, 38.f, -38.f}) {
    for (f32 x : {-3.9f, 3.9f}) addBrazier(p, p.at(x, z));
  }
  for (f32 x : {-12.f, 12.f})
    for (f32 z : {-60.f, -44.f, 44.f, 60.f}) addPillar(p, p.at(x, z, 12), 4.2f, i32(x + z));
  addArch(p, p.at(0, 56, 0), 2.6f, 2.6f);
  for (f32 end : {-1.f, 1.f}) {  // where one arrives, and where the statue stands
    auto at = [&](vec2 besides, f32 yaw = 0) { return p.at(besides.x, end * (52 - besides.y), yaw); };
    for (vec2 fire : {vec2(-3.4f, -7.5f), {3.4f, -7.5f}, {-3.4f, 2.5f}, {3.4f, 2.5f}}) addBrazier(p, at(fire));
    for (vec3 pillar : {vec3(-6.5f, -4, 2.6f), {-6.5f, 0.5f, 1.1f}, {-6.5f, 5, 3.4f}, {6.5f, -4, 0.7f}, {6.5f, 5, 1.2f}})
      addPillar(p, at(pillar, pillar.y * 30), pillar.z, i32(pillar.y * 2 + pillar.x));
    for (vec3 crag : {vec3(-9.5f, 2, 2.4f), {-8.5f, -7, 1.8f}, {9, 1, 0.8f}})
      addCrag(p, at(crag), crag.z, i32(crag.x * 3), {rgb(0x4A3A3E), rgb(0x7A5A52)});
  }
  p.props.push_back({"ember-bridge", {0, -26}, 90});
  addWaystone(p, p.at(0, -56, 0));
  return m;
}
Map makeRingArena() {
  Map m = arena(18, ringHeight, [](vec2 p) {
    if (ringHeight(p) < -2) return vec4(0, 0, 1, 0);
    constexpr f32 kWide = 2;  // of a ring
    f32 depth = ringDepth(p), ring = std::min(std::floor(depth / kWide), 3.f);
    bool line = depth < 3.5f * kWide && std::abs(depth - std::round(depth / kWide) * kWide) < 0.16f;
    vec4 floor = i32(ring) % 2 ? vec4(0, 0, 1, 0) : vec4(0, 0, 0, 1);
    return rockWhereSteep(ringHeight, p, line ? vec4(0, 1, 0, 0) : floor);
  });
  constexpr const char* kRims[] = {"ring-rim-0", "ring-rim-1", "ring-rim-2", "ring-rim-3"};
  for (i32 ring = 0; ring < 4; ++ring) {  // fires at the rim, wherever that is by then
    vec2 half = kRingHalf - 2.f * f32(ring) - 1.2f;
    for (vec2 at :
         {vec2(-1, -0.6f), {-0.6f, -1}, {0, -1}, {0.6f, -1}, {1, -0.6f}, {1, 0.6f}, {0.6f, 1}, {0, 1}, {-0.6f, 1}, {-1, 0.6f}})
      m.place.props.push_back({kRims[ring], kRing + at * half});
  }
  return m;
}

Map makeCastle() {
  Map m;
  m.world = 30;
  m.place.height = castleHeight;
  m.place.ground = castleGround;
  m.water = -0.7f;
  m.light = "clouds=\"0.22\"";
  m.wild = [](vec2 p, Random& r) -> std::optional<WildThing> {
    vec2 c = abs(p - kSeal);
    if (outside(p) || std::max(c.x, c.y) < 33 || toSegment(p, {-40, -46}, {0, 0}) < 4 || toSegment(p, {0, 0}, {60, 70}) < 4 ||
        length(p) < 12 || onField(p) || distance(p, kCamp) < 11)
      return {};
    f32 woods = smoothstep(0.46f, 0.62f, clouds(p / 24.f + 2.f, 3));
    return grow(r, {{0.4f * woods, "GreenTree", {0.85f, 1.2f}, 0.35f, 1.4f},
                    {0.12f * woods, "RustTree", {0.85f, 1.2f}, 0.35f, 1.4f},
                    {0.05f, "Rock", {0.6f, 1.7f}, 0.45f, 0.5f},
                    {0.06f, "Bush", {0.8f, 1.2f}, 0, 0.5f}});
  };
  m.grass = [](vec2 p, Random& r) -> std::optional<Tuft> {
    vec2 c = abs(p - kSeal);
    if (onField(p) && (toFieldLine(p) < 0.7f || r.unit() < 0.7f)) return {};  // it is mown
    if (std::max(c.x, c.y) < 21 || castleHeight(p) < -0.4f || clouds(p / 3.f, 2) < 0.45f || r.unit() < 0.3f) return {};
    return clouds(p / 6.f, 2) < 0.5f ? Tuft::Green : Tuft::Pale;
  };
  Place& p = m.place;
  constexpr f32 kWall = 20;
  const vec2 corners[] = {{-kWall, -kWall}, {kWall, -kWall}, {kWall, kWall}, {-kWall, kWall}};
  for (i32 i = 0; i < 4; ++i) {
    vec2 a = kSeal + corners[i], b = kSeal + corners[(i + 1) % 4];
    addTower(p, p.at(a.x, a.y), 1.9f, 5.2f, rgb(0x42647A));
    if (i == 1) {  // the side of the bridge, with the gate
      addWall(p, a, kSeal + vec2(kWall, -3), 3.2f), addWall(p, kSeal + vec2(kWall, 3), b, 3.2f);
      addGate(p, p.at(kSeal.x + kWall, kSeal.y, 90), rgb(0x42647A));
    } else {
      addWall(p, a, b, 3.2f);
    }
  }
  addTower(p, p.at(kSeal.x - 10, kSeal.y, 0), 3, 7.5f, rgb(0x9C5540));
  addHouse(p, p.at(kSeal.x - 9, kSeal.y + 11, 150), {5, 2.8f, 3.8f}, rgb(0x42647A), 51);
  addHouse(p, p.at(kSeal.x - 8, kSeal.y - 12, 20), {4.6f, 2.6f, 3.6f}, rgb(0x9C5540), 52);
  addFountain(p, p.at(kSeal.x + 2, kSeal.y, 140));
  for (vec2 at : {vec2(8, 6), {8, -6}, {-2, 9}, {-2, -9}}) addLampPost(p, p.at(kSeal.x + at.x, kSeal.y + at.y, at.x * 30));
  p.props = {{"siege-flag", kSeal + vec2(kWall + 2.4f, 4.2f), 90},
             {"siege-flag", kSeal + vec2(kWall + 2.4f, -4.2f), 90},
             {"siege-flag", kSeal + vec2(-5.6f, 3), 90},
             {"siege-flag", kSeal + vec2(-5.6f, -3), 90},
             {"crown-shield", kSeal + vec2(-3.8f, 0)}};
  auto onTile = [&](f32 x, f32 z, f32 yaw = 0) {
    const vec2 at = fromMap(x, z);
    return p.at(at.x, at.y, yaw);
  };
  for (vec3 at : {vec3(169.4f, 192.2f, 20), {170.2f, 192.8f, 70}, {171, 202.6f, 40}, {177.6f, 203.2f, 10}})
    addCrate(p, onTile(at.x, at.y, at.z));
  for (vec2 at : {vec2(170.3f, 191.8f), {169.6f, 193.1f}, {170.2f, 203}, {178.4f, 202.6f}}) addBarrel(p, onTile(at.x, at.y));
  for (f32 x : {-1.f, 1.f}) {  // the besiegers' camp, on both sides of the way to the gate
    addTent(p, onTile(174 + x * 7.6f, 167.4f, x * 30), rgb(0x4A5C9A));
    addTent(p, onTile(174 + x * 9, 162.8f, 90 - x * 20), rgb(0x3A6E7A));
    addBrazier(p, onTile(174 + x * 4.4f, 166));
    addCrate(p, onTile(174 + x * 5.8f, 164.4f, x * 25));
    addBarrel(p, onTile(174 + x * 6.5f, 164.9f));
    const vec2 from = fromMap(174 + x * 4, 171), to = fromMap(174 + x * 8, 170);
    addPalisade(p, from, to, i32(20 + x));
    for (i32 i = 0; i < 4; ++i)  // whose half of the field it is
      for (f32 z : {143.7f, 161.3f})
        addFordPole(p, fromMap(185 + x * (2.5f + 5 * f32(i)), z), i32(z) + i, x < 0 ? rgb(0x2E6FC2) : rgb(0xC23B2E));
  }
  p.props.push_back({"siege-flag", fromMap(169.4f, 168.6f), 90});
  p.props.push_back({"siege-flag", fromMap(178.6f, 168.6f), 90});
  addWaystone(p, p.at(2.6f, -2, 40));
  for (vec3 at : {vec3(6, 5, 20), {-3, 8, 130}, {9, -1, 250}}) addTent(p, p.at(at.x, at.y, at.z), rgb(0x96403C));
  addBrazier(p, p.at(3.5f, 4));
  return m;
}

Map makeHillFort() {
  Map m;
  m.world = 31;
  m.place.height = fortHeight;
  m.place.ground = fortGround;
  m.light = "fog=\"#98A4AC\" sunPower=\"1.7\" clouds=\"0.3\"";
  m.wild = [](vec2 p, Random& r) -> std::optional<WildThing> {
    if (outside(p) || length(p) < 40 || (p.y < 0 && std::abs(p.x) < 5)) return {};
    f32 woods = smoothstep(0.44f, 0.6f, clouds(p / 22.f + 50.f, 3));
    return grow(r, {{0.55f * woods, "Pine", {0.85f, 1.25f}, 0.35f, 1.3f},
                    {0.08f, "Rock", {0.7f, 2.2f}, 0.45f, 0.5f},
                    {0.06f, "Bush", {0.8f, 1.2f}, 0, 0.5f}});
  };
  m.grass = [](vec2 p, Random& r) -> std::optional<Tuft> {
    return length(p) > 17 && std::abs(p.x) > 3 && clouds(p / 3.f, 2) > 0.47f && r.unit() < 0.7f
               ? std::optional(clouds(p / 6.f, 2) < 0.5f ? Tuft::Dark : Tuft::Pale)
               : std::nullopt;
  };
  Place& p = m.place;
  constexpr i32 kSides = 14;
  for (i32 i = 0; i < kSides; ++i) {
    vec2 a = onCircle(rad(f32(i) * 360 / kSides - 90 + 12.857f)) * 15.f,
         b = onCircle(rad(f32(i + 1) * 360 / kSides - 90 + 12.857f)) * 15.f;
    if (i != kSides - 1) addPalisade(p, a, b, i + 3);  // the last one is the way in
    if (i % 3 == 1) addTower(p, p.at(a.x, a.y), 1.3f, 3.6f, rgb(0x8A6A3C));
  }
  addGate(p, p.at(0, -15, 0), rgb(0x8A6A3C));
  addHouse(p, p.at(-6, 5, 120), {4.6f, 2.5f, 3.6f}, rgb(0x8A6A3C), 61);
  addHouse(p, p.at(6, 6, 215), {4.4f, 2.4f, 3.4f}, rgb(0x6E4A68), 62);
  addBrazier(p, p.at(0, 0));
  for (vec2 at : {vec2(-3, -9), {3, -9}}) addBrazier(p, p.at(at.x, at.y));
  addStall(p, p.at(8, -3, 250), rgb(0x5F7F52));
  for (vec2 at : {vec2(-9, -4), {-9.6f, -3}, {9, 1}}) addBarrel(p, p.at(at.x, at.y));
  return m;
}
