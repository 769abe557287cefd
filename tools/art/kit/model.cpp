/*
 * Builds shapes out of single faces and joins finished models. The shape makers compute points in
 * local space, point() moves them by the current place and adds the current paint and bind, and
 * the faces pile up until finish() turns them into a mesh. Each face carries a group number: only
 * faces of one group are smoothed together, so where shape() is called decides which edges stay
 * hard.
 */
#include "kit/model.h"

void Model::add(const Model& other, const mat4& place) {
  u32 first = u32(points.size());
  // The inverse transpose keeps normals upright on their faces even when the place scales
  // unevenly.
  mat3 turn = transpose(inverse(mat3(place)));
  for (Point p : other.points) {
    p.at = pointOf(place, p.at);
    p.normal = normalize(turn * p.normal);
    points.push_back(p);
  }
  // The indices of the other model count from its own first point, so they are shifted past the
  // points already here.
  for (u32 c : other.corners) corners.push_back(first + c);
}

Point Kit::point(vec3 at) const {
  Point p;
  p.at = pointOf(place_, at);
  p.paint = paint;
  p.bind = bind;
  p.detail = detail;
  p.sway = sway;
  p.isMark = isMark;
  return p;
}
void Kit::triangle(const Point& a, const Point& b, const Point& c) { faces_.push_back({{a, b, c}, group_, crease}); }
// Group -1 tells finish() to keep the normals given here instead of smoothing them.
void Kit::leaf(const Point& a, const Point& b, const Point& c) { faces_.push_back({{a, b, c}, -1, 0}); }

void Kit::within(const mat4& place, const std::function<void()>& make) {
  mat4 before = place_;
  // The new place applies first and the outer one after it, so nested calls build on each other.
  place_ = place_ * place;
  make();
  place_ = before;
}
// Copies the faces made inside make() to the other side of x = 0. Their points are already placed,
// so this is the x of the whole model and not of the current place.
void Kit::mirrored(const std::function<void()>& make) {
  size_t first = faces_.size();
  i32 firstGroup = group_ + 1;
  make();
  // Counts the group that was already open too, since make() may add to it. If group_ goes from 4
  // to 7, that is 4 groups, and the copies of 4 to 7 become 8 to 11.
  i32 groups = group_ - firstGroup + 2;
  for (size_t i = first, last = faces_.size(); i < last; ++i) {
    Face f = faces_[i];
    // Mirroring turns a face inside out, and swapping two corners turns it back.
    std::swap(f.corners[1], f.corners[2]);
    if (f.group >= 0) f.group += groups;
    for (Point& p : f.corners) {
      p.at.x = -p.at.x;
      p.normal.x = -p.normal.x;
      if (otherSide) p.bind = {otherSide(p.bind.bone), otherSide(p.bind.other), p.bind.weight};
    }
    faces_.push_back(f);
  }
  group_ += groups;
}

