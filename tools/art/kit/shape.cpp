#include "kit/shape.h"
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

namespace art {
void Shape::add(const Shape& o, const mat4& t, vec3 tint) {
  uint32_t base = corners.size();
  mat3 nm = transpose(inverse(mat3(t)));
  for (Corner x : o.corners) {
    x.at = vec3(t * vec4(x.at, 1));
    x.normal = normalize(nm * x.normal);
    x.color *= tint;
    corners.push_back(x);
  }
  for (auto k : o.indices) indices.push_back(base + k);
}
void Kit::loft(const vector<Ring>& r, int n, int cap0, int cap1, vec3 ax, float turn,
               const std::function<vec3(vec3, float, int)>& shape) {
  vector<vector<Corner>> g;
  vec3 zp(0), xp(0);
  for (size_t k = 0; k < r.size(); k++) {
    vec3 d = normalize(r[std::min(k + 1, r.size() - 1)].center - r[k ? k - 1 : 0].center + vec3(0, 1e-6f, 0));
    vec3 x = ax, z;
    if (dot(ax, ax) < .1f) x = fabs(d.x) > .9f ? vec3(0, 0, 1) : vec3(1, 0, 0);
    z = normalize(cross(x, d));
    x = normalize(cross(d, z));
    if (dot(z, zp) < 0) z = -z;
    if (dot(x, xp) < 0) x = -x;
    zp = z;
    xp = x;  // a path that turns back keeps its frame: bowls, brims
    vector<Corner> q;
    for (int j = 0; j < n; j++) {
      float a = (j + turn) * 2 * PI / n, cx = cos(a), cz = sin(a);
      float m = std::max(fabs(cx), fabs(cz));
      float s = mix(1.f, 1.f / m, r[k].square * .8f);
      vec3 p = r[k].center + x * cx * s * r[k].half.x + z * cz * s * r[k].half.y;
      if (shape) p = shape(p, a, int(k));
      Corner v = corner(p);
      v.color = r[k].color;
      v.surface.x = r[k].gloss;
      v.surface.y = r[k].glow;
      v.bones = {r[k].bone, r[k].other, r[k].weight};
      q.push_back(v);
    }
    g.push_back(q);
  }
  // orientation: outward for a path in the direction of x × z
  for (size_t k = 0; k + 1 < g.size(); k++)
    for (int j = 0; j < n; j++) {
      int l = (j + 1) % n;
      quad(g[k][j], g[k + 1][j], g[k + 1][l], g[k][l]);
    }
  auto cap = [&](int mode, size_t k, bool top) {
    if (!mode) return;
    Corner c = g[k][0];
    c.at = vec3(0);
    for (auto& v : g[k]) c.at += v.at / float(n);
    for (int j = 0; j < n; j++) {
      int l = (j + 1) % n;
      if (top) tri(c, g[k][l], g[k][j]);
      else tri(c, g[k][j], g[k][l]);
    }
  };
  cap(cap0, 0, false);
  cap(cap1, g.size() - 1, true);
}
void Kit::sheet(int nu, int nv, const std::function<Corner(float, float)>& f) {
  for (int a = 0; a < nu; a++)
    for (int b = 0; b < nv; b++) {
      cellU = a;
      cellV = b;
      float u = float(a) / nu, v = float(b) / nv, du = 1.f / nu, dv = 1.f / nv;
      quad(f(u, v), f(u, v + dv), f(u + du, v + dv), f(u + du, v));
    }
}
void Kit::plate(const vector<vec2>& l, const vector<vec2>& r, float th, vec3 edge, vec3 ridge) {
  int n = l.size();
  auto V = [&](vec2 p, float z, vec3 c) {
    Corner v = corner(vec3(p, z));
    v.color = c;
    return v;
  };
  for (int s = -1; s <= 1; s += 2)
    for (int side = 0; side < 2; side++) {
      next();
      for (int k = 0; k + 1 < n; k++) {
        vec2 m0 = (l[k] + r[k]) * .5f, m1 = (l[k + 1] + r[k + 1]) * .5f;
        float t0 = th * std::min(1.f, length(l[k] - r[k]) * 12), t1 = th * std::min(1.f, length(l[k + 1] - r[k + 1]) * 12);
        Corner c = V(m1, s * t1, ridge), d = V(m0, s * t0, ridge), a = V(side ? r[k] : l[k], 0, edge),
               b = V(side ? r[k + 1] : l[k + 1], 0, edge);
        if ((s > 0) != (side == 1)) quad(a, d, c, b);
        else quad(a, b, c, d);
      }
    }
  next();
}
void Kit::box(vec3 c, vec3 h, float taper, float lean) {
  vec3 q[8];
  for (int k = 0; k < 8; k++) {
    vec3 s(k & 1 ? 1 : -1, k & 2 ? 1 : -1, k & 4 ? 1 : -1);
    float t = s.y > 0 ? taper : 1;
    q[k] = c + vec3(s.x * h.x * t + (s.y > 0 ? lean : 0), s.y * h.y, s.z * h.z * t);
  }
  static const int f[6][4] = {{0, 4, 6, 2}, {5, 1, 3, 7}, {0, 1, 5, 4}, {2, 6, 7, 3}, {1, 0, 2, 3}, {4, 5, 7, 6}};
  for (auto& a : f) {
    next();
    quad(corner(q[a[0]]), corner(q[a[1]]), corner(q[a[2]]), corner(q[a[3]]));
  }
  next();
}
void Kit::cone(vec3 a, vec3 b, float ra, float rb, int n, vec3 ca, vec3 cb) {
  next();
  int B0 = bone.x, B1 = bone.y;
  float w = bone.z;
  loft({{a, vec2(ra), ca, B0, B1, w, 0, gloss, glow}, {b, vec2(rb), cb, B0, B1, w, 0, gloss, glow}}, n);
  next();
}
void Kit::ball(vec3 c, vec3 r, int n, int m, vec3 lo, vec3 hi, float lump, int seed) {
  next();
  auto P = [&](int a, int b) {
    a %= n;
    float th = PI * b / m, ph = 2 * PI * a / n + (b % 2) * PI / n;
    float k = 1 + lump * (hash2(b == 0 || b == m ? 0 : a, b, seed) - .5f);
    vec3 d(sin(th) * cos(ph), cos(th), sin(th) * sin(ph));
    Corner v = corner(c + d * r * k);
    v.color = mix(lo, hi, d.y * .5f + .5f);
    return v;
  };
  for (int b = 0; b < m; b++)
    for (int a = 0; a < n; a++) {
      // offset rows: two triangles with the diagonal that suits the shift
      Corner p = P(a, b), q = P(a + 1, b), s = P(a, b + 1), u = P(a + 1, b + 1);
      if (b % 2 == 0) {
        if (b) tri(p, q, s);
        if (b < m - 1) tri(q, u, s);
      } else {
        if (b) tri(p, q, u);
        if (b < m - 1) tri(p, u, s);
      }
    }
  next();
}
}  // namespace art
