// Light that is worked out when content is built: what closes a point in, and the lamps around it.
#pragma once
#include "kit/model.h"

class Rays {  // tells whether anything is in the way
 public:
  explicit Rays(std::initializer_list<const Model*>);
  bool hit(vec3 from, vec3 direction, f32 far) const;

 private:
  struct Node {
    vec3 low, high;
    u32 first, count;  // triangles; count 0: the first of two nodes
  };
  struct Triangle {
    vec3 a, ab, ac;
  };
  void split(u32 node, std::span<std::array<vec3, 3>> faces);
  std::vector<Node> nodes_;
  std::vector<Triangle> triangles_;
};

struct BakedLamp {
  vec3 at;
  f32 reach;
  vec3 light;
};
vec3 lampLight(const std::vector<BakedLamp>&, vec3 at, vec3 normal, const Rays&);

void bakeShade(Model&, const Rays&, f32 reach, f32 strength, i32 rays = 48);
void bakeFigureShade(Model&, f32 reach = 0.5f, f32 strength = 0.75f);  // in the bind pose, above a floor
void liftOffGround(Model&, f32 height = 1.6f);                         // darker at the feet, brighter at the head
void bakeLamps(Model&, const Rays&, const std::vector<BakedLamp>&);
