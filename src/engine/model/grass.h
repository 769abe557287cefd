// Grass as maps carry it: a byte a tile, low three bits how many tufts, the others their kind. Here it grows.
#pragma once
#include "engine/model/mesh.h"

struct GrassField {
  std::span<const u8> tiles;                          // 256 × 256, row after row along x
  std::function<f32(f32 x, f32 z)> height;            // of the ground
  std::span<const std::span<const MeshData>> tufts;   // by kind: several that look different
};
// One mesh for a square of tiles, its points counted from the square's corner. The same tile always grows the same.
MeshData growGrass(const GrassField&, Vec2i from, i32 size);
