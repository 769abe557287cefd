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

// The triangles in a tree of boxes, so that a ray looks at few of them.
class Tree {
 public:
  explicit Tree(const std::vector<Corners>& all) : all_(all), order_(all.size()) {
    std::iota(order_.begin(), order_.end(), 0u);
    if (!all.empty()) add(0, u32(all.size()));
  }
  bool meets(Vec3 from, Vec3 way) const {
    Vec3 by{1 / way.x, 1 / way.y, 1 / way.z};  // a way along an axis gives infinity, which compares as it should
    for (u32 n = 0; n < nodes_.size();) {
      const Node& node = nodes_[n];
      bool near = passes(node.box, from, by);
      if (near && node.count)
        for (u32 i = node.first; i < node.first + node.count; ++i)
          if (hits(all_[order_[i]], from, way)) return true;
      n = near ? n + 1 : node.after;
    }
    return false;
  }

 private:
  struct Node {  // followed by those within it; count: of triangles, when there are none
    Box3 box;
    u32 first, count, after;
  };
  static bool passes(const Box3& b, Vec3 from, Vec3 by) {
    f32 enter = 0, leave = 1e30f;
    auto slab = [&](f32 low, f32 high, f32 at, f32 k) {
      f32 x = (low - at) * k, y = (high - at) * k;
      enter = std::max(enter, std::min(x, y));
      leave = std::min(leave, std::max(x, y));
    };
    slab(b.min.x, b.max.x, from.x, by.x), slab(b.min.y, b.max.y, from.y, by.y), slab(b.min.z, b.max.z, from.z, by.z);
    return enter <= leave;
  }
  void add(u32 first, u32 end) {
    constexpr u32 kFew = 4;
    u32 here = u32(nodes_.size());
    Box3 box;
    for (u32 i = first; i < end; ++i)
      for (Vec3 p : all_[order_[i]]) box.add(p);
    constexpr f32 kSkin = 1e-5f;  // flat boxes are met, too
    box = {box.min - Vec3{kSkin, kSkin, kSkin}, box.max + Vec3{kSkin, kSkin, kSkin}};
    nodes_.push_back({box, first, end - first <= kFew ? end - first : 0, 0});
    if (end - first > kFew) {
      Vec3 size = box.max - box.min;
      f32 Vec3::* axis = size.x > size.y && size.x > size.z ? &Vec3::x : size.y > size.z ? &Vec3::y : &Vec3::z;
      auto at = [&](u32 t) { return all_[t][0].*axis + all_[t][1].*axis + all_[t][2].*axis; };
      u32 middle = first + (end - first) / 2;
      std::nth_element(order_.begin() + first, order_.begin() + middle, order_.begin() + end,
                       [&](u32 a, u32 b) { return at(a) < at(b); });
      add(first, middle);
      add(middle, end);
    }
    nodes_[here].after = u32(nodes_.size());
  }
  const std::vector<Corners>& all_;
  std::vector<u32> order_;
  std::vector<Node> nodes_;
};

// Can the back be seen from anywhere but below?
bool backShows(const Corners& t, const Tree& all) {
  Vec3 back = -normalized(across(t)), middle = (t[0] + t[1] + t[2]) / 3 + back * 1e-3f;
  constexpr int kRays = 24;
  for (int i = 0; i < kRays; ++i) {
    f32 y = (f32(i) + 0.5f) / kRays, r = std::sqrt(1 - y * y), a = f32(i) * 2.39996f;
    Vec3 way{std::cos(a) * r, y, std::sin(a) * r};
    if (dot(way, back) >= 0.05f && !all.meets(middle, way)) return true;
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
  Tree tree(all);
  std::vector<u32> indices;
  for (auto& part : m.parts) {
    u32 first = u32(indices.size());
    for (u32 i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
      u32 a = m.indices[i], b = m.indices[i + 1], c = m.indices[i + 2];
      indices.insert(indices.end(), {a, b, c});
      if (!closed[i / 3] && backShows(all[i / 3], tree)) indices.insert(indices.end(), {a, c, b});
    }
    part.firstIndex = first;
    part.indexCount = u32(indices.size()) - first;
  }
  m.indices = std::move(indices);
}
