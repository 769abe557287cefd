#include "engine/render/marks.h"

#include "engine/core/client.h"
#include "engine/render/ground_height.h"

CONTENT_COMPONENT(GroundMark, Renderer, sprite, color, size, strength, cover, above)
CONTENT_COMPONENT(UnitShadow, Renderer)
CONTENT_COMPONENT(UnitBehind, UnitShadow)

namespace {
struct Piece {  // a convex polygon on the plan
  Vec2 at[8];
  int count = 0;
};
// What of the piece lies where dot(p, n) >= d.
Piece cut(const Piece& in, Vec2 n, f32 d) {
  Piece out;
  for (int i = 0; i < in.count; ++i) {
    Vec2 a = in.at[i], b = in.at[(i + 1) % in.count];
    f32 x = dot(a, n) - d, y = dot(b, n) - d;
    if (x >= 0 && out.count < 8) out.at[out.count++] = a;
    if ((x >= 0) != (y >= 0) && out.count < 8) out.at[out.count++] = mix(a, b, x / (x - y));
  }
  return out;
}
}  // namespace

// The ground is flat between the corners of a tile's two triangles, so the mark is cut along them and lies exactly on it.
void GroundMark::place() const {
  const Mat4& world = object->world();
  Vec3 middle = world.offset();
  Vec3 x = world.direction({1, 0, 0}) * size, z = world.direction({0, 0, 1}) * size;
  std::array<f32, 8> now{middle.x, middle.z, x.x, x.z, z.x, z.z, above, 1};
  if (now == placedFor_) return;
  placedFor_ = now;
  corners_.clear();
  bounds_ = {};
  auto& height = the<GroundHeight>().at;
  Vec2 m{middle.x, middle.z}, right = Vec2{x.x, x.z} * 0.5f, up = Vec2{z.x, z.z} * 0.5f;
  Piece whole{{m - right + up, m + right + up, m + right - up, m - right - up}, 4};
  f32 wide = dot(right, right), high = dot(up, up), most = std::abs(right.x) + std::abs(up.x),
      far = std::abs(right.y) + std::abs(up.y);
  if (!(wide > 0 && high > 0 && most < 16 && far < 16)) return;
  for (f32 tz = std::floor(m.y - far); tz < m.y + far; ++tz)
    for (f32 tx = std::floor(m.x - most); tx < m.x + most; ++tx) {
      Piece tile = cut(cut(cut(cut(whole, {1, 0}, tx), {-1, 0}, -tx - 1), {0, 1}, tz), {0, -1}, -tz - 1);
      for (f32 half : {1.f, -1.f}) {
        Piece p = cut(tile, Vec2{1, -1} * half, (tx - tz) * half);
        if (p.count < 3) continue;
        // A plane through the triangle's corners, so that no second question to the ground is needed.
        f32 a = height(tx, tz), b = height(tx + 1, tz + 1), c = half > 0 ? height(tx + 1, tz) : height(tx, tz + 1);
        f32 alongX = half > 0 ? c - a : b - c, alongZ = half > 0 ? b - c : c - a;
        auto corner = [&](int i) {
          Vec2 q = p.at[i], from = q - m;
          Vec3 at{q.x, a + (q.x - tx) * alongX + (q.y - tz) * alongZ + above, q.y};
          bounds_.add(at);
          corners_.push_back({at, {0.5f + 0.5f * dot(from, right) / wide, 0.5f - 0.5f * dot(from, up) / high}});
        };
        for (int i = 1; i + 1 < p.count; i += 2)
          for (int k : {0, i, i + 1, std::min(i + 2, p.count - 1)}) corner(k);
      }
    }
}

Box3 GroundMark::bounds() const {
  place();
  return bounds_;
}
void GroundMark::draw(DrawList& list) {
  Material* m = material();
  auto out = list.quads(*this, m ? *m : *Material::plain("GroundMark"), sprite ? sprite->texture.get() : nullptr,
                        corners_.size() / 4, object->position());
  Box2 uv = sprite ? sprite->place : Box2{{0, 0}, {1, 1}};
  u32 tint = packed(color);
  u8 power = saturate<u8>(strength * 64);
  for (size_t i = 0; i < std::min(out.size(), corners_.size()); ++i) {
    Vec2 c = corners_[i].uv;
    out[i] = {corners_[i].at, {mix(uv.min.x, uv.max.x, c.x), mix(uv.min.y, uv.max.y, c.y)}, tint, 0, QuadVertex::Sprite, 0, cover,
              power};
  }
}

// ---- shadows ------------------------------------------------------------------------------------------------------
Box3 UnitShadow::bounds() const {
  meshes_.clear();
  SceneObject* shown = unit ? unit.get() : object->parent() ? object->parent() : object;
  shown->all(meshes_);
  std::erase_if(meshes_, [](auto* m) { return !m->enabled || !m->castsShadow; });
  Box3 all;
  for (auto* m : meshes_)
    if (Box3 b = m->bounds(); !b.empty()) all.add(b.min), all.add(b.max);
  if (all.empty()) return all;
  Vec3 sun = the<Lights>().map().toSun, way = -sun * ((all.max.y - all.min.y) / std::max(sun.y, 0.2f));
  Box3 moved{all.min + Vec3{way.x, 0, way.z}, all.max + Vec3{way.x, 0, way.z}};
  all.add(moved.min), all.add(moved.max);
  return all;
}
void UnitShadow::draw(DrawList& list) {
  Material* m = material();
  Vec3 p = object->position();
  auto& height = the<GroundHeight>().at;
  f32 y = height(p.x, p.z), alongX = height(p.x + 0.5f, p.z) - height(p.x - 0.5f, p.z),
      alongZ = height(p.x, p.z + 0.5f) - height(p.x, p.z - 0.5f);
  if (y > p.y + 0.3f) return;  // it stands outside the map, as figures in windows do
  Vec4 ground{alongX, alongZ, y - alongX * p.x - alongZ * p.z, 0};
  for (auto* r : meshes_) r->drawAs(list, *this, *m, ground);
}
