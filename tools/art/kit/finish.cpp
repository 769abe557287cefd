// Triangles become a mesh: normals are smoothed below the crease angle, equal corners shared.
#include "kit/shape.h"
#include <map>
#include <string>
#include <unordered_map>

namespace art {
namespace {
struct Place {  // corners at one place meet, but only within one group
  int x, y, z, group;
  auto operator<=>(const Place&) const = default;
};
Place placeOf(const Kit::Triangle& t, int corner) {
  vec3 p = round(t.corners[corner].at * 4096.f);
  return {int(p.x), int(p.y), int(p.z), t.group};
}
vec2 alongMainAxis(vec3 p, vec3 face) {
  vec3 f = abs(face);
  return f.y > f.x && f.y > f.z ? vec2(p.x, p.z) : f.x > f.z ? vec2(p.z, p.y) : vec2(p.x, p.y);
}
constexpr float kNoArea = 1e-14f;
}  // namespace

Shape Kit::finish() {
  vector<vec3> faces(triangles.size());  // as long as the triangle is large, so that large ones weigh more
  std::map<Place, vector<vec3>> meeting;
  for (size_t i = 0; i < triangles.size(); ++i) {
    auto& c = triangles[i].corners;
    faces[i] = cross(c[1].at - c[0].at, c[2].at - c[0].at);
    if (dot(faces[i], faces[i]) < kNoArea) continue;
    for (int k = 0; k < 3; ++k) meeting[placeOf(triangles[i], k)].push_back(faces[i]);
  }
  Shape shape;
  std::unordered_map<std::string, uint32_t> seen;
  float together = cos(rad(crease));
  for (size_t i = 0; i < triangles.size(); ++i) {
    if (dot(faces[i], faces[i]) < kNoArea) continue;
    vec3 face = normalize(faces[i]);
    for (int k = 0; k < 3; ++k) {
      Corner c = triangles[i].corners[k];
      if (triangles[i].group >= 0) {  // below 0 the maker gave the normals: leaves
        vec3 sum(0);
        for (vec3 other : meeting[placeOf(triangles[i], k)])
          if (dot(normalize(other), face) >= together) sum += other;
        c.normal = normalize(sum);
      }
      c.normal = round(c.normal * 512.f) / 512.f;
      if (c.surface.z > 0) c.uv = alongMainAxis(c.at * .5f, face);
      auto [it, fresh] = seen.try_emplace(std::string((const char*)&c, sizeof c), uint32_t(shape.corners.size()));
      if (fresh) shape.corners.push_back(c);
      shape.indices.push_back(it->second);
    }
  }
  return shape;
}
}  // namespace art
