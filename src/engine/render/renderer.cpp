#include "engine/render/renderer.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/model/pose.h"
#include "engine/ui/text.h"

COMPONENT(PoseSource, Component)
CONTENT_COMPONENT(Renderer, Component, materials, sortOrder, above)
CONTENT_COMPONENT(MeshRenderer, Renderer, mesh, still, castsShadow)
CONTENT_COMPONENT(SkinnedRenderer, MeshRenderer, pose)
CONTENT_COMPONENT(MeshShell, Renderer, around, growth)
CONTENT_COMPONENT(SpriteRenderer, Renderer, sprite, color, size)
CONTENT_COMPONENT(WorldText, Renderer, text, color, size, width, outline, outlineColor, align, rich)

Box3 placed(const Box3& b, const Mat4& m) {
  if (b.empty()) return b;
  Vec3 middle = m.point(b.center()), half = (b.max - b.min) * 0.5f;
  auto reach = [&](size_t i) {
    return std::abs(m.m[i]) * half.x + std::abs(m.m[4 + i]) * half.y + std::abs(m.m[8 + i]) * half.z;
  };
  Vec3 r{reach(0), reach(1), reach(2)};
  return {middle - r, middle + r};
}

// ---- Renderer -----------------------------------------------------------------------------------------------------
void Renderer::onEnable() { the<Renderers>().all_.push_back(this); }
void Renderer::onDisable() { std::erase(the<Renderers>().all_, this); }

size_t Renderer::materialCount() const { return std::max(materials.size(), usualCount()); }
Material* Renderer::material(size_t i) const {
  if (i < own_.size() && own_[i]) return own_[i].get();
  Material* m = i < materials.size() ? materials[i].get() : nullptr;
  return m ? m : usualMaterial(i);
}
Material* Renderer::own(size_t i) {
  if (i < own_.size() && own_[i]) return own_[i].get();
  Material* m = material(i);
  if (!m) return nullptr;
  if (i >= own_.size()) own_.resize(i + 1);
  return (own_[i] = m->copy()).get();
}
void Renderer::setMaterial(Ref<Material> m, size_t i) {
  if (i >= materials.size()) materials.resize(i + 1);
  materials[i] = m;
  if (i < own_.size()) own_[i].reset();
}
void Renderer::setSortLayer(sv name) {
  constexpr sv layers[] = {"Default", "Foreground", "New Layer 2"};
  auto i = std::find(std::begin(layers), std::end(layers), name);
  if (i == std::end(layers)) log(Log::Warning, "no sort layer \"", name, "\"");
  else layer_ = u8(i - std::begin(layers));
}

// ---- meshes -------------------------------------------------------------------------------------------------------
void MeshRenderer::onEnable() {
  Renderer::onEnable();
  the<Renderers>().stillChanges += still;
}
void MeshRenderer::onDisable() {
  Renderer::onDisable();
  the<Renderers>().stillChanges += still;
}
void MeshRenderer::setStill(bool on) {
  the<Renderers>().stillChanges += still != on;
  still = on;
}
Mesh* MeshRenderer::ownMesh() {
  if (!ownMesh_ && mesh) mesh = (ownMesh_ = mesh->copy()).get();
  return ownMesh_.get();
}
Box3 MeshRenderer::bounds() const { return mesh ? placed(mesh->data.bounds, object->world()) : Box3(); }
void MeshRenderer::draw(DrawList& list) {
  for (size_t i = 0; i < mesh->parts(); ++i)
    if (Material* m = material(i)) list.mesh(*this, *mesh, i, *m, object->world());
}

void MeshRenderer::drawAs(DrawList& list, const Renderer& by, const Material& m, Vec4 value) {
  if (!mesh || !enabled) return;
  for (size_t i = 0; i < mesh->parts(); ++i) list.mesh(by, *mesh, i, m, object->world(), -1, value);
}

