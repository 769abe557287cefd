#include "engine/ui/graphic.h"

#include "engine/core/clock.h"
#include "engine/render/sprite.h"
#include "engine/ui/canvas.h"

COMPONENT(Graphic, Component, color, hits)
COMPONENT(VertexModifier, Component)
COMPONENT(HitFilter, Component, shape, scale, alpha)

static u32 packed(Color c) {
  u32 v = c.rgba();
  return v >> 24 | (v >> 8 & 0xFF00) | (v << 8 & 0xFF0000) | v << 24;
}

// ---- Painter ------------------------------------------------------------------------------------------------------
void Painter::batch(Texture* t, size_t newIndices) {
  auto& all = list->batches;
  if (!all.empty()) {
    QuadBatch& last = all.back();
    bool fits =
        last.material == material && (last.clip == clip || last.indexCount == 0) && (!t || !last.texture || last.texture == t);
    if (fits && last.indexCount == 0) last.clip = clip, last.firstIndex = u32(list->indices.size());
    if (fits) {
      if (t) last.texture = t;
      last.indexCount += u32(newIndices);
      return;
    }
  }
  all.push_back({t, material, clip, u32(list->indices.size()), u32(newIndices)});
}

static void twoTriangles(QuadList& l) {
  u32 v = u32(l.vertices.size());
  l.indices.insert(l.indices.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
}

void Painter::quad(Box2 p, Box2 uv, Color c, Texture* t, u8 gray) {
  batch(t, 6);
  twoTriangles(*list);
  u32 color = packed(c * tint);
  auto mode = t ? QuadVertex::Sprite : QuadVertex::Plain;
  auto corner = [&](f32 x, f32 y, f32 u, f32 v) {
    list->vertices.push_back({toCanvas * Vec2{x, y}, {u, v}, color, 0, mode, 0, gray, 0});
  };
  corner(p.min.x, p.min.y, uv.min.x, uv.max.y);
  corner(p.min.x, p.max.y, uv.min.x, uv.min.y);
  corner(p.max.x, p.max.y, uv.max.x, uv.min.y);
  corner(p.max.x, p.min.y, uv.max.x, uv.max.y);
}

std::span<QuadVertex> Painter::glyphs(size_t count, const QuadVertex& like) {
  batch(nullptr, count * 6);
  size_t first = list->vertices.size(), index = list->indices.size();
  list->vertices.insert(list->vertices.end(), count * 4, like);
  list->indices.resize(index + count * 6);
  u32* to = list->indices.data() + index;
  for (u32 v = u32(first); v < first + count * 4; v += 4)
    for (u32 corner : {0u, 1u, 2u, 0u, 2u, 3u}) *to++ = v + corner;
  return std::span(list->vertices).subspan(first);
}

void Painter::triangles(std::span<const QuadVertex> vertices, std::span<const u32> indices, Texture* t) {
  batch(t, indices.size());
  u32 first = u32(list->vertices.size());
  for (u32 i : indices) list->indices.push_back(first + std::min(i, u32(vertices.size() - 1)));
  for (QuadVertex v : vertices) {
    v.position = toCanvas * v.position;
    u8 alpha = u8(v.color >> 24);
    v.color = (v.color & 0xFFFFFF) | u32(f32(alpha) * tint.a + 0.5f) << 24;
    list->vertices.push_back(v);
  }
}

// ---- Graphic ------------------------------------------------------------------------------------------------------
void Graphic::onEnable() {
  if (auto* r = rect()) r->relayout();
}
void Graphic::setColor(Color c) {
  if (c == color) return;
  color = c;
  if (auto* r = rect()) r->redraw();
}
void Graphic::setMaterial(Ref<Material> m) {
  material = m;
  if (auto* r = rect()) r->redraw();
}
void Graphic::fade(Color to, f32 seconds, bool alphaToo, bool colorToo) {
  if (!alphaToo) to.a = tint_.a;
  if (!colorToo) to = tint_.withAlpha(to.a);
  if (to == tint_ && !fading_.running()) return;
  fading_.stop();
  if (seconds > 0 && object->activeInHierarchy()) {
    fading_ = start(fadeC(to, seconds));
    return;
  }
  tint_ = to;
  if (auto* r = rect()) r->redraw();
}
Routine Graphic::fadeC(Color to, f32 seconds) {
  Color from = tint_;
  for (f64 start = Time::unscaledNow();;) {
    f32 t = clamp01(f32((Time::unscaledNow() - start) / seconds));
    tint_ = mix(from, to, t);
    if (auto* r = rect()) r->redraw();
    if (t >= 1) co_return;
    co_await nextFrame();
  }
}

void VertexModifier::onEnable() {
  if (auto* r = Rect::of(object)) r->redraw();
}
void VertexModifier::onDisable() { onEnable(); }

bool HitFilter::hits(const Rect& r, Vec2 p) const {
  Box2 b = r.box();
  Vec2 half = b.size() * 0.5f * scale, from = p - b.center();
  switch (shape) {
    case Shape::Never: return false;
    case Shape::Circle: {
      f32 radius = std::min(half.x, half.y);
      return dot(from, from) <= radius * radius;
    }
    case Shape::Pixels: {
      auto* image = object->get<Image>();
      Sprite* s = image ? image->shown() : nullptr;
      if (!s || !b.contains(p)) return false;
      Vec2 at = (p - b.min) / std::max(b.size().x, 1e-6f);
      at.y = (p.y - b.min.y) / std::max(b.size().y, 1e-6f);
      return alphaAt(*s, at) >= alpha;
    }
    case Shape::Rectangle: break;
  }
  return std::abs(from.x) <= half.x && std::abs(from.y) <= half.y;
}
