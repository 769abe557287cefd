/*
 * Moves m_Target with the pointer and lets it glide on after the release. The start of a drag
 * notes where pointer and target were, and onDrag places the target from these two. Meanwhile
 * onLateFrame measures the speed, and once the drag has ended it spends that speed, weakening it
 * until it is too slow to count.
 */
#include "ui/drag_object.h"

#include "engine/core/clock.h"
#include "engine/ui/canvas.h"

COMPONENT(UIDragObject, PointerTarget, m_Target, m_Horizontal, m_Vertical, m_Inertia, m_DampeningRate, m_ConstrainWithinCanvas,
          m_ConstrainDrag, m_ConstrainInertia, StopMovement)

static constexpr f32 kStill = 1e-10f;  // squared

static Box2 onCanvas(const Rect& r) {
  Vec2 c[4];
  r.corners(c);
  return {c[0], c[2]};
}
static Box2 canvasOf(const Rect& r) {
  const Canvas* c = r.canvas();
  const Rect* place = c ? Rect::of(c->object) : nullptr;
  return place ? onCanvas(*place) : onCanvas(r);
}

void UIDragObject::onBeginDrag(PointerEvent& e) {
  m_PointerStartPosition = e.position;
  m_TargetStartPosition = m_LastPosition = Rect::of(m_Target.get())->at;
  m_Velocity = {};
  m_Dragging = true;
  onBeginDragged.raise(e);
}
void UIDragObject::onDrag(PointerEvent& e) {
  Rect* r = Rect::of(m_Target.get());
  if (!r || !m_Dragging) return;
  Vec2 p = e.position;
  if (m_ConstrainWithinCanvas && m_ConstrainDrag) {
    // It is the pointer that is held within the canvas, so the element's own edges may still pass
    // it. std::max keeps the bounds in the order that std::clamp requires.
    Box2 c = canvasOf(*r);
    p = {std::clamp(p.x, c.min.x, std::max(c.min.x, c.max.x)), std::clamp(p.y, c.min.y, std::max(c.min.y, c.max.y))};
  }
  r->setAt(Allowed(r->at, m_TargetStartPosition + p - m_PointerStartPosition));
  onDragged.raise(e);
}
void UIDragObject::onEndDrag(PointerEvent& e) {
  m_Dragging = false;
  onEndDragged.raise(e);
}
Vec2 UIDragObject::Allowed(Vec2 from, Vec2 to) const { return {m_Horizontal ? to.x : from.x, m_Vertical ? to.y : from.y}; }

void UIDragObject::onLateFrame() {
  Rect* r = Rect::of(m_Target.get());
  f32 dt = f32(Time::unscaledDelta());
  if (!r || dt <= 0) return;  // a frame without time says nothing about speed
  if (m_Dragging && m_Inertia) {
    Vec2 measured = (r->at - m_LastPosition) / dt;
    // Eases towards the measured speed, so that one jerky frame counts little: with dt 0.02 it
    // takes on a fifth of the difference.
    m_Velocity += (measured - m_Velocity) * clamp01(dt * 10);
  }
  m_LastPosition = r->at;
  if (m_Dragging || dot(m_Velocity, m_Velocity) < kStill) return;
  // Damping goes by the millisecond, not by the frame: a rate of 9 keeps 0.991 of the speed each
  // time, about 0.83 over 20 ms.
  m_Velocity = m_Inertia ? m_Velocity * std::pow(1 - m_DampeningRate * 0.001f, std::round(std::min(dt, 1.f) * 1000)) : Vec2{};
  if (dot(m_Velocity, m_Velocity) < kStill) return;
  Vec2 to = Allowed(r->at, r->at + m_Velocity * dt);
  if (m_ConstrainWithinCanvas && m_ConstrainInertia) {
    Box2 own = onCanvas(*r), c = canvasOf(*r);
    if (own.min.x < c.min.x || own.max.x > c.max.x) to.x = r->at.x;
    if (own.min.y < c.min.y || own.max.y > c.max.y) to.y = r->at.y;
  }
  if (Vec2 d = to - r->at; dot(d, d) >= kStill) r->setAt(to);
}
