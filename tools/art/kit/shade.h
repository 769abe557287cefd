// Baked light: how open a corner is to the sky, and what the lamps of a place give it.
#pragma once
#include "kit/shape.h"

namespace art {
struct Rays {  // any-hit rays for baking
  struct Node {
    vec3 lo, hi;
    int first, count;
  };
  vector<Node> nodes;
  vector<vec3> points;  // 3 per triangle
  void build(const vector<const Shape*>& ms);
  bool hit(vec3 o, vec3 d, float far) const;

 private:
  void split(int node, vector<int>& id, vector<vec3>& src, int a, int b);
};

struct Lamp {
  vec3 at;
  float reach;
  vec3 color;  // linear, with its strength
};
void bakeShade(Shape&, const Rays&, float far, float strength, int rays = 48);
vec3 lampLight(const vector<Lamp>&, vec3 at, vec3 normal, const Rays&);
void bakeLamps(Shape&, const Rays&, const vector<Lamp>&);
}  // namespace art
