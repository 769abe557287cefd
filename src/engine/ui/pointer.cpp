#include "engine/ui/pointer.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/hits.h"

COMPONENT(PointerTarget, Component)

namespace {
struct Feel {             // units
  f32 dragStart;          // a press may wander so far and still be a click
  f32 doubleClickRadius;  // between two releases
};
constexpr Feel kMouseFeel{12, 40}, kFingerFeel{18, 96};
constexpr f64 kDoubleClick = 0.3;  // seconds between two releases
const Feel& feelOf(i64 pointer) { return pointer >= Pointers::kFingers ? kFingerFeel : kMouseFeel; }

template <class F>
void tell(SceneObject* o, PointerTarget::Handles what, sv name, F f) {
  auto* r = o ? Rect::of(o) : nullptr;
  if (!r) return;
  auto parts = r->parts();  // a copy: handlers may change the object
  Ref<SceneObject> alive = o;
  for (auto* t : parts.targets)
    if (alive && t && t->isRunning() && (t->handles() & what)) guarded(*t, name, [&] { f(*t); });
}
using Handles = PointerTarget::Handles;
// Whose drag it is: that of the object or of the nearest above it that takes it.
SceneObject* dragger(SceneObject* o, const PointerEvent& e) {
  auto takes = [&](auto* t) { return t && t->isRunning() && (t->handles() & Handles::Drag) && t->takesDrag(e); };
  while (o && std::ranges::none_of(Rect::of(o)->parts().targets, takes)) o = handlerOf(o->parent(), Handles::Drag);
  return o;
}
}  // namespace

Pointers::Pointers() { the<Frame>().at(Moment::Pointer).on(this, &Pointers::update); }

SceneObject* Pointers::hit(Vec2 units) const { return hitAt(units); }
bool Pointers::overInterface(i64 pointer) const {
  for (auto& s : states_)
    if (s.event.pointer == pointer) return s.event.over || s.ignored;
  return false;
}
bool Pointers::counts(Vec2 at, i64 pointer) const {
  return std::ranges::none_of(earlier_, [&](const Earlier& t) {
    return t.hand == handOf(pointer) && Time::unscaledNow() - t.time < kOneTouch &&
           distance(at, t.place) < feelOf(pointer).doubleClickRadius && !t.around->offered(at, hit(at));
  });
}
const PointerEvent* Pointers::pressOnWorld() const {
  auto s = std::ranges::find_if(states_, [](auto& s) { return s.down && s.event.onWorld; });
  return s == states_.end() ? nullptr : &s->event;
}

void Pointers::select(SceneObject* o) {
  if (selected_ == o) return;
  Ref<SceneObject> before = selected_;
  selected_ = o;
  tell(before.get(), Handles::Select, "onDeselect", [](auto& t) { t.onDeselect(); });
  tell(selected_.get(), Handles::Select, "onSelect", [](auto& t) { t.onSelect(); });
}

void Pointers::update() {
  Input& input = the<Input>();
  auto units = [](Vec2 pixel) { return the<Canvases>().toUnits(pixel); };
  for (int b = 0; b < 3; ++b)
    advance({b, PointerButton(b), units(input.pointer()), input.button(b), !input.hasFocus(), b ? Vec2() : input.wheel()});
  for (auto& t : input.touches()) {
    auto is = [&](Vec2 at, bool down) { advance({t.id + kFingers, PointerButton::Left, units(at), down, t.cancelled, {}}); };
    const bool isOver = t.lifted && !t.down;  // a tap whose finger is back already: what it pressed is free again
    if (isOver) is(t.position, true);
    is(isOver ? t.later : t.position, t.down);
  }
  std::erase_if(states_, [](State& s) { return s.event.isFinger() && !s.down; });
  const bool several = std::ranges::count_if(input.touches(), &Touch::down) > 1;
  for (auto& s : states_) s.event.joined |= several && s.event.isFinger();

  if (selected_ && !selected_->activeInHierarchy()) select(nullptr);
  if (!selected_) input.wantsText = false;  // its field may be gone
}

Pointers::State& Pointers::state(const Sample& s) {
  for (auto& known : states_)
    if (known.event.pointer == s.id) return known;
  State& fresh = states_.emplace_back();
  fresh.event.pointer = s.id;
  fresh.event.button = s.button;
  fresh.event.position = s.position;
  return fresh;
}

void Pointers::advance(const Sample& s) {
  State& state = this->state(s);
  PointerEvent& e = state.event;
  e.delta = s.position - e.position;
  e.position = s.position;
  e.scroll = s.scroll;
  if ((s.down && !state.down) || (s.id == kMouse && e.delta != Vec2())) latest_ = s.id;
  if (s.id == latest_) place_ = s.position;
  if (s.down && !state.down) state.ignored = !counts(s.position, s.id);
  enter(e, state.ignored && e.isFinger() ? nullptr : hit(s.position));
  if (s.down && !state.down) press(state);
  else if (s.down && e.delta != Vec2()) drag(e);
  else if (!s.down && state.down) {
    if (e.isFinger() && e.delta != Vec2() && !s.cancelled) drag(e);  // a flick between two frames is no tap
    release(state, s.cancelled);
  }
  state.down = s.down;
  if (e.isFinger() && !s.down) enter(e, nullptr);  // a finger that was lifted is over nothing
  if (s.scroll != Vec2())
    tell(handlerOf(e.over.get(), Handles::Scroll), Handles::Scroll, "onScroll", [&](auto& t) { t.onScroll(e); });
}

