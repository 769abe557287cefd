// What one may do on each tile of a map: a byte a tile, as the map's file has it and the server changes it.
#pragma once
#include "engine/core/math.h"

struct TileType {  // bits
  static constexpr u8 Walk = 0, Safe = 1, Stand = 2, NotWalk = 4, Hole = 8, NotWalk2 = 16;
  static constexpr u8 RedspireBridgeMiddle = 32, RedspireBridgeStart = 36, RedspireBridgeFinish = 40;
  static constexpr u8 Blocked = NotWalk | Hole | NotWalk2;
};

class TileGrid {
 public:
  static constexpr i32 MAP_SIZE = 256;

  void Load(std::span<const u8> file);  // three bytes, then rows along x; a short one changes the tiles it has

  u8 Get(f32 x, f32 z) const;  // beyond the map: NotWalk
  bool IsWalkZone(f32 x, f32 z) const { return !(Get(x, z) & TileType::Blocked); }
  bool IsWalkZone(f32 x, f32 z, i32 type) const;  // with half a tile around it (1), a quarter (any other but 0)
  bool IsWalkable(i32 x, i32 z) const {           // on the map; a tile, not a point
    return !(_attributes[size_t(x)][size_t(z)] & TileType::Blocked);
  }
  // Something that cannot be walked through stands on the line between two points. target: on the last tile it does not count.
  bool IsWall(Vec3 a, Vec3 b, bool target) const;

  bool Update(f32 x, f32 z, u8 attribute, bool apply);  // whether its being a hole has changed

 private:
  std::array<std::array<u8, MAP_SIZE>, MAP_SIZE> _attributes{};  // [x][z]
};
