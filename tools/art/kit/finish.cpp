// From loose triangles to a mesh: normals, shared points, an order that suits the graphics card.
#include "kit/model.h"

namespace {
// Leaves out the position, as finish() compares only points from one place. Normals and colours
// may differ slightly, all else must match exactly.
bool same(const Point& a, const Point& b) {
  auto near = [](vec3 x, vec3 y) { return all(lessThan(abs(x - y), vec3(1.f / 512))); };
  return near(a.normal, b.normal) && near(a.paint.color, b.paint.color) && a.paint.gloss == b.paint.gloss &&
         a.paint.glow == b.paint.glow && a.sway == b.sway && a.detail == b.detail && a.isMark == b.isMark &&
         a.bind.bone == b.bind.bone && a.bind.other == b.bind.other && a.bind.weight == b.bind.weight && a.uv == b.uv;
}
vec2 alongMainAxis(vec3 at, vec3 normal) {  // detail textures are laid on from the side a face looks to
  vec3 n = abs(normal);
  at *= 0.5f;
  return n.y > n.x && n.y > n.z ? vec2(at.x, at.z) : n.x > n.z ? vec2(at.z, at.y) : vec2(at.x, at.y);
}
}  // namespace

// Sorts the corners so that those at one place and in one group lie side by side, smooths and
// merges each such run, then numbers the points anew. A corner's number holds its face and its
// position there: 7 is corner 1 of face 2.
Model Kit::finish() const {
  struct Corner {
    ivec3 place;
    i32 group;
    u32 number;
    auto key() const { return std::tie(place.x, place.y, place.z, group); }
  };
  std::vector<Corner> corners;
  std::vector<vec3> normals(faces_.size());  // as long as the face is large
  for (size_t f = 0; f < faces_.size(); ++f) {
    auto& c = faces_[f].corners;
    normals[f] = cross(c[1].at - c[0].at, c[2].at - c[0].at);
    // Faces without area have no direction to normalize. Their corners keep UINT32_MAX below and
    // so drop out of the mesh.
    if (dot(normals[f], normals[f]) < 1e-14f) continue;
    // Rounding to 1/4096 lets corners meet that differ only by small errors in the arithmetic.
    for (u32 k = 0; k < 3; ++k) corners.push_back({ivec3(round(c[k].at * 4096.f)), faces_[f].group, u32(f) * 3 + k});
  }
  // The number settles ties, so the same faces give the same mesh every time.
  std::sort(corners.begin(), corners.end(),
            [](auto& a, auto& b) { return a.key() != b.key() ? a.key() < b.key() : a.number < b.number; });

  std::vector<Point> made;
  std::vector<u32> pointOfCorner(faces_.size() * 3, UINT32_MAX);
  for (size_t from = 0, to; from < corners.size(); from = to) {  // all corners at one place
    for (to = from; to < corners.size() && corners[to].key() == corners[from].key();) ++to;
    size_t firstMade = made.size();
    for (size_t i = from; i < to; ++i) {
      const Face& face = faces_[corners[i].number / 3];
      Point p = face.corners[corners[i].number % 3];
      vec3 own = normalize(normals[corners[i].number / 3]);
      if (face.group >= 0) {
        vec3 sum(0);
        f32 flattest = std::cos(rad(face.crease));
        for (size_t j = from; j < to; ++j) {
          vec3 n = normals[corners[j].number / 3];
          // Adds the normal at its full length, so large faces bend the result more. With a crease
          // of 60 degrees the limit is 0.5, and steeper neighbours are left out.
          if (dot(normalize(n), own) >= flattest) sum += n;
        }
        p.normal = normalize(sum);
      }
      // Takes the normal of the face and not the smoothed one, so that all three corners are
      // projected from the same side.
      if (p.detail != Detail::None) p.uv = alongMainAxis(p.at, own);
      size_t m = firstMade;
      while (m < made.size() && !same(made[m], p)) ++m;
      if (m == made.size()) made.push_back(p);
      pointOfCorner[corners[i].number] = u32(m);
    }
  }
  Model mesh;
  std::vector<u32> place(made.size(), UINT32_MAX);  // points in the order in which they are used
  for (u32 p : pointOfCorner) {
    if (p == UINT32_MAX) continue;
    if (place[p] == UINT32_MAX) {
      place[p] = u32(mesh.points.size());
      mesh.points.push_back(made[p]);
    }
    mesh.corners.push_back(place[p]);
  }
  return mesh;
}
