#include "engine/core/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"

COMPONENT(ScrollView, PointerTarget, content, bar, horizontal, vertical, wheelStep, onValueChanged)

// The content hangs on the upper left corner of the view; its offset grows to the right and down.
static Rect* rectOf(const Ref<SceneObject>& o) { return o ? Rect::of(o.get()) : nullptr; }

Vec2 ScrollView::range() const {
  Rect *view = Rect::of(object), *inner = rectOf(content);
  if (!view || !inner) return {};
  Vec3 scale = inner->object->localScale();
  Vec2 d = inner->extent() * Vec2{scale.x, scale.y} - view->extent();
  return {horizontal ? std::max(d.x, 0.f) : 0, vertical ? std::max(d.y, 0.f) : 0};
}
Vec2 ScrollView::offset() const {
  Rect* inner = rectOf(content);
  return inner ? Vec2{-inner->at.x, inner->at.y} : Vec2();
}
void ScrollView::setOffset(Vec2 o) {
  if (Rect* inner = rectOf(content)) inner->setAt({horizontal ? -o.x : inner->at.x, vertical ? o.y : inner->at.y});
}
Vec2 ScrollView::position() const {
  Vec2 r = range(), o = offset();
  return {r.x > 0 ? clamp01(o.x / r.x) : 0, r.y > 0 ? 1 - clamp01(o.y / r.y) : 1};
}
void ScrollView::setPosition(Vec2 p) {
  Vec2 r = range();
  velocity = {};
  left_ = 0;
  setOffset({p.x * r.x, (1 - p.y) * r.y});
}
void ScrollView::scrollTo(Vec2 to, f32 seconds) {
  velocity = {};
  left_ = seconds;
  turned_ = false;
  aimAt(to);
}

void ScrollView::shift(Vec2 by) {
  setOffset(offset() + by);
  if (target_.x > 0) target_.x += by.x;  // the very start stays the start
  if (target_.y > 0) target_.y += by.y;
}
void ScrollView::aimAt(Vec2 to) {
  Vec2 r = range();
  target_ = {std::clamp(to.x, 0.f, r.x), std::clamp(to.y, 0.f, r.y)};
  if (!isScrolling()) setOffset(target_);
}

void ScrollView::keepInside() {
  Vec2 r = range(), before = std::exchange(range_, r);
  if (r.x >= before.x && r.y >= before.y) return;
  auto inside = [&](Vec2 o) { return Vec2{std::clamp(o.x, 0.f, r.x), std::clamp(o.y, 0.f, r.y)}; };
  target_ = inside(target_);
  setOffset(inside(offset()));
}

void ScrollView::onCreate() {
  if (bar) bar->onValueChanged.on(this, [this](f32 v) { setPosition({position().x, v}); });
}
void ScrollView::onPointerDown(PointerEvent&) {
  velocity = {};
  left_ = 0;
}
void ScrollView::onBeginDrag(PointerEvent&) { dragging_ = true; }
void ScrollView::onDrag(PointerEvent& e) {
  Vec2 r = range(), o = offset(), move{-e.delta.x, e.delta.y};
  auto beyond = [](f32 v, f32 most) { return v < 0 || v > most; };
  if (beyond(o.x + move.x, r.x)) move.x *= 0.4f;  // the ends give way, but not far
  if (beyond(o.y + move.y, r.y)) move.y *= 0.4f;
  setOffset(o + move);
  f32 dt = std::max(f32(Time::unscaledDelta()), 1e-3f);
  velocity = mix(velocity, move / dt, 0.5f);
}
void ScrollView::onEndDrag(PointerEvent&) { dragging_ = false; }
void ScrollView::onScroll(PointerEvent& e) {
  Vec2 o = isScrolling() ? target_ : offset(), r = range();  // the wheel may turn on before the last notch is done
  scrollTo({o.x + (vertical ? 0 : -e.scroll.y * wheelStep), std::clamp(o.y - e.scroll.y * wheelStep, 0.f, r.y)}, 0.12f);
  turned_ = true;
}

void ScrollView::onLateFrame() {
  keepInside();
  f32 dt = f32(Time::unscaledDelta());
  Vec2 r = range(), o = offset();
  if (left_ > 0) {
    o = mix(o, target_, std::min(dt / left_, 1.f));
    left_ -= dt;
    setOffset(left_ > 0 ? o : target_);
  } else if (!dragging_) {
    auto glide = [&](f32& at, f32& speed, f32 most) {
      f32 inside = std::clamp(at, 0.f, most);
      if (at != inside) {  // back from beyond the end
        speed = 0;
        at = std::abs(at - inside) < 0.5f ? inside : mix(at, inside, 1 - std::exp(-14 * dt));
      } else if (speed != 0) {
        at += speed * dt;
        speed *= std::exp(-3.5f * dt);
        if (std::abs(speed) < 8) speed = 0;
      }
    };
    Vec2 was = o;
    glide(o.x, velocity.x, r.x);
    glide(o.y, velocity.y, r.y);
    if (o != was) setOffset(o);
  }
  moved();
}
void ScrollView::moved() {
  Vec2 now = position();
  if (Rect* view = Rect::of(object), *inner = rectOf(content); bar && view && inner) {
    f32 whole = inner->extent().y, room = view->extent().y;
    bar->object->setActive(whole > room + 1);
    bar->set(now.y, whole > 0 ? room / whole : 1, false);
  }
  if (now == shown_) return;
  shown_ = now;
  onValueChanged.raise(now);
}
