/*
 * Keeps the triangles of each canvas and, once a frame at Moment::Layout, lists what is drawn in
 * which order. Changes only store values and clear flags; the work waits for Canvases::update(),
 * which calls collect() for each root, lowest order first. collect() runs layouts if asked,
 * repaints through Drawing if needed, then adds the canvas's batches to items_, broken where
 * nested canvases come in between. Size watches are told last.
 */
#include "engine/ui/canvas.h"

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/text/layout.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

COMPONENT(Canvas, Component, order)
COMPONENT(CanvasGroup, Component, alpha, interactable, blocksHits, ignoresParents, ignoreHits)
COMPONENT(Mask, Component, inset)
COMPONENT(PointerCaster, Component)
COMPONENT(SizeWatch, Component)

// ---- components ---------------------------------------------------------------------------------------------------
bool Canvas::isRoot() const {
  for (auto* o = object->parent(); o; o = o->parent())
    if (auto* r = Rect::of(o); r && r->parts().canvas) return false;
  return true;
}
Vec2 Canvas::rootSize() const { return the<Canvases>().size(); }
// The nearest canvas above keeps a hole for this one, and has to gain or lose it, so it is painted
// anew as well.
void Canvas::relayoutAbove() {
  relayout();
  the<Canvases>().forgetRoots();
  if (auto* up = object->parent())
    for (auto* o = up; o; o = o->parent())
      if (auto* r = Rect::of(o); r && r->parts().canvas) return r->parts().canvas->relayout();
}

template <class T>
static void set(T& field, T value, const Component& c) {
  if (field == value) return;
  field = value;
  if (auto* r = Rect::of(c.object)) r->redraw();
}
static void redrawBelow(const SceneObject* o) {  // nested canvases inherit the alpha
  for (auto* child : o->children()) {
    if (auto* r = Rect::of(child); r && r->parts().canvas) r->parts().canvas->redraw();
    redrawBelow(child);
  }
}
void CanvasGroup::setAlpha(f32 a) {
  if (a == alpha) return;
  set(alpha, a, *this);
  redrawBelow(object);
}
// The smaller of alpha and dim_ is shown, not their product: 0.8 and 0.5 give 0.5. Dimming leaves
// the owner's alpha as it was.
void CanvasGroup::setDim(f32 a) {
  if (a == dim_) return;
  set(dim_, a, *this);
  redrawBelow(object);
}
void CanvasGroup::setInteractable(bool v) {
  if (v == interactable) return;
  set(interactable, v, *this);
  redrawBelow(object);
}
// Climbs from o itself. The first enabled group that isn't interactable decides at once; one that
// ignores its parents ends the climb with true, so a false further up doesn't count.
bool CanvasGroup::interactableAt(const SceneObject* o) {
  for (; o; o = o->parent()) {
    auto* r = Rect::of(o);
    auto* g = r ? r->parts().group : nullptr;
    if (!g || !g->enabled) continue;
    if (!g->interactable) return false;
    if (g->ignoresParents) return true;
  }
  return true;
}

// ---- drawing one canvas -------------------------------------------------------------------------------------------
struct Drawing {
  Canvas& canvas;
  Affine2 fromRoot;  // root canvas -> this canvas
  Painter painter;

  void object(const SceneObject& o, f32 alpha, const Box2& clip) {
    if (!o.active()) return;
    Rect* r = Rect::of(&o);
    Box2 inner = clip;
    if (r) {
      auto& parts = r->parts();
      if (parts.canvas && parts.canvas != &canvas) {
        if (!parts.canvas->enabled) return;
        // With three batches so far the hole gets 3 and the empty batch becomes number 3, so
        // batches 0 to 2 come before the nested canvas.
        canvas.holes_.push_back({u32(canvas.quads_.batches.size()), parts.canvas});
        canvas.quads_.batches.push_back({});  // nothing drawn later joins a batch before the hole
        return;
      }
      if (parts.group && parts.group->enabled) alpha = (parts.group->ignoresParents ? 1 : alpha) * parts.group->shownAlpha();
      // Leaves out the whole branch, including nested canvases and groups that ignore their
      // parents.
      if (alpha <= 0) return;
      painter.toCanvas = fromRoot * r->toCanvas();
      painter.clip = clip;
      for (auto* g : parts.graphics)
        if (g && g->enabled) graphic(*g, *r, alpha);
      // Has to come before the children, whose visits overwrite painter.toCanvas, which cut()
      // reads.
      if (parts.mask && parts.mask->enabled) inner = cut(clip, *r, *parts.mask);
    }
    for (auto* child : o.children()) object(*child, alpha, inner);
  }

