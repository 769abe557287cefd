#include "places/place.h"

vec3 uneven(Random& r, vec3 color, f32 by) {
  f32 all = 1 + r.between(-by, by), red = 1 + r.between(-by, by) * 0.3f, blue = 1 + r.between(-by, by) * 0.3f;
  return color * vec3(all * red, all, all * blue);
}

vec4 rockWhereSteep(f32 (*height)(vec2), vec2 p, vec4 layers) {
  vec2 x(0.4f, 0), z(0, 0.4f);
  f32 up = normalize(vec3(height(p - x) - height(p + x), 0.8f, height(p - z) - height(p + z))).y;
  return mix(layers, vec4(0, 0, 1, 0), 1 - smoothstep(0.74f, 0.86f, up));
}

void beam(Kit& k, vec3 from, vec3 to, f32 radius, vec3 color, f32 endRadius, bool closed) {
  k.crease = 30;
  k.detail = Detail::Wood;
  k.loft({{from, vec2(radius * 1.41f), color * 0.85f, k.bind},
          {to, vec2((endRadius < 0 ? radius : endRadius) * 1.41f), color * 1.1f, k.bind}},
         {.sides = 4, .start = closed, .end = closed, .turn = 0.5f});
  k.detail = Detail::None;
}
void panel(Kit& k, vec3 corner, vec3 along, vec3 up, ivec2 cells, const std::function<vec3(vec2)>& color) {
  k.sheet(cells.x, cells.y, Kit::Front, [&](f32 u, f32 v, ivec2) {
    Point p = k.point(corner + along * u + up * v);
    p.paint.color = color({u, v});
    return p;
  });
}
void lantern(Kit& k, vec3 at, f32 large) {
  k.crease = 40;
  Paint iron(rgb(0x3A3540), 0.5f);
  k.ball(at, vec3(0.1f, 0.13f, 0.1f) * large, 7, 4, {rgb(0xFF8F3C), 0, 1}, {rgb(0xFFD591), 0, 1});
  k.cone(at + vec3(0, 0.1f, 0) * large, at + vec3(0, 0.24f, 0) * large, 0.14f * large, 0.02f * large, 6, iron, iron * 1.6f);
  k.cone(at - vec3(0, 0.17f, 0) * large, at - vec3(0, 0.1f, 0) * large, 0.05f * large, 0.1f * large, 6, iron, iron);
}
void splitCircle(Kit& k, vec3 middle, f32 radius, f32 thick, Paint p, f32 from, f32 to) {
  std::vector<Ring> rings;
  constexpr i32 kSteps = 9;
  for (i32 i = 0; i <= kSteps; ++i) {
    f32 t = f32(i) / kSteps;
    rings.push_back(
        {middle + vec3(onCircle(rad(mix(from, to, t))) * radius, 0), vec2(thick * (0.6f + 0.4f * std::sin(kPi * t))), p});
  }
  k.loft(rings, {.sides = 4, .start = true, .end = true, .axis = {0, 0, 1}});
}

void shingles(Kit& k, Random& r, ivec2 count, f32 half, vec3 color, const std::function<vec3(f32, f32)>& at) {
  k.crease = 25;
  for (f32 side : {1.f, -1.f})
    for (i32 row = 0; row < count.x; ++row)
      for (i32 column = -1; column < count.y; ++column) {  // each its own leaf, the lower edge lifted
        f32 shift = f32(row & 1) * 0.5f, per = 2 * half / f32(count.y);
        f32 x0 = std::clamp(-half + per * (f32(column) + shift), -half, half),
            x1 = std::clamp(-half + per * (f32(column + 1) + shift), -half, half);
        if (x1 - x0 < 0.02f) continue;
        f32 low = std::max(0.f, f32(row) / f32(count.x) - 0.03f - r.unit() * 0.018f),
            high = std::min(1.f, (f32(row) + 1.12f) / f32(count.x));
        vec3 a = at(low, x0), b = at(low, x1), c = at(high, x1), d = at(high, x0),
             up = normalize(vec3(0, 1, 0.75f)) * (0.055f + 0.035f * r.unit());
        if (row == 0) a.z += 0.06f, b.z += 0.06f;
        a += up, b += up;
        a.x += 0.012f, b.x -= 0.012f;
        for (vec3* p : {&a, &b, &c, &d}) p->z *= side;
        vec3 own = uneven(r, color, 0.16f);
        if (r.unit() < 0.07f) own = mix(own, rgb(0x7C8A4E), 0.5f);  // moss
        auto corner = [&](vec3 p, f32 light) {
          Point q = k.point(p);
          q.paint.color = own * light;
          return q;
        };
        Point la = corner(a, 1.12f), lb = corner(b, 1.12f), hc = corner(c, 0.72f), hd = corner(d, 0.72f);
        k.shape();
        side > 0 ? k.quad(la, lb, hc, hd) : k.quad(la, hd, hc, lb);
        Point ua = corner(a - vec3(0, 0.07f, 0), 0.5f), ub = corner(b - vec3(0, 0.07f, 0), 0.5f), ea = corner(a, 0.5f),
              eb = corner(b, 0.5f);
        k.shape();
        side > 0 ? k.quad(ua, ub, eb, ea) : k.quad(ua, ea, eb, ub);
      }
}
