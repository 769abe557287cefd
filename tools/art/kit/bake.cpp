/*
 * Finds out whether triangles block a ray, and from that stores darkening and lamp light in the
 * points of a model. The tree behind it copies the triangles when it is built, so points moved
 * later do not reach it. From then on it is only read, and each block of 256 points writes to its
 * own points alone, so the blocks do not depend on one another.
 */
#include "kit/bake.h"

#include "tools/parallel.h"

Rays::Rays(std::initializer_list<const Model*> meshes) {
  std::vector<std::array<vec3, 3>> faces;
  for (auto* m : meshes)
    for (size_t i = 0; i < m->corners.size(); i += 3)
      faces.push_back({m->points[m->corners[i]].at, m->points[m->corners[i + 1]].at, m->points[m->corners[i + 2]].at});
  nodes_.push_back({});
  if (!faces.empty()) split(0, faces);
}
// Reorders the faces in place and halves them until at most four are left for a leaf: 10 become 5
// and 5, then each 5 becomes 2 and 3.
void Rays::split(u32 node, std::span<std::array<vec3, 3>> faces) {
  vec3 low(1e9f), high(-1e9f);
  for (auto& f : faces)
    for (vec3 p : f) low = min(low, p), high = max(high, p);
  if (faces.size() <= 4) {
    nodes_[node] = {low, high, u32(triangles_.size()), u32(faces.size())};
    for (auto& f : faces) triangles_.push_back({f[0], f[1] - f[0], f[2] - f[0]});
    return;
  }
  vec3 wide = high - low;
  i32 axis = wide.x > wide.y ? (wide.x > wide.z ? 0 : 2) : (wide.y > wide.z ? 1 : 2);
  size_t half = faces.size() / 2;
  // The sum is three times the middle of the face, which sorts the same without a division.
  auto middle = [axis](auto& f) { return f[0][axis] + f[1][axis] + f[2][axis]; };
  std::nth_element(faces.begin(), faces.begin() + i64(half), faces.end(),
                   [&](auto& a, auto& b) { return middle(a) < middle(b); });
  u32 first = u32(nodes_.size());
  nodes_[node] = {low, high, first, 0};
  // Both children are added before either is filled, so they stay neighbours and one index finds
  // the pair. The vector may move here, hence indices and no references.
  nodes_.resize(first + 2);
  split(first, faces.first(half));
  split(first + 1, faces.subspan(half));
}
bool Rays::hit(vec3 from, vec3 direction, f32 far) const {
  // Without triangles the root has count 0 and would be read as a parent of nodes that do not
  // exist.
  if (triangles_.empty()) return false;
  // Each step down takes one entry and adds two, so the stack grows by one per level, and halving
  // keeps the levels few.
  u32 open[64], count = 1;
  open[0] = 0;
  vec3 per = 1.f / (direction + vec3(1e-9f));
  while (count) {
    const Node& n = nodes_[open[--count]];
    vec3 a = (n.low - from) * per, b = (n.high - from) * per, in = min(a, b), out = max(a, b);
    if (std::max({in.x, in.y, in.z, 0.f}) > std::min({out.x, out.y, out.z, far})) continue;
    if (!n.count) {
      open[count++] = n.first;
      open[count++] = n.first + 1;
      continue;
    }
    for (u32 i = n.first; i < n.first + n.count; ++i) {
      const Triangle& t = triangles_[i];
      vec3 h = cross(direction, t.ac);
      f32 det = dot(t.ab, h);
      // Skips rays that run along the face. The sign of det is ignored, so a face blocks from both
      // sides.
      if (std::abs(det) < 1e-9f) continue;
      vec3 s = from - t.a;
      f32 u = dot(s, h) / det;
      if (u < 0 || u > 1) continue;
      vec3 q = cross(s, t.ab);
      f32 v = dot(direction, q) / det;
      if (v < 0 || u + v > 1) continue;
      f32 at = dot(t.ac, q) / det;
      if (at > 1e-4f && at < far) return true;
    }
  }
  return false;
}

void bakeShade(Model& m, const Rays& around, f32 reach, f32 strength, i32 rays) {
  parallel((m.points.size() + 255) / 256, [&](size_t block) {
    for (size_t i = block * 256; i < std::min(m.points.size(), block * 256 + 256); ++i) {
      Point& p = m.points[i];
      vec3 x = normalize(cross(p.normal, std::abs(p.normal.y) < 0.9f ? vec3(0, 1, 0) : vec3(1, 0, 0))), z = cross(x, p.normal);
      i32 hits = 0;
      for (i32 r = 0; r < rays; ++r) {  // more of them where light counts more
        // With 48 rays the first has part 0.01 and runs almost along the normal, the last has 0.99
        // and lies almost flat on the surface.
        f32 part = (f32(r) + 0.5f) / f32(rays);
        vec2 side = onCircle(f32(r) * 2.399963f) * std::sqrt(part);
        hits += around.hit(p.at + p.normal * 0.015f, x * side.x + z * side.y + p.normal * std::sqrt(1 - part), reach);
      }
      p.shade = 1 - strength * f32(hits) / f32(rays);
    }
  });
}
void bakeFigureShade(Model& m, f32 reach, f32 strength) {
  Model floor;
  for (vec2 c : {vec2(-3, -3), {-3, 3}, {3, 3}, {3, -3}}) floor.points.emplace_back().at = {c.x, 0, c.y};
  floor.corners = {0, 1, 2, 0, 2, 3};
  bakeShade(m, Rays({&m, &floor}), reach, strength);
}

void liftOffGround(Model& m, f32 height) {
  for (Point& p : m.points)
    if (p.paint.glow < 0.1f) p.paint.color *= mix(0.74f, 1.08f, std::clamp(p.at.y / height, 0.f, 1.f));
}

vec3 lampLight(const std::vector<BakedLamp>& lamps, vec3 at, vec3 normal, const Rays& around) {
  vec3 sum(0);
  for (const BakedLamp& l : lamps) {
    f32 away = distance(l.at, at) / l.reach;
    if (away >= 1) continue;
    // The 0.45 lets light reach a little round the edge: a face at right angles to the lamp still
    // gets 45 percent, one turned fully away gets less than 0 and is skipped.
    f32 light = (1 - away) * (1 - away) * (0.45f + 0.55f * dot(normal, normalize(l.at - at)));
    if (light <= 0) continue;
    f32 free = 0;
    for (i32 j = 0; j < 4; ++j) {  // a lamp is no point: its shadows are soft
      vec3 to = l.at + vec3(j & 1 ? 0.2f : -0.2f, j & 2 ? 0.2f : -0.1f, j & 1 ? -0.2f : 0.2f) - at;
      f32 far = length(to);
      // The ray ends 0.45 short, so what stands close around the lamp casts no shadow. Nearer than
      // that the range is negative, nothing can be hit and the sample counts as free.
      free += around.hit(at + normal * 0.03f, to / far, far - 0.45f) ? 0 : 0.25f;
    }
    sum += l.light * (light * (0.15f + 0.85f * free));
  }
  return sum;
}
void bakeLamps(Model& m, const Rays& around, const std::vector<BakedLamp>& lamps) {
  parallel((m.points.size() + 255) / 256, [&](size_t block) {
    for (size_t i = block * 256; i < std::min(m.points.size(), block * 256 + 256); ++i)
      m.points[i].lamps = lampLight(lamps, m.points[i].at, m.points[i].normal, around);
  });
}