  void graphic(Graphic& g, const Rect& r, f32 alpha) {
    QuadList& list = canvas.quads_;
    painter.tint = g.tint();
    painter.tint.a *= alpha;
    painter.material = g.material;
    painter.upright = painter.toCanvas.b == 0 && painter.toCanvas.c == 0 && !g.material && !r.parts().modified;
    size_t firstVertex = list.vertices.size(), firstIndex = list.indices.size();
    try {
      g.paint(painter, r);
      if (g.material) tellPlaces(r, firstVertex);
      if (r.parts().modified)
        for (auto* c : g.object->components())
          if (auto* m = dynamic_cast<VertexModifier*>(c); m && m->enabled) m->modify(r, list, firstVertex, firstIndex);
    } catch (...) { reportFault(str("painting ", g.object->path())); }
  }

  void tellPlaces(const Rect& r, size_t firstVertex) {  // materials of images want to know where in the image they draw
    Affine2 back = painter.toCanvas.inverse();
    Box2 b = r.box();
    Vec2 size = b.size();
    // Places run from 0 to 255, x in the low byte and y in the next: the centre of an element
    // gives 128 for both. Without width or height that part is 0.
    auto part = [](f32 v, f32 from, f32 whole) { return u32(clamp01(whole > 0 ? (v - from) / whole : 0) * 255 + 0.5f); };
    for (size_t i = firstVertex; i < canvas.quads_.vertices.size(); ++i) {
      QuadVertex& v = canvas.quads_.vertices[i];
      Vec2 p = back * v.position;
      if (v.mode != QuadVertex::Glyph) v.edge = part(p.x, b.min.x, size.x) | part(p.y, b.min.y, size.y) << 8;
    }
  }

  Box2 cut(const Box2& clip, const Rect& r, const Mask& m) const {
    Box2 b = r.box();
    Vec2 p = painter.toCanvas * (b.min + Vec2{m.inset.x, m.inset.y}), q = painter.toCanvas * (b.max - Vec2{m.inset.z, m.inset.w});
    Box2 own{{std::min(p.x, q.x), std::min(p.y, q.y)}, {std::max(p.x, q.x), std::max(p.y, q.y)}};
    own.min = {std::max(own.min.x, clip.min.x), std::max(own.min.y, clip.min.y)};
    // The upper end never falls below the lower one: 300 to 400 under a clip of 0 to 200 becomes
    // 300 to 300, empty and not inverted.
    own.max = {std::max(own.min.x, std::min(own.max.x, clip.max.x)), std::max(own.min.y, std::min(own.max.y, clip.max.y))};
    return own;
  }
};

// ---- all canvases -------------------------------------------------------------------------------------------------
Canvases::Canvases() { the<Frame>().at(Moment::Layout).on(this, &Canvases::update); }

void Canvases::setDisplay(Vec2 pixels, Box2 safe, bool phone) {
  phone_ = phone;
  Vec2 reference = phone ? Vec2{1920, 1080} : Vec2{2560, 1440}, room = safe.size();
  if (!(pixels.x >= 1 && pixels.y >= 1 && room.x >= 1 && room.y >= 1)) return;
  // The smaller ratio lets the whole reference fit, and the other side gets more units: a phone
  // with 2400 by 1080 has scale 1 and is 2400 units wide.
  scale_ = std::min(room.x / reference.x, room.y / reference.y);
  size_ = room / scale_;
  offset_ = safe.min;
  pixels_ = pixels;
  for (auto* c : the<Scenes>().all<Canvas>(true))
    if (auto* r = Rect::of(c->object)) r->onPlace(), c->relayout();
}

