#include "engine/ui/graphic.h"

#include "engine/core/clock.h"
#include "engine/render/sprite.h"
#include "engine/ui/canvas.h"

COMPONENT(Graphic, Component, color, hits)
COMPONENT(VertexModifier, Component)
COMPONENT(HitFilter, Component, shape, scale, alpha)

// ---- Painter ------------------------------------------------------------------------------------------------------
QuadBatch& Painter::batch(Texture* t, bool ofBoxes) {
  auto& all = list->batches;
  if (!all.empty()) {
    QuadBatch& last = all.back();
    bool fits = last.material == material && (last.empty() || (last.clip == clip && ofBoxes == (last.boxCount > 0))) &&
                (!t || !last.texture || last.texture == t);
    if (fits && last.empty()) last.clip = clip, last.firstIndex = u32(list->indices.size()), last.firstBox = u32(firstBox_);
    if (fits && t) last.texture = t;
    if (fits) return last;
  }
  return all.emplace_back(QuadBatch{t, material, clip, u32(list->indices.size()), 0, u32(firstBox_), 0});
}

QuadBox* Painter::boxes(size_t most) {
  firstBox_ = list->boxes.size();
  list->boxes.resize(firstBox_ + most);
  return list->boxes.data() + firstBox_;
}
void Painter::drawBoxes(size_t count, Texture* t) {
  list->boxes.resize(firstBox_ + count);
  if (!count) return;
  if (upright) {
    batch(t, true).boxCount += u32(count);
    return;
  }
  batch(t, false).indexCount += u32(count * 6);
  for (size_t i = firstBox_; i < firstBox_ + count; ++i) {
    const QuadBox& b = list->boxes[i];
    const QuadLook& l = b.look;
    u32 v = u32(list->vertices.size());
    list->indices.insert(list->indices.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
    auto corner = [&](f32 x, f32 y, f32 u, f32 w) {
      list->vertices.push_back({toCanvas * Vec2{x, y}, {u, w}, l.color, l.edge, l.mode, l.edgeWidth, l.gray, 0});
    };
    corner(b.place.min.x, b.place.min.y, b.uv.min.x, b.uv.max.y);
    corner(b.place.min.x, b.place.max.y, b.uv.min.x, b.uv.min.y);
    corner(b.place.max.x, b.place.max.y, b.uv.max.x, b.uv.min.y);
    corner(b.place.max.x, b.place.min.y, b.uv.max.x, b.uv.max.y);
  }
  list->boxes.resize(firstBox_);
}

void Painter::quad(Box2 p, Box2 uv, Color c, Texture* t, u8 gray) {
  Affine2 space = boxSpace();
  *boxes(1) = {{space * p.min, space * p.max}, uv, {packed(c * tint), 0, t ? QuadVertex::Sprite : QuadVertex::Plain, 0, gray, 0}};
  drawBoxes(1, t);
}

void Painter::triangles(std::span<const QuadVertex> vertices, std::span<const u32> indices, Texture* t) {
  batch(t, false).indexCount += u32(indices.size());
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
    case Shape::Rectangle:
    case Shape::Around: break;
  }
  return std::abs(from.x) <= half.x && std::abs(from.y) <= half.y;
}