// Lays a ring of points around each center and joins neighbouring rings with quads. It needs at
// least one ring. The caps belong to the same group as the wall, so the crease decides whether
// their rim looks hard.
void Kit::loft(const std::vector<Ring>& rings, const Loft& l) {
  shape();
  size_t sides = size_t(l.sides);
  std::vector<std::vector<Point>> grid;
  auto frame = [&](vec3 along, vec3& x, vec3& z) {
    // The tiny step upwards gives a direction even where the neighbouring centers coincide.
    along = normalize(along + vec3(0, 1e-6f, 0));
    x = dot(l.axis, l.axis) > 0.1f ? l.axis : abs(along.x) > 0.9f ? vec3(0, 0, 1) : vec3(1, 0, 0);
    z = normalize(cross(x, along));
    x = normalize(cross(along, z));
  };
  vec3 lastX(0), lastZ(0), whole = rings.back().center - rings.front().center;
  f32 way = 0;
  for (size_t k = 1; k < rings.size(); ++k) way += distance(rings[k].center, rings[k - 1].center);
  // The overall direction sets the first frame only if the path is fairly straight. Otherwise
  // lastX and lastZ stay zero, nothing is flipped at first, and the first ring sets the frame.
  if (length(whole) > 0.5f * way) frame(whole, lastX, lastZ);  // brims and cuffs begin backwards
  for (size_t k = 0; k < rings.size(); ++k) {
    const Ring& r = rings[k];
    vec3 x, z;
    frame(rings[std::min(k + 1, rings.size() - 1)].center - rings[k ? k - 1 : 0].center, x, z);
    if (dot(z, lastZ) < 0) z = -z;  // a path that turns back keeps its frame, or the surface would twist shut
    if (dot(x, lastX) < 0) x = -x;
    lastX = x, lastZ = z;
    auto& row = grid.emplace_back();
    for (size_t j = 0; j < sides; ++j) {
      f32 angle = (f32(j) + l.turn) * 2 * kPi / f32(sides);
      vec2 c = onCircle(angle);
      // Pushes the circle out towards a square. At 45 degrees and square 1, 0.71 becomes 0.94, so
      // the corners stay slightly round.
      c *= mix(1.f, 1 / std::max(std::abs(c.x), std::abs(c.y)), r.square * 0.8f);
      vec3 at = r.center + x * (c.x * r.radius.x) + z * (c.y * r.radius.y);
      Point p = point(l.bend ? l.bend(at, angle, i32(k)) : at);
      p.paint = r.paint;
      p.bind = r.bind;
      row.push_back(p);
    }
  }
  for (size_t k = 0; k + 1 < grid.size(); ++k)
    for (size_t j = 0; j < sides; ++j) {
      size_t next = (j + 1) % sides;
      quad(grid[k][j], grid[k + 1][j], grid[k + 1][next], grid[k][next]);
    }
  auto close = [&](const std::vector<Point>& row, bool end) {
    // The copy takes paint and bind from the first point of the row. The position is averaged from
    // the finished points, so it follows any bend.
    Point middle = row[0];
    middle.at = vec3(0);
    for (auto& p : row) middle.at += p.at / f32(sides);
    for (size_t j = 0; j < sides; ++j) {
      auto &a = row[j], &b = row[(j + 1) % sides];
      end ? triangle(middle, b, a) : triangle(middle, a, b);
    }
  };
  if (l.start) close(grid.front(), false);
  if (l.end) close(grid.back(), true);
}

// Calls f anew for each corner of each cell, with the position from 0 to 1 and the cell, so a cell
// can have its own paint. Shared corners must come out at the same position, or gaps open.
void Kit::sheet(i32 columns, i32 rows, Sides sides, const std::function<Point(f32, f32, ivec2)>& f) {
  vec2 step = 1.f / vec2(columns, rows);
  for (i32 back = 0; back <= i32(sides == Both); ++back) {
    // The back gets its own group, as its normals point the other way and would cancel those of
    // the front.
    shape();
    for (i32 a = 0; a < columns; ++a)
      for (i32 b = 0; b < rows; ++b) {
        auto at = [&](i32 x, i32 y) {
          Point p = f(f32(a + x) * step.x, f32(b + y) * step.y, {a, b});
          if (back) p.paint = p.paint * 0.7f;
          return p;
        };
        back ? quad(at(0, 0), at(0, 1), at(1, 1), at(1, 0)) : quad(at(0, 0), at(1, 0), at(1, 1), at(0, 1));
      }
  }
}

