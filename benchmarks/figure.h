// A figure of 830 triangles with 35 bones, as both renderers get it: a jointed tube that leans and turns with time.
#pragma once
#include "engine/model/mesh.h"

inline constexpr int kFigures = 100, kBones = 35, kSides = 10, kRings = 42;  // 41 rows of 10 pairs of triangles and a cap of 10

inline MeshData benchFigure() {
  MeshData m;
  // Each ring has 11 vertices for 10 sides: the last lies on the first and closes the tube. That
  // makes 42 * 11 = 462 vertices.
  for (int r = 0; r < kRings; ++r)
    for (int s = 0; s <= kSides; ++s) {
      f32 a = f32(s) / kSides * 6.2831853f, up = f32(r) / (kRings - 1), wide = 0.22f + 0.08f * std::sin(up * 9);
      Vertex v;
      v.position = {std::cos(a) * wide, up * 1.85f, std::sin(a) * wide};
      v.normal[0] = i8(std::cos(a) * 127), v.normal[1] = 0, v.normal[2] = i8(std::sin(a) * 127);
      v.color[0] = u8(90 + r * 3), v.color[1] = 110, v.color[2] = 150;
      // A vertex hangs on the two bones around its height. Ring 10 gives 8.29, so bones 8 and 9
      // with weights 181 and 74. The two weights add up to 255, and on the last ring both bones
      // are 34.
      f32 bone = up * (kBones - 1);
      v.bones[0] = u8(bone), v.bones[1] = u8(std::min(int(bone) + 1, kBones - 1));
      v.weights[1] = u8((bone - std::floor(bone)) * 255), v.weights[0] = u8(255 - v.weights[1]);
      m.vertices.push_back(v);
    }
  for (u32 r = 0; r + 1 < kRings; ++r)
    for (u32 s = 0; s < kSides; ++s) {
      // b is the vertex right above a, one ring of 11 further on; the two triangles share the edge
      // from a to b + 1.
      u32 a = r * (kSides + 1) + s, b = a + kSides + 1;
      m.indices.insert(m.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
    }
  // The cap is a fan from vertex 41 * 11 = 451, the first of the top ring. The bottom stays open.
  for (u32 s = 0; s < kSides; ++s)
    m.indices.insert(m.indices.end(),
                     {(kRings - 1) * (kSides + 1), (kRings - 1) * (kSides + 1) + s + 1, (kRings - 1) * (kSides + 1) + s});
  m.parts = {{"Unit", 0, u32(m.indices.size())}};
  m.skinned = true;
  m.measure();
  return m;
}
// Ten by ten, 1.1 apart: figure 37 stands at x 2.2 and z -2.2.
inline Vec3 benchPlace(int i) { return {f32(i % 10 - 5) * 1.1f, 0, f32(i / 10 - 5) * 1.1f}; }
// Each bone is 0.3 radians ahead of the one before, so the lean runs along the body as a wave of
// at most 3 degrees.
inline f32 benchLean(int bone, f32 time, int figure) {
  return 3 * std::sin(time * 2 + f32(bone) * 0.3f + f32(figure));
}  // degrees

// A soft white dot for particles, RGBA.
inline constexpr int kDot = 64;
inline std::vector<u8> benchDot() {
  std::vector<u8> p;
  for (int y = 0; y < kDot; ++y)
    for (int x = 0; x < kDot; ++x) {
      // 0 in the middle and 1 at a distance of 32. The corners lie beyond that, and the clamp
      // keeps their alpha at 0; halfway out it is 127.
      f32 far = length(Vec2{f32(x) - kDot / 2, f32(y) - kDot / 2}) / (kDot / 2);
      p.insert(p.end(), {255, 255, 255, u8(clamp01(1 - far) * 255)});
    }
  return p;
}
