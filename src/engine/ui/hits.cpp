#include "engine/ui/hits.h"

#include "engine/core/client.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"

namespace {
HitFilter* shapeOf(const Rect& r) {
  auto* filter = r.object->get<HitFilter>();
  return filter && filter->enabled ? filter : nullptr;
}
SceneObject* controlOf(const SceneObject* o) {
  auto* control = o ? o->above<Control>() : nullptr;
  return control ? control->object : nullptr;
}
// The space around a control is free where another one is.
bool leavesTo(const SceneObject* otherControl, const HitFilter* shape, const SceneObject* o) {
  return shape && shape->shape == HitFilter::Shape::Around && otherControl && !(o && o->isUnder(otherControl));
}
// Shows each element that takes pointers. Later siblings are on top, children above their parents: what comes last wins.
template <class Seer>
void show(const SceneObject& o, Seer seer) {
  if (!o.active()) return;
  if (Rect* r = Rect::of(&o)) {
    auto& parts = r->parts();
    if (parts.canvas && !parts.canvas->enabled) return;
    if (parts.canvas)
      if (auto* caster = o.get<PointerCaster>(); caster && !caster->enabled) return;
    if (auto* g = parts.group; g && g->enabled && (g->ignoreHits || !seer.lookInto(*g))) return;
    if (std::ranges::any_of(parts.graphics, [](auto* g) { return g && g->enabled && g->hits; })) seer.see(*r);
    if (parts.mask && parts.mask->enabled && !seer.lookInto(*r)) return;
  }
  for (auto* child : o.children()) show(*child, seer);
}
template <class Seer>
void showAll(const Seer& seer) {
  for (auto& c : the<Canvases>().roots())
    if (c) show(*c->object, seer);
}

struct Topmost {
  Vec2 at;
  SceneObject*& found;
  void see(const Rect& r) {
    const Vec2 local = r.toLocal(at);
    const HitFilter* shape = shapeOf(r);
    if (!(shape ? shape->hits(r, local) : r.box().contains(local))) return;
    if (!leavesTo(controlOf(found), shape, r.object)) found = r.object;
  }
  static bool lookInto(const CanvasGroup& g) { return g.blocksHits; }
  bool lookInto(const Rect& mask) const { return mask.contains(at); }
};

Box2 onCanvas(const Rect& r) {
  Vec2 all[4];
  r.corners(all);
  Box2 b{all[0], all[0]};
  for (Vec2 p : all) b = {{std::min(b.min.x, p.x), std::min(b.min.y, p.y)}, {std::max(b.max.x, p.x), std::max(b.max.y, p.y)}};
  return b;
}
Box2 shared(const Box2& a, const Box2& b) {
  return {{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)}, {std::min(a.max.x, b.max.x), std::min(a.max.y, b.max.y)}};
}
bool isEmpty(const Box2& b) { return b.min.x >= b.max.x || b.min.y >= b.max.y; }
constexpr u32 kPressed = PointerTarget::Press | PointerTarget::Click | PointerTarget::Drag;
}  // namespace

SceneObject* hitAt(Vec2 units) {
  SceneObject* found = nullptr;
  showAll(Topmost{units, found});
  return found;
}
SceneObject* handlerOf(SceneObject* o, u32 handles) {
  for (; o; o = o->parent()) {
    auto* r = Rect::of(o);
    if (!r) continue;
    for (auto* t : r->parts().targets)
      if (t && t->isRunning() && (t->handles() & handles)) return o;
  }
  return nullptr;
}

struct Surroundings::Around {
  Box2 seen;
  std::vector<Spot>& spots;
  bool solid = true;
  void see(const Rect& r) {
    HitFilter* shape = shapeOf(r);  // may reach beyond the box
    if (!shape && isEmpty(shared(seen, onCanvas(r)))) return;
    SceneObject* taker = handlerOf(r.object, kPressed);
    spots.push_back(
        {r.toCanvas().inverse(), r.box(), seen, shape, r.object, controlOf(r.object), taker, SpawnMark(taker), solid});
  }
  bool lookInto(const CanvasGroup& g) {
    solid = solid && g.blocksHits;
    return g.blocksHits || g.alpha > 0;
  }
  bool lookInto(const Rect& mask) {
    seen = shared(seen, onCanvas(mask));
    return !isEmpty(seen);
  }
};
Surroundings::Surroundings(Vec2 at, f32 reach) { showAll(Around{{at - Vec2{reach, reach}, at + Vec2{reach, reach}}, spots_}); }
bool Surroundings::Spot::holds(Vec2 at) const {
  if (!seen.contains(at)) return false;
  const Vec2 local = toLocal * at;
  return shape ? shape->hits(*Rect::of(shape->object), local) : box.contains(local);
}
bool Surroundings::offered(Vec2 at, SceneObject* hit) const {
  const SceneObject* taker = handlerOf(hit, kPressed);
  for (auto s = spots_.rbegin(); s != spots_.rend(); ++s) {
    if (!s->holds(at)) continue;
    const auto below = std::find_if(std::next(s), spots_.rend(), [at](auto& other) { return other.holds(at); });
    if (below != spots_.rend() && leavesTo(below->control.get(), s->shape.get(), s->element.get())) continue;
    if (hit && s->taker.get() == taker && s->life.holds()) return true;
    if (s->solid) return false;
  }
  return !hit;
}
