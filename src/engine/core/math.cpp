#include "engine/core/math.h"

Vec3 normalized(Vec3 v) {
  f32 l = length(v);
  return l > 0 && l < std::numeric_limits<f32>::infinity() ? v / l : Vec3{};
}

template <class V>
static V towards(V from, V to, f32 most) {
  V way = to - from;
  f32 l = length(way);
  return !(l > most) || l == 0 ? to : from + way * (most / l);
}
Vec2 moveTowards(Vec2 from, Vec2 to, f32 most) { return towards(from, to, most); }
Vec3 moveTowards(Vec3 from, Vec3 to, f32 most) { return towards(from, to, most); }

Quat Quat::operator*(Quat o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x, w * o.z + x * o.y - y * o.x + z * o.w,
          w * o.w - x * o.x - y * o.y - z * o.z};
}
Vec3 Quat::operator*(Vec3 v) const {
  Vec3 u{x, y, z}, t = cross(u, v) * 2;
  return v + t * w + cross(u, t);
}
Quat aroundAxis(Vec3 a, f32 degrees) {
  f32 h = degrees * kDegrees / 2, s = std::sin(h);
  return {a.x * s, a.y * s, a.z * s, std::cos(h)};
}
Quat euler(f32 yaw, f32 pitch, f32 roll) {
  return aroundAxis({0, 1, 0}, yaw) * aroundAxis({1, 0, 0}, pitch) * aroundAxis({0, 0, 1}, roll);
}
Vec3 eulerOf(Quat q) {
  Vec3 f = q * Vec3{0, 0, 1};
  f32 pitch = std::asin(std::clamp(-f.y, -1.f, 1.f));
  if (std::abs(f.y) > 0.99999f) {  // straight up or down: all of the turn counts as yaw
    Vec3 r = q * Vec3{1, 0, 0};
    return {pitch / kDegrees, std::atan2(-r.z, r.x) / kDegrees, 0};
  }
  f32 yaw = std::atan2(f.x, f.z);
  Vec3 r = (aroundAxis({0, 1, 0}, yaw / kDegrees) * aroundAxis({1, 0, 0}, pitch / kDegrees)).inverse() * (q * Vec3{1, 0, 0});
  return {pitch / kDegrees, yaw / kDegrees, std::atan2(r.y, r.x) / kDegrees};
}
Quat lookRotation(Vec3 forward, Vec3 up, Quat ifNone) {
  Vec3 f = normalized(forward);
  if (f == Vec3{}) return ifNone;
  Vec3 r = normalized(cross(up, f));
  if (r == Vec3{}) r = normalized(cross(std::abs(f.y) > 0.9f ? Vec3{0, 0, f.y > 0 ? -1.f : 1.f} : Vec3{0, 1, 0}, f));
  Vec3 u = cross(f, r);
  // from the matrix whose columns are r, u, f
  f32 t = r.x + u.y + f.z;
  if (t > 0) {
    f32 s = std::sqrt(t + 1) * 2;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
  }
  if (r.x > u.y && r.x > f.z) {
    f32 s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    return {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    f32 s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    return {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  f32 s = std::sqrt(1 + f.z - r.x - u.y) * 2;
  return {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
}
Quat slerp(Quat a, Quat b, f32 t) {
  t = clamp01(t);
  f32 d = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w, sign = d < 0 ? -1.f : 1.f;
  d *= sign;
  f32 p = 1 - t, q = t;
  if (d < 0.9995f) {
    f32 angle = std::acos(d), s = std::sin(angle);
    p = std::sin(p * angle) / s;
    q = std::sin(q * angle) / s;
  }
  q *= sign;
  Quat r{a.x * p + b.x * q, a.y * p + b.y * q, a.z * p + b.z * q, a.w * p + b.w * q};
  f32 l = std::sqrt(r.x * r.x + r.y * r.y + r.z * r.z + r.w * r.w);
  return l > 0 ? Quat{r.x / l, r.y / l, r.z / l, r.w / l} : a;
}
f32 yawOf(Vec3 d) { return std::atan2(d.x, d.z) / kDegrees; }

Mat4 Mat4::operator*(const Mat4& o) const {
  Mat4 r;
  for (int c = 0; c < 4; ++c)
    for (int i = 0; i < 4; ++i)
      r.m[c * 4 + i] = m[i] * o.m[c * 4] + m[4 + i] * o.m[c * 4 + 1] + m[8 + i] * o.m[c * 4 + 2] + m[12 + i] * o.m[c * 4 + 3];
  return r;
}
Vec3 Mat4::direction(Vec3 v) const {
  return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z, m[2] * v.x + m[6] * v.y + m[10] * v.z};
}
Vec3 Mat4::point(Vec3 v) const { return direction(v) + offset(); }
Vec4 Mat4::operator*(Vec4 v) const {
  f32 r[4];
  for (int i = 0; i < 4; ++i) r[i] = m[i] * v.x + m[4 + i] * v.y + m[8 + i] * v.z + m[12 + i] * v.w;
  return {r[0], r[1], r[2], r[3]};
}
Mat4 Mat4::inverse() const {
  f64 a[4][8];
  for (int r = 0; r < 4; ++r)
    for (int c = 0; c < 4; ++c) a[r][c] = m[c * 4 + r], a[r][c + 4] = r == c;
  for (int c = 0; c < 4; ++c) {
    int best = c;
    for (int r = c + 1; r < 4; ++r)
      if (std::abs(a[r][c]) > std::abs(a[best][c])) best = r;
    if (!(std::abs(a[best][c]) > 1e-30)) return {};
    std::swap(a[c], a[best]);
    f64 by = 1 / a[c][c];
    for (f64& v : a[c]) v *= by;
    for (int r = 0; r < 4; ++r)
      if (f64 f = a[r][c]; r != c && f != 0)
        for (int k = 0; k < 8; ++k) a[r][k] -= f * a[c][k];
  }
  Mat4 out;
  for (int r = 0; r < 4; ++r)
    for (int c = 0; c < 4; ++c) out.m[c * 4 + r] = f32(a[r][c + 4]);
  return out;
}
Mat4 placement(Vec3 p, Quat q, Vec3 s) {
  Vec3 x = q * Vec3{s.x, 0, 0}, y = q * Vec3{0, s.y, 0}, z = q * Vec3{0, 0, s.z};
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, p.x, p.y, p.z, 1}};
}
Mat4 viewFrom(Vec3 eye, Quat q) {
  Vec3 x = q * Vec3{1, 0, 0}, y = q * Vec3{0, 1, 0}, z = q * Vec3{0, 0, 1};
  return {{x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, -dot(x, eye), -dot(y, eye), -dot(z, eye), 1}};
}
Mat4 perspective(f32 fov, f32 aspect, f32 n, f32 f) {
  f32 t = 1 / std::tan(fov * kDegrees / 2);
  return {{t / aspect, 0, 0, 0, 0, t, 0, 0, 0, 0, (f + n) / (f - n), 1, 0, 0, -2 * f * n / (f - n), 0}};
}
Mat4 orthographic(f32 l, f32 r, f32 b, f32 t, f32 n, f32 f) {
  return {{2 / (r - l), 0, 0, 0, 0, 2 / (t - b), 0, 0, 0, 0, 2 / (f - n), 0, -(r + l) / (r - l), -(t + b) / (t - b),
           -(f + n) / (f - n), 1}};
}

std::string Color::hex(bool alpha) const {
  char text[12];
  std::snprintf(text, sizeof text, "%08X", rgba());
  return {text, alpha ? 8u : 6u};
}
Color colorOf(u32 v) { return {f32(v >> 24) / 255, f32(v >> 16 & 255) / 255, f32(v >> 8 & 255) / 255, f32(v & 255) / 255}; }
Color mix(Color a, Color b, f32 t) { return {mix(a.r, b.r, t), mix(a.g, b.g, t), mix(a.b, b.b, t), mix(a.a, b.a, t)}; }

void Box3::add(Vec3 p) {
  min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
  max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
}

Tile tileAt(Vec3 w) { return {saturate<u8>(std::floor(w.x)), saturate<u8>(std::floor(w.z))}; }
