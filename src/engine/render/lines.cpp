#include "engine/render/lines.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"

CONTENT_COMPONENT(LineRenderer, Renderer, startWidth, endWidth, gradient, strength, cover)
CONTENT_COMPONENT(TrailRenderer, LineRenderer, seconds, step, emitting)

Box3 LineRenderer::bounds() const {
  Box3 b;
  if (points.size() < 2) return b;
  for (Vec3 p : points) b.add(p);
  f32 w = std::max(startWidth, endWidth);
  return {b.min - Vec3{w, w, w}, b.max + Vec3{w, w, w}};
}

void LineRenderer::draw(DrawList& list) {
  size_t n = points.size();
  Material* m = material();
  auto out = list.quads(*this, m ? *m : *Material::plain("Effect"), nullptr, n - 1, points[n / 2]);
  if (out.empty()) return;
  u8 power = saturate<u8>(strength * 64);
  Vec3 last;
  auto side = [&](size_t i) {  // across the line, and across the look; longer at corners, so that the line keeps its width
    Vec3 look = list.view.orthographic ? list.view.forward : points[i] - list.view.eye;
    Vec3 before = normalized(points[i] - points[i ? i - 1 : 0]), after = normalized(points[std::min(i + 1, n - 1)] - points[i]);
    Vec3 s = normalized(cross(look, before + after)), one = normalized(cross(look, i ? before : after));
    if (s == Vec3{}) return last;
    return last = s * std::min(1 / std::max(dot(s, one), 0.1f), 2.f);
  };
  auto pair = [&](size_t i, WorldVertex& left, WorldVertex& right) {
    f32 t = f32(i) / f32(n - 1);
    Vec3 aside = side(i) * (mix(startWidth, endWidth, t) / 2);
    u32 color = packed(along(gradient, t));
    left = {points[i] + aside, {t, 0}, color, 0, QuadVertex::Sprite, 0, cover, power};
    right = {points[i] - aside, {t, 1}, color, 0, QuadVertex::Sprite, 0, cover, power};
  };
  pair(0, out[0], out[3]);
  for (size_t i = 1; i < n; ++i) {
    WorldVertex* q = &out[(i - 1) * 4];
    pair(i, q[1], q[2]);
    if (i + 1 < n) q[4] = q[1], q[7] = q[2];
  }
}

// points[0] is where the object is now; older ones follow.
void TrailRenderer::onLateFrame() {
  f64 now = Time::now();
  while (!born_.empty() && now - born_.back() > seconds) born_.pop_back(), points.pop_back();
  if (!emitting) return;
  Vec3 here = object->position();
  if (points.size() > 1 && distance(points[1], here) < step) {
    points[0] = here;
    born_[0] = now;
    return;
  }
  // Fast ones go a long way in a frame: a bow that begins as the last one ended, not a corner at each place.
  constexpr int kMost = 8;
  f32 gone = points.size() > 2 ? distance(points[0], here) : 0;
  int pieces = std::clamp(int(gone / std::max(2.5f * step, 1e-3f)), 1, kMost);
  Vec3 from = pieces > 1 ? points[0] : here, way = pieces > 1 ? normalized(from - points[1]) * gone : Vec3();
  f64 before = pieces > 1 ? born_[0] : now;
  for (int i = 1; i <= pieces; ++i) {
    f32 t = f32(i) / f32(pieces);
    points.insert(points.begin(), from + way * (t - t * t) + (here - from) * (t * t));
    born_.insert(born_.begin(), before + (now - before) * t);
  }
}
void TrailRenderer::clearTrail() {
  points.clear();
  born_.clear();
}
void TrailRenderer::onDisable() {
  clearTrail();
  LineRenderer::onDisable();
}
