#include "engine/model/mesh.h"

#include "engine/core/bytes.h"
#include "engine/core/log.h"

namespace {
constexpr u32 kMagic = 0x3148534D;  // "MSH1"
constexpr u32 kMostParts = 64, kMostBones = 64;
constexpr f32 kFarthest = 1e5f;

bool sound(f32 v) { return std::abs(v) <= kFarthest; }  // false for NaN
void check(bool ok, sv what) {
  if (!ok) throw std::runtime_error(str("a mesh has nonsense in its ", what));
}
}  // namespace

void MeshData::measure() {
  bounds = {};
  for (auto& v : vertices) bounds.add(v.position);
}

Bytes write(const MeshData& m) {
  ByteWriter w;
  w.add(kMagic);
  w.add(u8(m.skinned | m.oneSided << 1));
  for (f32 v : {m.bounds.min.x, m.bounds.min.y, m.bounds.min.z, m.bounds.max.x, m.bounds.max.y, m.bounds.max.z}) w.add(v);
  w.add(u32(m.parts.size()));
  for (auto& p : m.parts) {
    w.addText(p.material);
    w.add(p.firstIndex);
    w.add(p.indexCount);
  }
  w.add(u32(m.vertices.size()));
  w.add(u32(m.indices.size()));
  w.addAll(m.vertices);
  w.addAll(m.indices);
  return w.out;
}

MeshData readMesh(std::span<const u8> bytes) {
  ByteReader r{bytes};
  if (r.get<u32>() != kMagic) throw std::runtime_error("no mesh of this version");
  MeshData m;
  u8 flags = r.get<u8>();
  m.skinned = flags & 1;
  m.oneSided = flags & 2;
  for (f32* v : {&m.bounds.min.x, &m.bounds.min.y, &m.bounds.min.z, &m.bounds.max.x, &m.bounds.max.y, &m.bounds.max.z})
    check(sound(*v = r.get<f32>()), "bounds");
  u32 parts = r.get<u32>();
  check(parts <= kMostParts, "parts");
  for (u32 i = 0; i < parts; ++i) {
    MeshPart p{r.text(), 0, 0};
    p.firstIndex = r.get<u32>();
    p.indexCount = r.get<u32>();
    m.parts.push_back(std::move(p));
  }
  u32 vertices = r.get<u32>(), indices = r.get<u32>();
  m.vertices = r.all<Vertex>(vertices);
  m.indices = r.all<u32>(indices);
  check(r.left() == 0, "size");
  for (auto& v : m.vertices) {
    check(sound(v.position.x) && sound(v.position.y) && sound(v.position.z) && sound(v.uv[0]) && sound(v.uv[1]), "vertices");
    check(!m.skinned || (v.bones[0] < kMostBones && v.bones[1] < kMostBones), "bones");
  }
  for (u32 i : m.indices) check(i < vertices, "triangles");
  for (auto& p : m.parts)
    check(p.indexCount % 3 == 0 && p.firstIndex <= indices && p.indexCount <= indices - p.firstIndex, "parts");
  return m;
}
