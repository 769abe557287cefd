#include "engine/model/grass.h"

static constexpr i32 kMap = 256;

static f32 chance(u32 x, u32 z, u32 what) {
  u32 h = x * 374761393u + z * 668265263u + what * 2246822519u;
  h = (h ^ h >> 13) * 1274126177u;
  return f32((h ^ h >> 16) & 0xFFFF) / 65536;
}

MeshData growGrass(const GrassField& f, Vec2i from, i32 size) {
  MeshData out;
  std::string material;
  for (i32 z = std::max(from.y, 0); z < std::min(from.y + size, kMap); ++z)
    for (i32 x = std::max(from.x, 0); x < std::min(from.x + size, kMap); ++x) {
      size_t at = size_t(z * kMap + x);
      u8 tile = at < f.tiles.size() ? f.tiles[at] : u8(0);
      size_t kind = tile >> 3;
      if (kind >= f.tufts.size() || f.tufts[kind].empty()) continue;
      for (u32 i = 0; i < (tile & 7u); ++i) {
        auto some = [&](u32 what) { return chance(u32(x), u32(z), i * 8 + what); };
        const MeshData& tuft = f.tufts[kind][size_t(some(0) * f32(f.tufts[kind].size()))];
        f32 large = 0.7f + 0.6f * some(1), tx = f32(x) + some(2), tz = f32(z) + some(3);
        Mat4 place = placement({tx - f32(from.x), f.height(tx, tz) - 0.02f, tz - f32(from.y)}, euler(some(4) * 360, 0, 0), {large, large, large});
        u32 first = u32(out.vertices.size());
        for (Vertex v : tuft.vertices) {
          v.position = place.point(v.position);
          out.vertices.push_back(v);
        }
        for (u32 k : tuft.indices) out.indices.push_back(first + k);
        if (material.empty() && !tuft.parts.empty()) material = tuft.parts[0].material;
      }
    }
  if (!out.indices.empty()) out.parts.push_back({material, 0, u32(out.indices.size())});
  out.measure();
  return out;
}
