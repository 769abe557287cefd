#include "kit/write.h"

namespace {
u8 byte(f32 v) { return u8(std::lround(std::clamp(v, 0.f, 1.f) * 255)); }
}  // namespace

Vec3 engineVector(vec3 v, Turned t) { return t == Turned::Figure ? Vec3{-v.x, v.y, v.z} : Vec3{-v.z, v.y, -v.x}; }
Quat engineTurn(const mat3& m) {
  quat q = quat_cast(m);
  return {q.x, -q.y, -q.z, q.w};
}

MeshData engineMesh(const Model& mesh, Turned turned, sv material, bool skinned) {
  MeshData out;
  out.skinned = skinned;
  for (const Point& p : mesh.points) {
    Vertex v;
    v.position = engineVector(p.at, turned);
    Vec3 n = engineVector(p.normal, turned);
    f32 normal[] = {n.x, n.y, n.z};
    for (i32 i = 0; i < 3; ++i) v.normal[i] = i8(std::lround(std::clamp(normal[i], -1.f, 1.f) * 127));
    v.normal[3] = i8(p.detail);
    vec3 color = toScreen(p.paint.color);
    for (i32 i = 0; i < 3; ++i) v.color[i] = byte(color[i]), v.lamps[i] = byte(p.lamps[i] / 4);
    v.surface[0] = byte(p.shade), v.surface[1] = byte(p.paint.gloss), v.surface[2] = byte(p.paint.glow),
    v.surface[3] = byte(p.sway);
    v.uv[0] = p.uv.x, v.uv[1] = p.uv.y;
    v.bones[0] = p.bind.bone, v.bones[1] = p.bind.weight < 1 ? p.bind.other : p.bind.bone;
    v.weights[0] = byte(p.bind.weight), v.weights[1] = u8(255 - v.weights[0]);
    out.vertices.push_back(v);
  }
  for (bool isMark : {false, true}) {
    const u32 first = u32(out.indices.size());
    for (size_t i = 0; i < mesh.corners.size(); i += 3)
      if (mesh.points[mesh.corners[i]].isMark == isMark)
        for (size_t k : {0, 2, 1}) out.indices.push_back(mesh.corners[i + k]);  // the mirror turned the front sides around
    if (const u32 count = u32(out.indices.size()) - first)
      out.parts.push_back({isMark ? "UnitPK" : std::string(material), first, count});
  }
  addBackSides(out);
  out.measure();
  if (skinned)  // room for what the clips do
    for (Vec3 v : {out.bounds.min - Vec3{1, 0.5f, 1}, out.bounds.max + Vec3{1, 1, 1}}) out.bounds.add(v);
  return out;
}
SkeletonData engineSkeleton(const Skeleton& s) {
  SkeletonData out;
  for (auto& j : s) out.bones.push_back({j.name, i16(j.parent), engineVector(j.at, Turned::Figure)});
  return out;
}
