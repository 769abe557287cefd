// What the canvas hands to the renderer each frame: triangles in canvas units (origin bottom left, y up), in drawing order.
#pragma once
#include "engine/core/math.h"
#include "engine/core/thing.h"

struct Texture;
struct Material;

struct QuadVertex {
  Vec2 position;
  Vec2 uv;
  u32 color;      // bytes r, g, b, a in memory order
  Vec2 extra;     // text: outline width and softness; other shaders as they say
};

struct QuadBatch {
  Ref<Texture> texture;    // none: white
  Ref<Material> material;  // none: the interface shader
  Box2 clip{{-1e9f, -1e9f}, {1e9f, 1e9f}};
  u32 firstIndex = 0, indexCount = 0;
};

struct QuadList {
  std::vector<QuadVertex> vertices;
  std::vector<u32> indices;
  std::vector<QuadBatch> batches;
  void clear() { vertices.clear(), indices.clear(), batches.clear(); }
};