void SkinnedRenderer::follow(PoseSource* p, std::vector<u8> bones) {
  pose = p;
  order_ = std::move(bones);
}
void SkinnedRenderer::onDisable() {
  MeshRenderer::onDisable();
  if (pose == found_) pose = {};  // a pool gives it to another figure next
}
PoseSource* SkinnedRenderer::mover() {
  if (!pose) pose = found_ = object->above<PoseSource>();
  return pose.get();
}
void SkinnedRenderer::draw(DrawList& list) {
  if (!mover() || !mesh->data.skinned) return MeshRenderer::draw(list);
  i32 bones = list.bones(*pose, order_);
  for (size_t i = 0; i < mesh->parts(); ++i)
    if (Material* m = material(i)) list.mesh(*this, *mesh, i, *m, pose->object->world(), bones);
}
void SkinnedRenderer::drawAs(DrawList& list, const Renderer& by, const Material& m, Vec4 value) {
  if (!mesh || !enabled) return;
  if (!mover() || !mesh->data.skinned) return MeshRenderer::drawAs(list, by, m, value);
  i32 bones = list.bones(*pose, order_);
  for (size_t i = 0; i < mesh->parts(); ++i) list.mesh(by, *mesh, i, m, pose->object->world(), bones, value);
}

static MeshRenderer* inner(const MeshShell& s) {
  SceneObject* o = s.around ? s.around.get() : s.object->parent();
  return o ? o->inside<MeshRenderer>() : nullptr;
}
Box3 MeshShell::bounds() const {
  auto* r = inner(*this);
  return r ? r->bounds() : Box3();
}
void MeshShell::draw(DrawList& list) {
  if (Material* m = material()) inner(*this)->drawAs(list, *this, *m, {growth, 0, 0, 0});
}

// ---- sprites ------------------------------------------------------------------------------------------------------
static constexpr f32 kUnitsPerPixel = 0.01f;  // of a sprite

static Vec2 sizeOf(const SpriteRenderer& s) { return s.size == Vec2() && s.sprite ? s.sprite->size * kUnitsPerPixel : s.size; }
Box3 SpriteRenderer::bounds() const {
  Vec2 half = sizeOf(*this) * 0.5f;
  return placed({{-half.x, -half.y, 0}, {half.x, half.y, 0}}, object->world());
}
void SpriteRenderer::draw(DrawList& list) {
  if (!sprite) return;
  Material* m = material();
  Vec2 half = sizeOf(*this) * 0.5f;
  Vec4 b = sprite->border;  // left, bottom, right, top
  bool sliced = b != Vec4();
  f32 shrink = std::min({1.f, 2 * half.x / std::max((b.x + b.z) * kUnitsPerPixel, 1e-6f),
                         2 * half.y / std::max((b.y + b.w) * kUnitsPerPixel, 1e-6f)});
  f32 in = kUnitsPerPixel * shrink;
  Box2 at = sprite->place;
  Vec2 perPixel{(at.max.x - at.min.x) / std::max(sprite->size.x, 1e-6f), (at.max.y - at.min.y) / std::max(sprite->size.y, 1e-6f)};
  f32 x[] = {-half.x, -half.x + b.x * in, half.x - b.z * in, half.x},
      y[] = {half.y, half.y - b.w * in, -half.y + b.y * in, -half.y};
  f32 u[] = {at.min.x, at.min.x + b.x * perPixel.x, at.max.x - b.z * perPixel.x, at.max.x};
  f32 v[] = {at.min.y, at.min.y + b.w * perPixel.y, at.max.y - b.y * perPixel.y, at.max.y};
  const Mat4& place = object->world();
  auto out = list.quads(*this, m ? *m : *Material::plain("Interface"), sprite->texture.get(), sliced ? 9 : 1, place.offset());
  u32 tint = packed(color);
  size_t n = 0, step = sliced ? 1 : 3;
  for (size_t i = 0; i < 3 && n < out.size(); i += step)
    for (size_t k = 0; k < 3; k += step)
      for (auto [c, r] : {std::pair(k, i), {k + step, i}, {k + step, i + step}, {k, i + step}})
        out[n++] = {place.point({x[c], y[r], 0}), {u[c], v[r]}, tint};
}

