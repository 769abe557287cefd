#include "engine/model/terrain.h"

#include "engine/model/apart.h"

static constexpr i32 kCorners = Terrain::kSize + 1;

static f32 chance(u32 x, u32 z, u32 what) {
  u32 h = x * 374761393u + z * 668265263u + what * 2246822519u;
  h = (h ^ h >> 13) * 1274126177u;
  return f32((h ^ h >> 16) & 0xFFFF) / 65536;
}

// Neighbours along x rise from row to row by nearly the same: what is left of two differences packs best.
Bytes packHeights(std::span<const f32> heights) {
  std::vector<u32> rises(heights.size());
  std::memcpy(rises.data(), heights.data(), heights.size_bytes());
  for (size_t i = rises.size(); i-- > kCorners;) rises[i] -= rises[i - kCorners];
  return apart(rises);
}
static std::vector<f32> heightsOf(std::span<const u8> packed) {
  std::vector<u32> bits = together(packed);
  for (size_t i = kCorners; i < bits.size(); ++i) bits[i] += bits[i - kCorners];
  std::vector<f32> heights(bits.size());
  std::memcpy(heights.data(), bits.data(), bits.size() * sizeof(f32));
  return heights;
}

Terrain::Terrain(std::span<const u8> heights, Bytes tints, std::span<const u8> grass) : tints_(std::move(tints)), grass_(grass) {
  constexpr size_t kAll = kCorners * kCorners;
  if (tints_.empty()) tints_.assign(kAll * 4, 128);
  if (heights.size() != kAll * sizeof(f32) || tints_.size() != kAll * 4 || (!grass.empty() && grass.size() != kSize * kSize))
    throw std::runtime_error("the ground of a map has another size");
  heights_ = heightsOf(heights);
  for (f32 h : heights_)
    if (!(std::abs(h) < 1e4f)) throw std::runtime_error("the ground of a map has nonsense in its heights");
}

f32 Terrain::height(f32 x, f32 z) const {
  x = x > 0 ? std::min(x, f32(kSize)) : 0, z = z > 0 ? std::min(z, f32(kSize)) : 0;  // NaN gives 0
  i32 ix = std::min(i32(x), kSize - 1), iz = std::min(i32(z), kSize - 1);
  f32 fx = x - f32(ix), fz = z - f32(iz), a = at(ix, iz), d = at(ix + 1, iz + 1),
      side = fx > fz ? at(ix + 1, iz) : at(ix, iz + 1);
  return fx > fz ? a + fx * (side - a) + fz * (d - side) : a + fz * (side - a) + fx * (d - side);
}

bool Terrain::hasGrass(f32 x, f32 z) const {
  constexpr u8 kCount = 7;
  Tile tile = tileAt({x, 0, z});
  return !grass_.empty() && grass_[size_t(tile.y) * kSize + tile.x] & kCount;
}

MeshData Terrain::ground(Vec2i from, i32 tiles, std::string material) const {
  MeshData m;
  Vec2i to{std::min(from.x + tiles, kSize), std::min(from.y + tiles, kSize)};
  from = {std::max(from.x, 0), std::max(from.y, 0)};
  for (i32 z = from.y; z <= to.y; ++z)
    for (i32 x = from.x; x <= to.x; ++x) {
      Vertex& v = m.vertices.emplace_back();
      v.position = {f32(x - from.x), at(x, z), f32(z - from.y)};
      i32 left = std::max(x - 1, 0), right = std::min(x + 1, kSize), near = std::max(z - 1, 0), far = std::min(z + 1, kSize);
      Vec3 n =
          normalized({(at(left, z) - at(right, z)) / f32(right - left), 1, (at(x, near) - at(x, far)) / f32(far - near)}) * 127;
      v.normal[0] = i8(n.x), v.normal[1] = i8(n.y), v.normal[2] = i8(n.z);
      std::memcpy(v.color, &tints_[size_t(z * kCorners + x) * 4], 3);
    }
  u32 row = u32(to.x - from.x + 1);
  for (u32 z = 0; z + from.y < u32(to.y); ++z)
    for (u32 x = 0; x + 1 < row; ++x) {
      u32 a = z * row + x, b = a + row;
      m.indices.insert(m.indices.end(), {a, b + 1, a + 1, a, b, b + 1});
    }
  m.parts = {{std::move(material), 0, u32(m.indices.size())}};
  m.measure();
  return m;
}

MeshData Terrain::grass(Vec2i from, i32 tiles, std::span<const std::span<const MeshData>> tufts) const {
  MeshData out;
  std::string material;
  auto some = [](i32 x, i32 z, u32 i, u32 what) { return chance(u32(x), u32(z), i * 8 + what); };
  auto each = [&](auto&& put) {
    for (i32 z = std::max(from.y, 0); z < std::min(from.y + tiles, kSize); ++z)
      for (i32 x = std::max(from.x, 0); x < std::min(from.x + tiles, kSize); ++x) {
        u8 tile = grass_.empty() ? u8(0) : grass_[size_t(z * kSize + x)];
        size_t kind = tile >> 3;
        if (kind >= tufts.size() || tufts[kind].empty()) continue;
        for (u32 i = 0; i < (tile & 7u); ++i) put(x, z, i, tufts[kind][size_t(some(x, z, i, 0) * f32(tufts[kind].size()))]);
      }
  };
  size_t vertices = 0, indices = 0;
  each([&](i32, i32, u32, const MeshData& tuft) { vertices += tuft.vertices.size(), indices += tuft.indices.size(); });
  out.vertices.reserve(vertices), out.indices.reserve(indices);
  each([&](i32 x, i32 z, u32 i, const MeshData& tuft) {
    f32 large = 0.7f + 0.6f * some(x, z, i, 1), tx = f32(x) + some(x, z, i, 2), tz = f32(z) + some(x, z, i, 3);
    Mat4 place = placement({tx - f32(from.x), height(tx, tz) - 0.02f, tz - f32(from.y)}, euler(some(x, z, i, 4) * 360, 0, 0),
                           {large, large, large});
    u32 first = u32(out.vertices.size());
    for (Vertex v : tuft.vertices) {
      v.position = place.point(v.position);
      out.vertices.push_back(v);
    }
    for (u32 k : tuft.indices) out.indices.push_back(first + k);
    if (material.empty() && !tuft.parts.empty()) material = tuft.parts[0].material;
  });
  if (!out.indices.empty()) out.parts.push_back({material, 0, u32(out.indices.size())});
  out.measure();
  return out;
}