const std::vector<Ref<Canvas>>& Canvases::roots() {
  if (std::exchange(rootsKnown_, true)) return roots_;
  std::vector<Canvas*> all;
  for (auto* c : the<Scenes>().all<Canvas>())
    if (c->isRunning() && c->isRoot()) all.push_back(c);
  std::stable_sort(all.begin(), all.end(), [](auto* x, auto* y) { return x->order < y->order; });
  roots_.assign(all.begin(), all.end());
  return roots_;
}

void SizeWatch::onEnable() { the<Canvases>().watches_.push_back(this); }
void SizeWatch::onDisable() {
  std::erase_if(the<Canvases>().watches_, [this](auto& w) { return !w || w.get() == this; });
}

void Canvases::update() {
  items_.clear();
  // A copy, since layouts run by collect() may cause the list to be built anew.
  for (auto& c : std::vector(roots()))
    if (c) collect(*c);
  for (size_t i = 0; i < watches_.size(); ++i) {  // whoever is told may come, go, and change sizes: that is for the next frame
    SizeWatch* w = watches_[i].get();
    Rect* r = w ? Rect::of(w->object) : nullptr;
    // size_ starts at -1, -1, so a new watch is told its first size as well. The size is stored
    // before the call.
    if (r && std::exchange(w->size_, r->extent()) != r->extent()) w->onResize.raise(r->extent());
  }
}

void Canvases::collect(Canvas& c) {
  Rect* r = Rect::of(c.object);
  if (!r) return;
  if (!c.laidOut_) {
    c.laidOut_ = true;  // layouts change places, which asks for one more layout: one pass a frame is enough
    runLayouts(*c.object);
    c.laidOut_ = true;
  }
  Glyphs& glyphs = the<Glyphs>();
  // Moved glyphs spoil the uv of kept quads, so a new epoch always repaints; a new generation does
  // so only if glyphs were missing, when glyphs_ isn't 0.
  if (!c.drawn_ || c.epoch_ != glyphs.epoch() || (c.glyphs_ && c.glyphs_ != glyphs.generation())) {
    c.drawn_ = true;
    c.holes_.clear();
    c.quads_.clear();
    f32 alpha = 1;
    // Starts at the parent, as Drawing::object() counts the canvas's own group. Groups of 0.5 and
    // 0.8 above give 0.4.
    for (auto* o = c.object->parent(); o; o = o->parent()) {
      auto* up = Rect::of(o);
      auto* g = up ? up->parts().group : nullptr;
      if (!g || !g->enabled) continue;
      alpha *= g->shownAlpha();
      if (g->ignoresParents) break;
    }
    Drawing drawing{c, r->toCanvas().inverse(), {}};
    drawing.painter.list = &c.quads_;
    constexpr f32 kAll = 1e9f;
    drawing.object(*c.object, alpha, {{-kAll, -kAll}, {kAll, kAll}});
    c.epoch_ = glyphs.epoch();
    c.glyphs_ = drawing.painter.incomplete ? glyphs.generation() : 0;
  }
  u32 from = 0;
  // Quads are kept in the canvas's own space and the place is read each frame, so a canvas that
  // merely moves can keep them.
  Affine2 place = r->toCanvas();
  auto batches = [&](u32 to) {
    if (to > from) items_.push_back({&c.quads_, from, to - from, place});
    from = to;
  };
  // Holes at 2 and 5 of 7 batches give 0 to 1, the first nested canvas, 2 to 4, the second, then 5
  // to 6.
  for (size_t i = 0; i < c.holes_.size(); ++i) {
    auto hole = c.holes_[i];
    batches(hole.batch);
    if (hole.canvas && hole.canvas->isRunning()) collect(*hole.canvas);
  }
  batches(u32(c.quads_.batches.size()));
}
