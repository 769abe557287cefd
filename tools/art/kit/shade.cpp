#include "kit/shade.h"
#include "kit/parallel.h"
#include <algorithm>

namespace art {
void Rays::build(const vector<const Shape*>& ms) {
  vector<vec3> src;
  for (auto* m : ms)
    for (auto k : m->indices) src.push_back(m->corners[k].at);
  vector<int> id(src.size() / 3);
  for (size_t k = 0; k < id.size(); k++) id[k] = k;
  nodes.clear();
  points.clear();
  nodes.push_back({});
  if (id.size()) split(0, id, src, 0, id.size());
}
void Rays::split(int node, vector<int>& id, vector<vec3>& s, int a, int b) {
  vec3 lo(1e9f), hi(-1e9f);
  for (int k = a; k < b; k++)
    for (int c = 0; c < 3; c++) {
      lo = min(lo, s[id[k] * 3 + c]);
      hi = max(hi, s[id[k] * 3 + c]);
    }
  nodes[node].lo = lo;
  nodes[node].hi = hi;
  if (b - a <= 4) {
    nodes[node].first = points.size();
    nodes[node].count = b - a;
    for (int k = a; k < b; k++)
      for (int c = 0; c < 3; c++) points.push_back(s[id[k] * 3 + c]);
    return;
  }
  vec3 e = hi - lo;
  int x = e.x > e.y ? (e.x > e.z ? 0 : 2) : (e.y > e.z ? 1 : 2);
  int mid = (a + b) / 2;
  std::nth_element(id.begin() + a, id.begin() + mid, id.begin() + b, [&](int i, int j) {
    return s[i * 3][x] + s[i * 3 + 1][x] + s[i * 3 + 2][x] < s[j * 3][x] + s[j * 3 + 1][x] + s[j * 3 + 2][x];
  });
  int l = nodes.size();
  nodes.push_back({});
  nodes.push_back({});
  nodes[node].first = l;
  nodes[node].count = 0;
  split(l, id, s, a, mid);
  split(l + 1, id, s, mid, b);
}
bool Rays::hit(vec3 o, vec3 d, float far) const {
  if (points.empty()) return false;
  int st[64], sp = 0;
  st[sp++] = 0;
  vec3 inv = 1.f / (d + vec3(1e-9f));
  while (sp) {
    const Node& k = nodes[st[--sp]];
    vec3 a = (k.lo - o) * inv, b = (k.hi - o) * inv, mn = min(a, b), mx = max(a, b);
    float t0 = std::max(std::max(mn.x, mn.y), std::max(mn.z, 0.f)), t1 = std::min(std::min(mx.x, mx.y), std::min(mx.z, far));
    if (t0 > t1) continue;
    if (!k.count) {
      st[sp++] = k.first;
      st[sp++] = k.first + 1;
      continue;
    }
    for (int q = 0; q < k.count; q++) {
      vec3 A = points[k.first + q * 3], e1 = points[k.first + q * 3 + 1] - A, e2 = points[k.first + q * 3 + 2] - A,
           h = cross(d, e2);
      float det = dot(e1, h);
      if (fabs(det) < 1e-9f) continue;
      vec3 s = o - A;
      float u = dot(s, h) / det;
      if (u < 0 || u > 1) continue;
      vec3 qq = cross(s, e1);
      float v = dot(d, qq) / det;
      if (v < 0 || u + v > 1) continue;
      float t = dot(e2, qq) / det;
      if (t > 1e-4f && t < far) return true;
    }
  }
  return false;
}

void bakeShade(Shape& shape, const Rays& rays, float far, float strength, int count) {
  onAllCores(shape.corners.size(), [&](size_t i) {
    Corner& c = shape.corners[i];
    vec3 x = normalize(cross(c.normal, std::abs(c.normal.y) < .9f ? vec3(0, 1, 0) : vec3(1, 0, 0))), z = cross(x, c.normal);
    int hits = 0;
    for (int r = 0; r < count; ++r) {  // evenly over the half sphere, denser towards the normal
      float u = (r + .5f) / count, a = r * 2.399963f;
      vec3 d = (x * cos(a) + z * sin(a)) * sqrt(u) + c.normal * sqrt(1 - u);
      hits += rays.hit(c.at + c.normal * .015f, d, far);
    }
    c.open = 1 - strength * hits / count;
  });
}
static float partInLight(vec3 lamp, vec3 at, vec3 normal, const Rays& rays) {
  int open = 0;
  for (int j = 0; j < 4; ++j) {  // four places around the flame: soft edges
    vec3 to = lamp + vec3(j & 1 ? .2f : -.2f, j & 2 ? .2f : -.1f, j & 1 ? -.2f : .2f) - at;
    float far = length(to);
    open += !rays.hit(at + normal * .03f, to / far, far - .45f);
  }
  return open / 4.f;
}
vec3 lampLight(const vector<Lamp>& lamps, vec3 at, vec3 normal, const Rays& rays) {
  vec3 sum(0);
  for (auto& lamp : lamps) {
    vec3 to = lamp.at - at;
    float left = 1 - length(to) / lamp.reach;
    if (left <= 0) continue;
    float strength = left * left * (.45f + .55f * dot(normal, normalize(to)));
    if (strength > 0) sum += lamp.color * strength * (.15f + .85f * partInLight(lamp.at, at, normal, rays));
  }
  return sum;
}
void bakeLamps(Shape& shape, const Rays& rays, const vector<Lamp>& lamps) {
  onAllCores(shape.corners.size(), [&](size_t i) {
    Corner& c = shape.corners[i];
    c.lamps = lampLight(lamps, c.at, c.normal, rays);
  });
}
}  // namespace art
