// Draws finished meshes without a graphics card, to judge what the generators make. It reads what the engine reads and
// lights it as the game does: at the vertices, with shadows at the pixels.
#pragma once
#include "engine/model/mesh.h"
#include "engine/render/sprite.h"
#include "kit/math.h"

struct Mood {  // light and fog of a place, in the engine's directions
  vec3 toSun = normalize(vec3(-0.3f, 1.12f, -0.86f));
  vec3 sun = rgb(0xFFE2B0) * 1.9f, sky = rgb(0x8FA9D8) * 0.62f, bounce = rgb(0x6A4C5E) * 0.42f, rim = rgb(0xBFD8FF) * 0.55f;
  vec3 fog = rgb(0x8FA8B8), clear = rgb(0x4C5766);
  vec2 fogFar{100, 200}, mist{-30, -20};  // by distance; by height, full to none
  vec3 fill{0};                           // on units where a place is dark
};
struct Placed {
  const MeshData* mesh;
  Mat4 place;
  std::vector<Mat4> bones;  // from the bind pose, for skinned ones
  bool unit = true;
  vec3 tint{1};
};
struct Camera {
  Vec3 eye, at;
  f32 fieldOfView = 25;
};
struct GroundLayers {  // of meshes whose material is "ground"
  std::vector<Picture> layers;
  Picture weights, light;
  f32 size = 0;  // in tiles
};

struct Scene {
  Camera camera;
  Mood mood;
  std::vector<Placed> things;
  const GroundLayers* ground = nullptr;
  const Picture* detail = nullptr;  // four layers below each other
  f32 shadowReach = 6;
};
Picture draw(const Scene&, i32 width, i32 height, size_t* trianglesSeen = nullptr);
void put(Picture& onto, const Picture&, i32 x, i32 y);
