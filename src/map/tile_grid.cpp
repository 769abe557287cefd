#include "map/tile_grid.h"

static std::optional<Vec2i> tileOf(f32 x, f32 z) {  // also false for what is no number
  if (!(x >= 0 && x < TileGrid::MAP_SIZE && z >= 0 && z < TileGrid::MAP_SIZE)) return std::nullopt;
  return Vec2i{i32(x), i32(z)};
}

void TileGrid::Load(std::span<const u8> file) {
  constexpr size_t kHeader = 3;
  for (size_t i = kHeader; i < std::min(file.size(), kHeader + MAP_SIZE * MAP_SIZE); ++i)
    _attributes[(i - kHeader) % MAP_SIZE][(i - kHeader) / MAP_SIZE] = file[i];
}

u8 TileGrid::Get(f32 x, f32 z) const {
  auto tile = tileOf(x, z);
  return tile ? _attributes[size_t(tile->x)][size_t(tile->y)] : TileType::NotWalk;
}

bool TileGrid::IsWalkZone(f32 x, f32 z, i32 type) const {
  if (!IsWalkZone(x, z)) return false;
  if (type == 0) return true;
  f32 d = type == 1 ? 0.5f : 0.25f;
  return IsWalkZone(x + d, z + d) && IsWalkZone(x + d, z - d) && IsWalkZone(x - d, z + d) && IsWalkZone(x - d, z - d);
}

bool TileGrid::IsWall(Vec3 a, Vec3 b, bool target) const {
  auto from = tileOf(a.x, a.z), to = tileOf(b.x, b.z);
  if (!from || !to) return true;
  i32 dx = to->x - from->x, dz = to->y - from->y;
  i32 stepX = dx < 0 ? -1 : 1, stepZ = dz < 0 ? -1 : 1;
  bool alongX = std::abs(dx) > std::abs(dz);
  i32 major = alongX ? std::abs(dx) : std::abs(dz), minor = alongX ? std::abs(dz) : std::abs(dx);
  Vec2i at = *from;
  for (i32 i = 0, error = 0; i <= major; ++i) {
    if (!(target && at == *to) && _attributes[size_t(at.x)][size_t(at.y)] & TileType::NotWalk) return true;
    if (i == major) break;
    error += minor;
    bool both = error > major / 2;
    if (both) error -= major;
    if (alongX || both) at.x += stepX;
    if (!alongX || both) at.y += stepZ;
  }
  return false;
}

bool TileGrid::Update(f32 x, f32 z, u8 attribute, bool apply) {
  auto tile = tileOf(x, z);
  if (!tile) return false;
  u8& bits = _attributes[size_t(tile->x)][size_t(tile->y)];
  u8 before = bits;
  bits = apply ? bits | attribute : bits & u8(~attribute);
  return (before ^ bits) & TileType::Hole;
}
