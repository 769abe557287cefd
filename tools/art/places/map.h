// A whole map of 256 × 256 tiles: what is built has its light baked, the wild around is cheap.
//
// In the bundle world{N + 1}, all in the engine's directions, x and z from 0 to 256:
//   Map       world{N + 1}             light, lamps and water
//   Material  ground                   painted layers, how much of each, and the light of lamps on the ground
//   Data      heights, grass           the ground: see engine/model/terrain.h
//   Texture   tints                    its colours, a pixel for each height; those of most maps are in the bundle "world"
//   Data      tiles                    three bytes, then a byte a tile in rows along x: what TileType says
//   Mesh      built-X-Z                what stands on 4 × 4 tiles, light baked, from their corner
//   Text      props                    "prop TYPE ID TEMPLATE" for each kind, "at TYPE ID X Y Z YAW SIZE" for each one
// Its picture from above is the sprite MiniMap_{N + 1} of the bundle "world".
#pragma once
#include "engine/core/math.h"
#include "engine/render/sprite.h"
#include "kit/output.h"
#include "places/place.h"

inline constexpr i32 kMapSize = 256;

struct WildThing {  // one of many, without light of its own
  std::string mesh;
  f32 size = 1, yaw = 0, radius = 0.35f;  // radius: of what one cannot walk through; 0 can be walked through
  f32 shade = 1;                          // radius of the shade below it
};

struct Map {
  i32 world = 0;
  Place place;
  std::string layers = "ground-layers";
  std::string light;  // attributes of <MapLight>
  f32 water = -100;   // its level; without water below everything
  Paint waterPaint{rgb(0x4C8C8C)};
  std::function<bool(vec2)> hasWater = [](vec2) { return true; };
  f32 tint = 0.55f;                                             // how much the ground's colour changes from place to place
  std::function<vec3(vec2, f32 height)> groundTint;             // besides that
  std::function<std::optional<WildThing>(vec2, Random&)> wild;  // asked about every three tiles
  std::function<std::optional<Tuft>(vec2, Random&)> grass;      // asked some times a tile
  std::function<u8(vec2)> tile = [](vec2) -> u8 { return 0; };  // bits of TileType besides what cannot be walked
};

std::vector<bool> builtUp(const Map&);  // for each tile: something stands near, or a lamp shines there
void bakePlace(Map&);
void writeMap(Output&, Map&);
Vec3 onMap(vec3 local);  // where the engine has it
vec2 fromMap(f32 x, f32 z);
struct GroundLight {
  Picture weights, light;
};
struct Grown {  // something of the wild that stands there
  vec2 at;
  std::string mesh;
  f32 radius;  // of its shade
};
GroundLight groundLight(const Map&, const std::vector<bool>& builtUp, const std::vector<Grown>&);

Map makeTown();
Map makeVault();
Map makeSnowVillage();
Map makeDrownedMeadow();
Map makeHighIslands(i32 world);
Map makeGateArena();
Map makeRingArena();
Map makeCastle();
Map makeHillFort();
