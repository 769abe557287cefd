#include "engine/ui/control.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

COMPONENT(Control, PointerTarget, interactable, target, hoverSprite, pressedSprite, disabledSprite, disabledAlpha, pressShift)
COMPONENT(Button, Control, onClick, click)
COMPONENT(Toggle, Control, isOn, group, mark, onSprite, onValueChanged)
COMPONENT(ToggleGroup, Component, allowNone)
COMPONENT(Slider, Control, value, least, most, whole, vertical, fill, handle, onValueChanged)
COMPONENT(ScrollBar, Control, value, span, vertical, handle, onValueChanged)

// ---- Control ------------------------------------------------------------------------------------------------------
void Control::setInteractable(bool v) {
  isLocked_ = locked_;
  if (isLocked_) wanted_ = std::exchange(v, false);
  if (v == interactable) return;
  interactable = v;
  if (!v) pressed_ = false;
  show();
}
void Control::lock(const Thing& by, bool on) {
  if (!isLocked_) wanted_ = interactable;
  locked_.set(by, on);
  setInteractable(wanted_);
}
void Control::unlock() {
  locked_ = {};
  if (isLocked_) setInteractable(wanted_);
}
void Control::setDisabledAlpha(f32 a) {
  if (std::exchange(disabledAlpha, a) != a) show();
}
void Control::rest() {
  for (Key k : the<Input>().presses())
    if (k == Key::Return || k == Key::PadEnter) return;  // which is no thumb: whoever presses it again means it
  restsUntil_ = Time::unscaledNow() + Pointers::kOneTouch;
}
void Control::restSincePress() { restsUntil_ = std::max(restsUntil_, pressedAt_ + Pointers::kOneTouch); }
bool Control::rests() const { return Time::unscaledNow() < restsUntil_; }
bool Control::usable() const { return isRunning() && interactable && !rests() && CanvasGroup::interactableAt(object); }

void Control::show() {
  Image* image = target ? target.get() : object->get<Image>();
  if (image) {
    Ref<Sprite> s = !interactable ? disabledSprite : pressed_ ? pressedSprite : hovered_ ? hoverSprite : Ref<Sprite>();
    image->setOverride(s);
  }
  if (auto* g = object->get<CanvasGroup>()) g->setDim(interactable ? 1 : disabledAlpha);
  if (pressShift > 0)
    for (auto* child : object->children())
      if (Rect* r = Rect::of(child)) {
        Vec3 p = child->localPosition();  // beside the layout: only the drawing moves
        f32 y = pressed_ ? -pressShift : 0;
        if (p.y != y) child->setLocalPosition({p.x, y, p.z}), r->redraw();
      }
}
void Control::onPointerEnter(PointerEvent&) {
  hovered_ = usable();
  show();
}
void Control::onPointerExit(PointerEvent&) {
  hovered_ = false;
  show();
}
void Control::onPointerDown(PointerEvent& e) {
  e.cancelled |= rests();  // it belongs to the touch before, however late it ends
  if (locked_) pressedAt_ = Time::unscaledNow();
  pressed_ = usable();
  show();
}
void Control::onPointerUp(PointerEvent&) {
  pressed_ = false;
  show();
}
void Control::onEnable() { show(); }
void Control::onDisable() { hovered_ = pressed_ = false; }

// ---- Button, Toggle -----------------------------------------------------------------------------------------------
namespace {
struct Unfolds : Component {};  // beside a button whose next press hides what this one shows: a double click is one press
COMPONENT(Unfolds, Component)
struct LastClicked {  // the<LastClicked>(): of all buttons
  Ref<Button> button;
  f64 time = 0;  // unscaled
};
}  // namespace
void Button::click() {
  if (!usable()) return;
  auto& last = the<LastClicked>();
  const f64 now = Time::unscaledNow();
  if (last.button == this && now - last.time < Pointers::kOneTouch && object->get<Unfolds>()) return;
  last = {this, now};
  onClick.raise();
}
void Button::onPointerClick(PointerEvent& e) {
  if (e.button == PointerButton::Left) click();
}

