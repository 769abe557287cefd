#include "engine/ui/rect.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

COMPONENT(Rect, Component, at, size, anchor, pivot, place)
[[maybe_unused]] static const bool registered = (registerPlacementClass("Rect", {"Graphic", "Layout"}), true);

// Places are computed when asked and stay valid until any element anywhere changes its place: one counter for all.
static u64 changes = 1;

bool parse(sv s, Anchor& a) {
  Vec4 v;
  if (parse(s, v)) a = {{v.x, v.y}, {v.z, v.w}};
  else if (parse(s, a.min)) a.max = a.min;
  else return false;
  return true;
}

void Rect::onCreate() {
  if (place.empty()) return;
  auto& canvases = the<Canvases>();
  auto piece = canvases.hud.find(place);
  if (piece == canvases.hud.end()) return log(Log::Error, object->path(), ": the HUD table has no place \"", place, "\"");
  const HudPlace* p = canvases.hudPlace(piece->second);
  if (!p) return destroy(object);
  at = p->at, size = p->size, anchor = p->anchor, pivot = p->pivot;
  onPlace();
}
void Rect::onPlace() {
  ++changes;
  if (parts().canvas) {
    the<Canvases>().forgetRoots();
    if (Rect* up = parent()) up->redraw();  // it knows the order of those in it
  }
  if (object->activeInHierarchy()) relayout();
}
void Rect::setAt(Vec2 v) {
  if (at == v) return;
  at = v;
  ++changes;
  redraw();
}
void Rect::setSize(Vec2 v) {
  if (size == v) return;
  if (size.x != v.x) own_.x = -1;
  if (size.y != v.y) own_.y = -1;
  size = v;
  onPlace();
}
void Rect::layOut(Vec2 v) {
  const Vec2 own = ownSize();
  setSize(v);
  own_ = own;
}
void Rect::setAnchor(Anchor a) {
  if (anchor == a) return;
  anchor = a;
  onPlace();
}
void Rect::setPivot(Vec2 p) {
  if (pivot == p) return;
  pivot = p;
  ++changes;
  redraw();
}
void Rect::setExtent(Vec2 v) {
  Rect* up = parent();
  Vec2 span = up ? (anchor.max - anchor.min) * up->extent() : Vec2();
  setSize(v - span);
}

Rect* Rect::parent() const {
  for (auto* o = object->parent(); o; o = o->parent())
    if (auto* r = of(o)) return r;
  return nullptr;
}
Canvas* Rect::canvas() const {
  for (auto* o = object; o; o = o->parent())
    if (auto* r = of(o); r && r->parts().canvas) return r->parts().canvas;
  return nullptr;
}
void Rect::redraw() const {
  if (auto* c = canvas()) c->redraw();
}
void Rect::relayout() const {
  if (auto* c = canvas()) c->relayout();
}

void Rect::findParts() const {
  partsSeen_ = object->componentChanges();
  parts_ = {};
  size_t graphics = 0, targets = 0;
  for (auto* c : object->components()) {
    if (auto* g = dynamic_cast<Graphic*>(c); g && graphics < 3) parts_.graphics[graphics++] = g;
    else if (auto* t = dynamic_cast<PointerTarget*>(c); t && targets < 4) parts_.targets[targets++] = t;
    if (auto* k = dynamic_cast<Canvas*>(c)) parts_.canvas = k;
    if (auto* k = dynamic_cast<CanvasGroup*>(c)) parts_.group = k;
    if (auto* k = dynamic_cast<Mask*>(c)) parts_.mask = k;
    if (auto* k = dynamic_cast<Layout*>(c)) parts_.layout = k;
    if (auto* k = dynamic_cast<ContentFit*>(c)) parts_.fit = k;
    parts_.modified |= dynamic_cast<VertexModifier*>(c) != nullptr;
  }
}

void Rect::update() const {
  if (seen_ == changes) return;
  Rect* up = parent();
  Canvas* own = parts().canvas;
  if (own && own->isRoot()) {
    box_ = {{}, own->rootSize()};
    toCanvas_ = {};
  } else {
    Box2 frame = up ? up->box() : Box2();
    Vec2 whole = frame.size(), span = (anchor.max - anchor.min) * whole, real = span + size;
    Vec2 reference = frame.min + whole * anchor.min + span * pivot, p = reference + at;
    box_ = {Vec2() - real * pivot, real - real * pivot};
    Quat q = object->localRotation();
    Vec3 s = object->localScale(), moved = object->localPosition();  // beside the layout: tweens, pressed buttons
    f32 cosine = 1 - 2 * q.z * q.z, sine = 2 * q.w * q.z;            // turns in the plane only
    Affine2 turned{cosine * s.x, sine * s.x, -sine * s.y, cosine * s.y, p.x + moved.x, p.y + moved.y};
    toCanvas_ = up ? up->toCanvas() * turned : turned;
  }
  seen_ = changes;
}
Box2 Rect::box() const { return update(), box_; }
Affine2 Rect::toCanvas() const { return update(), toCanvas_; }
void Rect::corners(Vec2 (&out)[4]) const {
  Box2 b = box();
  Affine2 t = toCanvas();
  out[0] = t * b.min;
  out[1] = t * Vec2{b.min.x, b.max.y};
  out[2] = t * b.max;
  out[3] = t * Vec2{b.max.x, b.min.y};
}
bool Rect::contains(Vec2 p) const { return box().contains(toLocal(p)); }
