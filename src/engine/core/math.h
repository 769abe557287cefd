// Vectors, rotations and matrices. Left-handed, y up; yaw 0 looks to +z, yaw 90 to +x; angles in degrees.
#pragma once
#include "engine/core/types.h"

struct Vec2 {
  f32 x = 0, y = 0;
  bool operator==(const Vec2&) const = default;
  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  Vec2 operator*(f32 f) const { return {x * f, y * f}; }
  Vec2 operator/(f32 f) const { return {x / f, y / f}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
};
struct Vec2i {
  i32 x = 0, y = 0;
  auto operator<=>(const Vec2i&) const = default;
};
struct Vec3 {
  f32 x = 0, y = 0, z = 0;
  bool operator==(const Vec3&) const = default;
  Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vec3 operator-() const { return {-x, -y, -z}; }
  Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  Vec3 operator*(f32 f) const { return {x * f, y * f, z * f}; }
  Vec3 operator/(f32 f) const { return {x / f, y / f, z / f}; }
  Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  Vec3& operator-=(Vec3 o) { return *this = *this - o; }
};
struct Vec4 {
  f32 x = 0, y = 0, z = 0, w = 0;
  bool operator==(const Vec4&) const = default;
};

inline constexpr f32 kDegrees = 3.14159265358979f / 180;
inline f32 mix(f32 a, f32 b, f32 t) { return a + (b - a) * t; }
inline f32 clamp01(f32 v) { return v > 0 ? (v < 1 ? v : 1) : 0; }  // NaN gives 0
inline f32 dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline f32 dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline f32 length(Vec2 v) { return std::sqrt(dot(v, v)); }
inline f32 length(Vec3 v) { return std::sqrt(dot(v, v)); }
inline f32 distance(Vec2 a, Vec2 b) { return length(a - b); }
inline f32 distance(Vec3 a, Vec3 b) { return length(a - b); }
inline Vec2 mix(Vec2 a, Vec2 b, f32 t) { return a + (b - a) * t; }
inline Vec3 mix(Vec3 a, Vec3 b, f32 t) { return a + (b - a) * t; }
Vec3 normalized(Vec3);                           // zero stays zero
Vec2 moveTowards(Vec2 from, Vec2 to, f32 most);  // lands exactly
Vec3 moveTowards(Vec3 from, Vec3 to, f32 most);

struct Quat {
  f32 x = 0, y = 0, z = 0, w = 1;
  bool operator==(const Quat&) const = default;
  Quat operator*(Quat) const;  // the right one turns first
  Vec3 operator*(Vec3) const;
  Quat inverse() const { return {-x, -y, -z, w}; }
};
Quat euler(f32 yaw, f32 pitch, f32 roll);  // positive pitch looks down
Quat aroundAxis(Vec3 unitAxis, f32 degrees);
Vec3 eulerOf(Quat);  // x pitch, y yaw, z roll
Quat lookRotation(Vec3 forward, Vec3 up = {0, 1, 0}, Quat ifNone = {});
Quat slerp(Quat a, Quat b, f32 t);  // t is clamped
f32 yawOf(Vec3 direction);

struct Mat4 {  // column-major, as the graphics library takes it
  std::array<f32, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
  Mat4 operator*(const Mat4&) const;
  Vec3 point(Vec3) const;      // affine
  Vec3 direction(Vec3) const;  // without the offset
  Vec4 operator*(Vec4) const;
  Vec3 offset() const { return {m[12], m[13], m[14]}; }
  Mat4 inverse() const;  // identity when there is none
};
Mat4 placement(Vec3 position, Quat rotation, Vec3 scale);
Mat4 viewFrom(Vec3 eye, Quat rotation);  // x right, y up, z into the picture
Mat4 perspective(f32 fieldOfViewY, f32 aspect, f32 near, f32 far);
Mat4 orthographic(f32 left, f32 right, f32 bottom, f32 top, f32 near, f32 far);

struct Color {
  f32 r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Color withAlpha(f32 alpha) const { return {r, g, b, alpha}; }
  u32 rgba() const {  // 0xRRGGBBAA
    auto byte = [](f32 v) { return u32(i32(clamp01(v) * 255 + 0.5f)); };
    return byte(r) << 24 | byte(g) << 16 | byte(b) << 8 | byte(a);
  }
  std::string hex(bool alpha) const;  // RRGGBB or RRGGBBAA, upper case
};
Color colorOf(u32 rgba);
Color mix(Color, Color, f32 t);

struct Box2 {  // y up
  Vec2 min, max;
  Vec2 size() const { return max - min; }
  Vec2 center() const { return (min + max) * 0.5f; }
  bool contains(Vec2 p) const { return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y; }
  bool operator==(const Box2&) const = default;
};
struct Box3 {
  Vec3 min{1e30f, 1e30f, 1e30f}, max{-1e30f, -1e30f, -1e30f};
  void add(Vec3);
  bool empty() const { return min.x > max.x; }
  Vec3 center() const { return (min + max) * 0.5f; }
};

struct Ray {
  Vec3 from, way;  // way: one long
};

// The tile that holds a world position (x, z), each from 0 to 255; safe for NaN, infinity and huge values.
struct Tile {
  u8 x = 0, y = 0;
  auto operator<=>(const Tile&) const = default;
};
Tile tileAt(Vec3 world);
