// A small mesh kit: lofts, sheets, plates, balls and boxes with a colour at every corner.
#pragma once
#include "kit/noise.h"
#include <functional>
#include <vector>

namespace art {
using std::vector;

struct Corner {
  vec3 at{0}, normal{0, 1, 0}, color{1};
  vec4 surface{0};  // gloss (0 matt .. 1 metal), glow, detail layer, sway in wind
  float open = 1;
  vec3 bones{0, 0, 1};  // bone, bone, weight of the first
  vec3 lamps{0};        // baked light of the place's lamps
  vec2 uv{0};           // for the detail layer, projected along the face's main axis
};
struct Shape {
  vector<Corner> corners;
  vector<uint32_t> indices;
  void add(const Shape& o, const mat4& t = mat4(1), vec3 tint = vec3(1));
};

struct Ring {
  vec3 center;
  vec2 half;  // centre, half axes
  vec3 color;
  int bone = 0, other = 0;
  float weight = 1;
  float square = 0;  // 0 ellipse .. 1 nearly a box
  float gloss = 0, glow = 0;
};

struct Kit {
  struct Triangle {
    Corner corners[3];
    int group;
  };
  vector<Triangle> triangles;
  int group = 0;
  float crease = 50;
  int cellU = 0, cellV = 0;  // cell being made by sheet(): one colour a cell gives crisp patterns
  // pen: what new vertices get
  vec3 color{0.5f};
  float gloss = 0, glow = 0, layer = 0, sway = 0;
  vec3 bone{0, 0, 1};
  mat4 place{1};
  vector<mat4> stack;
  void push(const mat4& m) {
    stack.push_back(place);
    place = place * m;
  }
  void pop() {
    place = stack.back();
    stack.pop_back();
  }
  Kit& pen(vec3 c, float gl = 0, float gw = 0) {
    color = c;
    gloss = gl;
    glow = gw;
    return *this;
  }
  Corner corner(vec3 p) const {
    Corner v;
    v.at = vec3(place * vec4(p, 1));
    v.color = color;
    v.surface = {gloss, glow, layer, sway};
    v.bones = bone;
    return v;
  }
  void tri(const Corner& a, const Corner& b, const Corner& c) { triangles.push_back({{a, b, c}, group}); }
  void quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    tri(a, b, c);
    tri(a, c, d);
  }
  void next() { group++; }
  // rings of n points; axes follow the path unless fixed; cap 0 open, 1 flat, 2 pointed
  void loft(const vector<Ring>& r, int n, int cap0 = 1, int cap1 = 1, vec3 ax = vec3(0), float turn = 0,
            const std::function<vec3(vec3, float, int)>& shape = nullptr);
  void sheet(int nu, int nv, const std::function<Corner(float, float)>& f);  // open cloth
  // flat outline (x, y) with a ridge of half thickness th along its middle line: blades, shields, feathers
  void plate(const vector<vec2>& left, const vector<vec2>& right, float th, vec3 edge, vec3 ridge);
  void box(vec3 c, vec3 h, float taper = 1, float lean = 0);
  void cone(vec3 a, vec3 b, float ra, float rb, int n, vec3 ca, vec3 cb);
  void ball(vec3 c, vec3 r, int n, int m, vec3 lo, vec3 hi, float lump = 0, int seed = 0);
  Shape finish();
};
}  // namespace art
