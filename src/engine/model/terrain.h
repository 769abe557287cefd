// The ground of a map: heights at whole tiles, its mesh piece by piece, and the grass on it.
#pragma once
#include "engine/model/mesh.h"

class Terrain {
 public:
  static constexpr i32 kSize = 256;  // tiles, along x and along z
  // All in rows along x. Heights: 257 × 257, as packHeights gives them. Tints: red, green, blue and a byte that is not used for
  // each of them, 128 leaves the ground as it is; none: all of it. Grass: a byte a tile, low three bits how many tufts, the
  // others their kind; it must outlive this. Throws when one has another size.
  Terrain(std::span<const u8> heights, Bytes tints, std::span<const u8> grass = {});

  f32 height(f32 x, f32 z) const;  // exactly where the mesh has it; beyond the map that of its edge
  bool hasGrass(f32 x, f32 z) const;
  MeshData ground(Vec2i from, i32 tiles, std::string material) const;  // its points are counted from the square's corner
  // tufts: by kind, several that look different. The same tile always grows the same.
  MeshData grass(Vec2i from, i32 tiles, std::span<const std::span<const MeshData>> tufts) const;

 private:
  f32 at(i32 x, i32 z) const { return heights_[size_t(z * (kSize + 1) + x)]; }
  std::vector<f32> heights_;
  Bytes tints_;
  std::span<const u8> grass_;
};

Bytes packHeights(std::span<const f32>);  // without loss