void Toggle::set(bool on, bool tell) {
  if (on == isOn) return;
  ToggleGroup* g = group.get();
  if (g && !on && g->on == this && !g->allowNone) return;
  isOn = on;
  if (on) takeGroup(tell);
  else if (g && g->on == this) g->on = {};
  show();
  if (tell) onValueChanged.raise(on);
}
void Toggle::clear() {
  if (group && group->on == this) group->on = {};
  set(false, false);
  if (auto* colors = object->get<TextState>()) colors->Show(false);
}
void Toggle::takeGroup(bool tell) {
  if (!group) return;
  Ref<Toggle> before = std::exchange(group->on, Ref<Toggle>(this));
  if (before && before.get() != this) before->set(false, tell);
}
void Toggle::join(ToggleGroup* g) {
  if (group.get() == g) return;
  if (group && group->on == this) group->on = {};
  group = g;
  if (isOn) takeGroup(true);
}
void Toggle::onPointerClick(PointerEvent& e) {
  if (e.button == PointerButton::Left && usable()) set(!isOn);
}
void Toggle::onEnable() {
  if (auto* parent = object->parent(); parent && !group) join(parent->get<ToggleGroup>());  // what stands in one belongs to it
  if (group && isOn && !group->on) group->on = this;
  else if (group && isOn && group->on != this) isOn = false;
  Control::onEnable();
}
void Toggle::onDisable() {  // alone: the others may be without it; with its window: it is still the one
  if (group && group->on == this && group->object->activeInHierarchy()) group->on = {};
  Control::onDisable();
}
void Toggle::show() {
  Control::show();
  if (mark) mark->object->setActive(isOn);
  Image* image = target ? target.get() : object->get<Image>();
  if (image && isOn && onSprite) image->setOverride(onSprite);
}

// ---- Slider -------------------------------------------------------------------------------------------------------
static f32 alongTrack(const SceneObject* o, const PointerEvent& e, bool vertical) {
  Rect* r = Rect::of(o);
  if (!r) return 0;
  Box2 b = r->box();
  Vec2 p = r->toLocal(e.position) - b.min, size = b.size();
  return vertical ? clamp01(p.y / std::max(size.y, 1.f)) : clamp01(p.x / std::max(size.x, 1.f));
}
void Slider::set(f32 v, bool tell) {
  v = v == v ? std::clamp(v, least, std::max(least, most)) : least;
  if (whole) v = f32(roundEven(v));
  if (v == value) return;
  value = v;
  place();
  if (tell) onValueChanged.raise(v);
}
void Slider::setRange(f32 from, f32 to) {
  least = from;
  most = to;
  set(value);
  place();
}
void Slider::place() {
  f32 f = fraction();
  auto put = [&](SceneObject* o, f32 from, f32 to) {
    Rect* r = o ? Rect::of(o) : nullptr;
    if (!r) return;
    Anchor a = r->anchor;
    vertical ? (a.min.y = from, a.max.y = to) : (a.min.x = from, a.max.x = to);
    r->setAnchor(a);
  };
  put(fill.get(), 0, f);
  put(handle.get(), f, f);
}
void Slider::follow(const PointerEvent& e) {
  if (usable()) set(least + alongTrack(object, e, vertical) * (most - least));
}
// A finger may mean the list that this stands in: it sets nothing until it is lifted, or moves along.
bool Slider::takesDrag(const PointerEvent& e) const { return !e.isFinger() || e.goesSideways() != vertical; }
void Slider::onPointerDown(PointerEvent& e) {
  Control::onPointerDown(e);
  if (!e.isFinger()) follow(e);
}
void Slider::onPointerClick(PointerEvent& e) {
  if (e.isFinger()) follow(e);
}
void Slider::onDrag(PointerEvent& e) { follow(e); }
void Slider::onEnable() {
  Control::onEnable();
  place();
}

// ---- ScrollBar ----------------------------------------------------------------------------------------------------
void ScrollBar::set(f32 v, f32 s, bool tell) {
  v = clamp01(v);
  s = std::clamp(s, 0.05f, 1.f);
  if (v == value && s == span) return;
  bool moved = v != value;
  value = v;
  span = s;
  place();
  if (moved && tell) onValueChanged.raise(v);
}
void ScrollBar::place() {
  Rect* r = handle ? Rect::of(handle.get()) : nullptr;
  if (!r) return;
  f32 from = vertical ? value * (1 - span) : (1 - value) * (1 - span);
  Anchor a = r->anchor;
  vertical ? (a.min.y = from, a.max.y = from + span) : (a.min.x = from, a.max.x = from + span);
  r->setAnchor(a);
}
void ScrollBar::follow(const PointerEvent& e) {
  if (!usable()) return;
  f32 at = span < 1 ? clamp01((alongTrack(object, e, vertical) - span / 2) / (1 - span)) : 0;
  set(vertical ? at : 1 - at, span);
}
void ScrollBar::onPointerDown(PointerEvent& e) {
  Control::onPointerDown(e);
  follow(e);
}
void ScrollBar::onDrag(PointerEvent& e) { follow(e); }
void ScrollBar::onEnable() {
  Control::onEnable();
  place();
}