void Kit::plate(const std::vector<vec2>& left, const std::vector<vec2>& right, f32 thickness, Paint edge, Paint ridge) {
  auto at = [&](vec2 p, f32 z, const Paint& c) {
    Point q = point(vec3(p, z));
    q.paint = c;
    return q;
  };
  // Thins the plate where its outlines meet: at full thickness from a width of 1/12, at 0.48 of it
  // for a width of 0.04.
  auto swollen = [&](size_t k) { return thickness * std::min(1.f, distance(left[k], right[k]) * 12); };
  // Makes four strips from the outlines at z = 0 to a raised middle line, each in its own group so
  // that ridge and edge stay sharp. Both outlines need the same number of points.
  for (f32 front : {1.f, -1.f})
    for (bool isRight : {false, true}) {
      shape();
      for (size_t k = 0; k + 1 < left.size(); ++k) {
        auto& outline = isRight ? right : left;
        Point a = at(outline[k], 0, edge), b = at(outline[k + 1], 0, edge);
        Point c = at((left[k + 1] + right[k + 1]) * 0.5f, front * swollen(k + 1), ridge);
        Point d = at((left[k] + right[k]) * 0.5f, front * swollen(k), ridge);
        (front > 0) != isRight ? quad(a, d, c, b) : quad(a, b, c, d);
      }
    }
}

void Kit::box(vec3 center, vec3 half, f32 top, f32 lean) {
  Point corner[8];
  for (i32 k = 0; k < 8; ++k) {
    vec3 s(k & 1 ? 1 : -1, k & 2 ? 1 : -1, k & 4 ? 1 : -1);
    // Only the upper corners are scaled and shifted: with half.x 1, top 0.5 and lean 0.2 they lie
    // at x -0.3 and 0.7.
    f32 wide = s.y > 0 ? top : 1;
    corner[k] = point(center + vec3(s.x * half.x * wide + (s.y > 0 ? lean : 0), s.y * half.y, s.z * half.z * wide));
  }
  static constexpr i32 kFaces[6][4] = {{0, 4, 6, 2}, {5, 1, 3, 7}, {0, 1, 5, 4}, {2, 6, 7, 3}, {1, 0, 2, 3}, {4, 5, 7, 6}};
  for (auto& f : kFaces) {
    shape();
    quad(corner[f[0]], corner[f[1]], corner[f[2]], corner[f[3]]);
  }
}
void Kit::cone(vec3 from, vec3 to, f32 fromRadius, f32 toRadius, i32 sides, Paint fromPaint, Paint toPaint) {
  // A tip of 0.01 or less gets no cap, as there is next to nothing to close.
  loft({{from, vec2(fromRadius), fromPaint, bind}, {to, vec2(toRadius), toPaint, bind}},
       {.sides = sides, .start = true, .end = toRadius > 0.01f});
}
void Kit::ball(vec3 center, vec3 radius, i32 around, i32 rows, Paint low, Paint high, f32 lumps, i32 seed) {
  shape();
  auto at = [&](i32 a, i32 row) {  // rows are shifted by half a step
    bool pole = row == 0 || row == rows;
    // At a pole all corners use number 0 and so get the same lump. Elsewhere the wrap joins the
    // last column to the first.
    a = pole ? 0 : a % around;
    f32 down = kPi * f32(row) / f32(rows), turn = 2 * kPi * (f32(a) + 0.5f * f32(row % 2)) / f32(around);
    vec3 d(std::sin(down) * std::cos(turn), std::cos(down), std::sin(down) * std::sin(turn));
    Point p = point(center + d * radius * (1 + lumps * (chance(a, row, seed) - 0.5f)));
    p.paint = mix(low, high, d.y * 0.5f + 0.5f);
    return p;
  };
  for (i32 row = 0; row < rows; ++row)
    for (i32 a = 0; a < around; ++a) {
      Point p = at(a, row), q = at(a + 1, row), r = at(a, row + 1), s = at(a + 1, row + 1);
      // The half step changes sides with each row, so the diagonal must as well, or the triangles
      // would become long and thin.
      bool even = row % 2 == 0;
      // At each pole one of the two triangles has no width and is left out: 8 around and 4 rows
      // give 48 triangles, not 64.
      if (row > 0) triangle(p, q, even ? r : s);
      if (row < rows - 1) triangle(even ? q : p, s, r);
    }
}
