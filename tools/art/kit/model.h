// Triangles while they are made, and the shapes that everything here is made of. Front sides are counter-clockwise.
#pragma once
#include "kit/math.h"

struct Paint {
  vec3 color{0.5f};
  f32 gloss = 0, glow = 0;  // gloss 0 matt to 1 metal
  Paint() = default;
  Paint(vec3 c, f32 gloss = 0, f32 glow = 0) : color(c), gloss(gloss), glow(glow) {}
  Paint operator*(f32 light) const { return {color * light, gloss, glow}; }
};
inline Paint mix(const Paint& a, const Paint& b, f32 t) {
  return {mix(a.color, b.color, t), mix(a.gloss, b.gloss, t), mix(a.glow, b.glow, t)};
}

struct Bind {  // at most two bones a vertex
  u8 bone = 0, other = 0;
  f32 weight = 1;  // of the first
};

enum class Detail : u8 { None, Wood, Plaster, Masonry, Rock };  // layers of the detail texture

struct Point {
  vec3 at{0}, normal{0, 1, 0};
  Paint paint;
  f32 sway = 0;  // in the wind
  Detail detail = Detail::None;
  bool isMark = false;  // turns red on murderers
  Bind bind;
  f32 shade = 1;  // baked: 1 open, 0 closed in
  vec3 lamps{0};  // baked light of a place's lamps
  vec2 uv{0};
};

struct Model {
  std::vector<Point> points;
  std::vector<u32> corners;
  void add(const Model&, const mat4& place = mat4(1));
  size_t triangles() const { return corners.size() / 3; }
};

struct Ring {
  vec3 center;
  vec2 radius;
  Paint paint;
  Bind bind{};
  f32 square = 0;  // 0 an ellipse, 1 nearly a box
};
struct Loft {
  i32 sides = 8;
  bool start = false, end = false;  // closed there
  vec3 axis{0};                     // first half axis of the rings; none: any that fits
  f32 turn = 0;                     // of the first corner, in sides
  std::function<vec3(vec3, f32 angle, i32 ring)> bend = nullptr;
};

class Kit {
 public:
  Paint paint;  // what new points get
  Bind bind;
  Detail detail = Detail::None;
  f32 sway = 0;
  bool isMark = false;
  f32 crease = 50;  // degrees: flatter edges inside a shape are smooth

  // Rings along a path. Two at one place with different paint give a crisp edge. A path that turns back shows its inside.
  void loft(const std::vector<Ring>&, const Loft&);
  // A grid from f(u, v), front where u × v points. Cloth has a back side too, a little darker.
  enum Sides { Front, Both };
  void sheet(i32 columns, i32 rows, Sides, const std::function<Point(f32 u, f32 v, ivec2 cell)>& f);
  // A flat outline in x and y, swollen along its middle line: blades, feathers, shields, crests.
  void plate(const std::vector<vec2>& left, const std::vector<vec2>& right, f32 thickness, Paint edge, Paint ridge);
  void box(vec3 center, vec3 half, f32 top = 1, f32 lean = 0);  // top: how wide it is up there
  void cone(vec3 from, vec3 to, f32 fromRadius, f32 toRadius, i32 sides, Paint from2, Paint to2);
  void ball(vec3 center, vec3 radius, i32 around, i32 rows, Paint low, Paint high, f32 lumps = 0, i32 seed = 0);

  Point point(vec3 at) const;
  void shape() { ++group_; }  // triangles that follow are smooth among themselves
  void triangle(const Point&, const Point&, const Point&);
  void quad(const Point& a, const Point& b, const Point& c, const Point& d) { triangle(a, b, c), triangle(a, c, d); }
  void leaf(const Point&, const Point&, const Point&);  // keeps the normals it is given

  void within(const mat4& place, const std::function<void()>& make);
  void mirrored(const std::function<void()>& make);  // make for +x; the other side follows with the bones of that side
  std::function<u8(u8)> otherSide;                   // the bone on the other side

  size_t triangles() const { return faces_.size(); }
  Model finish() const;

 private:
  struct Face {
    Point corners[3];
    i32 group;  // below 0: normals are given
    f32 crease;
  };
  std::vector<Face> faces_;
  i32 group_ = 0;
  mat4 place_{1};
};
