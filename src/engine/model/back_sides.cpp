// Cards draw a triangle from its front only. Closed bodies never show the other side; sheets such as capes and leaves do, and
// get a second triangle for it.
#include "engine/model/mesh.h"

namespace {
using Corners = std::array<Vec3, 3>;

Vec3 across(const Corners& t) { return cross(t[1] - t[0], t[2] - t[0]); }  // towards the front, as they are clockwise

// Which triangles belong to bodies without any edge that ends in the air.
std::vector<bool> closedOnes(const std::vector<Corners>& all) {
  struct Less {
    bool operator()(Vec3 a, Vec3 b) const { return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z); }
  };
  std::map<Vec3, u32, Less> places;  // corners with the same place are one, whatever their normals
  std::map<std::pair<u32, u32>, u32> edges;
  std::vector<std::array<u32, 3>> ids;
  std::vector<u32> body(all.size());
  std::iota(body.begin(), body.end(), 0u);
  auto bodyOf = [&](u32 t) {
    while (body[t] != t) t = body[t] = body[body[t]];
    return t;
  };
  for (u32 t = 0; t < all.size(); ++t) {
    auto& id = ids.emplace_back();
    for (size_t k = 0; k < 3; ++k) id[k] = places.try_emplace(all[t][k], u32(places.size())).first->second;
    for (size_t k = 0; k < 3; ++k) edges[{id[k], id[(k + 1) % 3]}] = t;
  }
  std::vector<bool> open(all.size(), false), closed(all.size());
  for (u32 t = 0; t < all.size(); ++t)
    for (size_t k = 0; k < 3; ++k) {
      auto other = edges.find({ids[t][(k + 1) % 3], ids[t][k]});
      if (other != edges.end()) body[bodyOf(t)] = bodyOf(other->second);
    }
  for (u32 t = 0; t < all.size(); ++t)
    for (size_t k = 0; k < 3; ++k)
      if (ids[t][k] != ids[t][(k + 1) % 3] && !edges.contains({ids[t][(k + 1) % 3], ids[t][k]})) open[bodyOf(t)] = true;
  for (u32 t = 0; t < all.size(); ++t) closed[t] = !open[bodyOf(t)];
  return closed;
}

bool hits(const Corners& t, Vec3 from, Vec3 way) {
  Vec3 u = t[1] - t[0], v = t[2] - t[0], p = cross(way, v);
  f32 det = dot(u, p);
  if (std::abs(det) < 1e-12f) return false;
  Vec3 s = from - t[0], q = cross(s, u);
  f32 a = dot(s, p) / det, b = dot(way, q) / det;
  return a >= 0 && b >= 0 && a + b <= 1 && dot(v, q) / det > 1e-4f;
}

struct Ball {  // around a triangle: most rays pass it by
  Vec3 middle;
  f32 reach = 0;
  explicit Ball(const Corners& t) : middle((t[0] + t[1] + t[2]) / 3) {
    for (Vec3 p : t) reach = std::max(reach, distance(p, middle));
  }
  bool near(Vec3 from, Vec3 way) const {
    Vec3 to = middle - from;
    f32 ahead = dot(to, way);
    return ahead > -reach && dot(to, to) - ahead * ahead <= reach * reach;
  }
};

// Can the back be seen from anywhere but below?
bool backShows(const std::vector<Corners>& all, const std::vector<Ball>& balls, size_t t) {
  Vec3 back = -normalized(across(all[t])), middle = balls[t].middle + back * 1e-3f;
  constexpr int kRays = 24;
  for (int i = 0; i < kRays; ++i) {
    f32 y = (f32(i) + 0.5f) / kRays, r = std::sqrt(1 - y * y), a = f32(i) * 2.39996f;
    Vec3 way{std::cos(a) * r, y, std::sin(a) * r};
    if (dot(way, back) < 0.05f) continue;
    bool free = true;
    for (size_t k = 0; free && k < all.size(); ++k) free = !balls[k].near(middle, way) || !hits(all[k], middle, way);
    if (free) return true;
  }
  return false;
}
}  // namespace

void addBackSides(MeshData& m) {
  if (std::exchange(m.oneSided, true)) return;
  std::vector<Corners> all;
  for (size_t i = 0; i + 2 < m.indices.size(); i += 3)
    all.push_back(
        {m.vertices[m.indices[i]].position, m.vertices[m.indices[i + 1]].position, m.vertices[m.indices[i + 2]].position});
  std::vector<bool> closed = closedOnes(all);
  std::vector<Ball> balls(all.begin(), all.end());
  std::vector<u32> indices;
  for (auto& part : m.parts) {
    u32 first = u32(indices.size());
    for (u32 i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
      u32 a = m.indices[i], b = m.indices[i + 1], c = m.indices[i + 2];
      indices.insert(indices.end(), {a, b, c});
      if (!closed[i / 3] && backShows(all, balls, i / 3)) indices.insert(indices.end(), {a, c, b});
    }
    part.firstIndex = first;
    part.indexCount = u32(indices.size()) - first;
  }
  m.indices = std::move(indices);
}
