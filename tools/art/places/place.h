// A part of a map while it is made: what stands there, with lamps and what one cannot walk through. Its middle is 0, 0.
#pragma once
#include "kit/bake.h"
#include "kit/palette.h"

enum class Tuft : u8 { Dark, Green, Pale, Flowers, Reed, Snow };

struct Place {
  std::function<f32(vec2)> height;   // of the ground
  std::function<vec4(vec2)> ground;  // how much of each painted layer: grass, earth, rock, paving
  Model solid, water;
  std::vector<BakedLamp> lamps;
  struct Grass {
    vec3 at;
    f32 size;
    Tuft kind;
  };
  std::vector<Grass> grass;
  struct Blocked {
    vec2 at;
    f32 radius;
  };
  std::vector<Blocked> blocked;  // besides what the meshes close off at the height of a body
  struct Effect {
    const char* name;  // of a template in content/effects
    vec3 at;
    f32 size = 1;
  };
  std::vector<Effect> effects;
  struct Prop {
    const char* name;  // of a template in content/props
    vec2 at;
    f32 yaw = 0;
  };
  std::vector<Prop> props;  // what does something: doors, seats, roofs

  mat4 at(f32 x, f32 z, f32 yaw = 0, f32 large = 1, f32 up = 0) const {
    return move({x, height({x, z}) + up, z}) * turnY(yaw) * size(large);
  }
  void add(const Kit& k, const mat4& place) { solid.add(k.finish(), place); }
  void effect(const char* name, vec3 at, f32 large = 1) { effects.push_back({name, at, large}); }
  void lamp(vec3 at, f32 reach, vec3 light) { lamps.push_back({at, reach, light}); }
};

inline const vec3 kLampLight = rgb(0xFFA24E) * 0.8f;
inline f32 toSegment(vec2 p, vec2 a, vec2 b) {
  vec2 d = b - a;
  return length(p - a - d * std::clamp(dot(p - a, d) / dot(d, d), 0.f, 1.f));
}
vec3 uneven(Random&, vec3 color, f32 by);
vec4 rockWhereSteep(f32 (*height)(vec2), vec2, vec4 layers);

// Shapes that buildings and props share.
void beam(Kit&, vec3 from, vec3 to, f32 radius, vec3 color, f32 endRadius = -1, bool closed = false);
void panel(Kit&, vec3 corner, vec3 along, vec3 up, ivec2 cells,
           const std::function<vec3(vec2)>& color);  // enough corners for baked shade
void lantern(Kit&, vec3 at, f32 large);
void splitCircle(Kit&, vec3 middle, f32 radius, f32 thick, Paint, f32 from = -60, f32 to = 240);  // upright, seen from the front
// Rows of shingles on both sides of a ridge along x. at(t, x): from the eave (t 0) to the ridge (t 1), for the side with z > 0.
void shingles(Kit&, Random&, ivec2 rowsAndColumns, f32 halfLength, vec3 color, const std::function<vec3(f32 t, f32 x)>& at);

// Buildings.
void addHouse(Place&, const mat4&, vec3 size, vec3 roof, i32 seed, bool lit = true);
void addGate(Place&, const mat4&, vec3 roof);
void addWall(Place&, vec2 from, vec2 to, f32 high);  // with a walk and merlons
void addTower(Place&, const mat4&, f32 radius, f32 high, vec3 roof);
void addPalisade(Place&, vec2 from, vec2 to, i32 seed);
// What stands around.
void addFountain(Place&, const mat4&);
void addLampPost(Place&, const mat4&);
void addStall(Place&, const mat4&, vec3 cloth);
void addBarrel(Place&, const mat4&);
void addCrate(Place&, const mat4&);
void addFence(Place&, vec2 from, vec2 to, i32 seed);
void addBunting(Place&, vec3 from, vec3 to, f32 sag, i32 seed);           // pennants on a line
void addFordPole(Place&, vec2 at, i32 seed, vec3 cloth = rgb(0xE8DCC0));  // marked with linen
void addTent(Place&, const mat4&, vec3 cloth);
void addWaystone(Place&, const mat4&);  // a split circle with a lamp, where roads meet
void addRowBoat(Place&, const mat4&);
// Ruins and caves.
void addPillar(Place&, const mat4&, f32 high, i32 seed);
void addArch(Place&, const mat4&, f32 radius, f32 high);
void addBrazier(Place&, const mat4&);
Kit brazierKit();  // without its fire
void addCrag(Place&, const mat4&, f32 high, i32 seed, Dye rock);
void addCrystals(Place&, const mat4&, vec3 color, i32 seed);
void addMushrooms(Place&, const mat4&, vec3 color, i32 seed);
// Growing things, also used one by one all over a map.
enum class Tree { Green, Rust, Pine, Blossom, SnowPine, Weed };
Kit treeKit(Tree, i32 seed, f32 leaves = 1);  // leaves: part of the full number
Kit rockKit(i32 seed, Dye rock);
Kit bushKit(i32 seed, Dye leaves);
Kit shardKit(Paint low, Paint middle, Paint tip);  // a burst of them, standing and leaning out
Kit arrowKit();                                    // in flight, along z
Kit tuftKit(Tuft, i32 seed);
void addTree(Place&, const mat4&, Tree, i32 seed);
inline const Dye kGreyRock{rgb(0x55525F), rgb(0xA39A92)};