// ---- texts --------------------------------------------------------------------------------------------------------
static constexpr f32 kLayoutSize = 32;  // canvas units, which layouts are made for

const TextLayout& WorldText::layout() const {
  Glyphs& glyphs = the<Glyphs>();
  bool same = laidOut_ == text && laidOutAt_[0] == size && laidOutAt_[1] == width && epoch_ == glyphs.epoch();
  if (same && (layout_.complete || glyphs_ == glyphs.generation())) return layout_;
  f32 scale = size / kLayoutSize, room = width / std::max(scale, 1e-6f);
  TextRun base{0, u32(text.size()), {1, 1, 1, 1}, kLayoutSize, 0, Face::SansBold};
  RichText r{text, {base}};
  if (rich) parseRichText(text, base, room, r);
  glyphs.layout({r.plain, r.runs, room, 0, 0, align, 1}, layout_);
  layout_.size = layout_.size * scale;
  laidOut_ = text;
  laidOutAt_[0] = size, laidOutAt_[1] = width;
  epoch_ = glyphs.epoch();
  glyphs_ = glyphs.generation();
  return layout_;
}
Box3 WorldText::bounds() const {
  if (text.empty()) return {};
  Vec2 half = layout().size * 0.5f;
  return placed({{-half.x, -half.y, 0}, {half.x, half.y, 0}}, object->world());
}
void WorldText::draw(DrawList& list) {
  const TextLayout& l = layout();
  if (!l.complete) return;
  Material* m = material();
  const Mat4& place = object->world();
  f32 scale = size / kLayoutSize;
  f32 left = width > 0 ? 1e9f : 0;  // lines that wrap may begin further to the right
  for (auto& line : l.lines) left = std::min(left, line.left * scale);
  Vec2 corner{-left - l.size.x / 2, l.size.y / 2};
  u8 edge = saturate<u8>(outline / std::max(the<Glyphs>().spread(), 1e-3f) * 64);
  auto tint = [&, own = packed(color)](const GlyphQuad& g, f32 y) {
    if (!lowerColor && g.color == ~0u) return own;
    Color c = lowerColor ? mix(color, *lowerColor, clamp01(0.5f - y / std::max(l.size.y, 1e-6f))) : color;
    return packed(g.color == ~0u ? c : c * colorOf(__builtin_bswap32(g.color)));
  };
  u32 rim = packed(outlineColor.withAlpha(outlineColor.a * color.a));
  auto out = list.quads(*this, m ? *m : *Material::plain("Interface"), nullptr, l.glyphs.size() * (edge ? 2 : 1), place.offset());
  size_t n = 0;
  for (bool below : {true, false}) {  // all rims first, or they would cover their neighbours
    if (below && !edge) continue;
    for (auto& g : l.glyphs) {
      if (n + 4 > out.size()) break;
      Box2 p{corner + g.place.min * scale, corner + g.place.max * scale};
      u32 upper = below ? 0 : tint(g, p.max.y), lower = below ? 0 : tint(g, p.min.y);
      auto add = [&](f32 x, f32 y, f32 u, f32 v) {
        out[n++] = {place.point({x, y, 0}), {u, v}, y == p.max.y ? upper : lower, below ? rim : 0, QuadVertex::Glyph,
                    below ? edge : u8(0)};
      };
      add(p.min.x, p.max.y, g.uv.min.x, g.uv.min.y);
      add(p.max.x, p.max.y, g.uv.max.x, g.uv.min.y);
      add(p.max.x, p.min.y, g.uv.max.x, g.uv.max.y);
      add(p.min.x, p.min.y, g.uv.min.x, g.uv.max.y);
    }
  }
}