void Pointers::enter(PointerEvent& e, SceneObject* now) {
  if (e.over == now) return;
  std::vector<Ref<SceneObject>> left, come;  // what holds both the old and the new element stays entered
  for (auto* o = e.over.get(); o; o = o->parent())
    if (!now || !now->isUnder(o)) left.push_back(o);
  for (auto* o = now; o; o = o->parent())
    if (!e.over || !e.over->isUnder(o)) come.insert(come.begin(), o);
  e.over = now;
  if (e.button != PointerButton::Left) return;  // one mouse enters once
  for (auto& o : left) tell(o.get(), Handles::Enter, "onPointerExit", [&](auto& t) { t.onPointerExit(e); });
  for (auto& o : come) tell(o.get(), Handles::Enter, "onPointerEnter", [&](auto& t) { t.onPointerEnter(e); });
}

void Pointers::press(State& s) {
  PointerEvent& e = s.event;
  e.pressPosition = e.position;
  e.pressTime = Time::unscaledNow();
  e.dragging = e.joined = e.cancelled = e.onWorld = false;
  s.clickable = {};
  if (s.ignored) return;
  if (e.button == PointerButton::Left) ++presses_;
  std::erase_if(earlier_, [&](auto& t) { return e.pressTime - t.time >= kOneTouch; });
  const f32 near = feelOf(e.pointer).doubleClickRadius;
  earlier_.push_back({handOf(e.pointer), e.pressTime, e.position, std::make_shared<Surroundings>(e.position, near)});
  SceneObject* over = e.over.get();
  e.onWorld = !over;
  tell(handlerOf(over, Handles::Within), Handles::Within, "onPressWithin", [](auto& t) { t.onPressWithin(); });
  select(handlerOf(over, Handles::Select));
  SceneObject* target = handlerOf(over, Handles::Press);
  s.clickable = handlerOf(over, Handles::Click);
  e.pressed = target ? target : s.clickable.get();
  e.dragged = handlerOf(over, Handles::Drag);
  tell(target, Handles::Press, "onPointerDown", [&](auto& t) { t.onPointerDown(e); });
}

void Pointers::forget(const PointerEvent& e) {
  std::erase_if(earlier_, [&](auto& t) { return t.hand == handOf(e.pointer) && t.time == e.pressTime; });
}
void Pointers::drag(PointerEvent& e) {
  if (distance(e.position, e.pressPosition) > feelOf(e.pointer).doubleClickRadius) forget(e);
  if (!e.dragged) return;
  if (!e.dragging) {
    if (distance(e.position, e.pressPosition) < feelOf(e.pointer).dragStart) return;
    SceneObject* by = dragger(e.dragged.get(), e);
    if (!by) return;
    e.dragged = by;
    e.dragging = true;
    forget(e);                                  // whoever flicks through a list does it again and again
    if (e.pressed && e.pressed != e.dragged) {  // the press is over: a list that scrolls does not click its rows
      tell(e.pressed.get(), Handles::Press, "onPointerUp", [&](auto& t) { t.onPointerUp(e); });
      e.pressed = {};
    }
    tell(e.dragged.get(), Handles::Drag, "onBeginDrag", [&](auto& t) { t.onBeginDrag(e); });
  }
  tell(e.dragged.get(), Handles::Drag, "onDrag", [&](auto& t) { t.onDrag(e); });
}

void Pointers::release(State& s, bool cancelled) {
  PointerEvent& e = s.event;
  e.cancelled |= cancelled;
  SceneObject* over = e.cancelled ? nullptr : e.over.get();
  tell(e.pressed.get(), Handles::Press, "onPointerUp", [&](auto& t) { t.onPointerUp(e); });
  SceneObject* clicked = handlerOf(over, Handles::Click);
  if (clicked && !e.dragging && s.clickable == clicked) {
    LastClick& last = clicks_[handOf(e.pointer)];
    const bool again = last.on == clicked && Time::unscaledNow() - last.time < kDoubleClick &&
                       distance(e.position, last.place) < feelOf(e.pointer).doubleClickRadius;
    last = {Time::unscaledNow(), e.position, clicked, again ? last.count + 1 : 1};
    e.clicks = last.count;
    tell(clicked, Handles::Click, "onPointerClick", [&](auto& t) { t.onPointerClick(e); });
    last.count = e.clicks;
  }
  if (e.dragging) {
    tell(handlerOf(over, Handles::Drop), Handles::Drop, "onDrop", [&](auto& t) { t.onDrop(e); });
    tell(e.dragged.get(), Handles::Drag, "onEndDrag", [&](auto& t) { t.onEndDrag(e); });
  }
  e.pressed = e.dragged = {};
  e.dragging = s.ignored = false;
  e.clicks = 0;
}

void Pointers::endDrag(const SceneObject* o) {
  for (auto& s : states_) {
    if (!s.event.dragging || s.event.dragged != o) continue;
    tell(s.event.dragged.get(), Handles::Drag, "onEndDrag", [&](auto& t) { t.onEndDrag(s.event); });
    s.event.dragged = {};
    s.event.dragging = false;
  }
}
