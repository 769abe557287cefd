// Pointer events: mouse buttons and fingers reach the topmost element under them, and go up from there to the nearest
// object that handles that kind of event.
// Thumbs touch twice. For a moment after a press, another one at its place counts only for what could be pressed there before:
// not for the world behind a window that has closed, nor for a dialog that has opened or the next row that has moved up.
#pragma once
#include "engine/ui/rect.h"

class Surroundings;

enum class PointerButton : u8 { Left, Right, Middle };

struct PointerEvent {
  i64 pointer = 0;  // finger, or mouse
  PointerButton button = PointerButton::Left;
  Vec2 position, delta, pressPosition;  // units of the root canvas
  Vec2 scroll;
  int clicks = 0;            // in a click: 1, or more when they follow fast; a handler that writes 0 begins anew
  Ref<SceneObject> over;     // topmost element under the pointer
  Ref<SceneObject> pressed;  // who took the press
  Ref<SceneObject> dragged;
  bool dragging = false;
  f64 pressTime = 0;       // unscaled
  bool onWorld = false;    // the press began beside the interface
  bool joined = false;     // another finger was down meanwhile: perhaps both zoom
  bool cancelled = false;  // the system took it away, as for a call: nothing was meant

  bool isFinger() const;
  bool goesSideways() const {
    const Vec2 way = position - pressPosition;
    return std::abs(way.x) > std::abs(way.y);
  }
};

struct PointerTarget : Component {
  enum Handles : u32 { Enter = 1, Press = 2, Click = 4, Drag = 8, Drop = 16, Scroll = 32, Select = 64, Within = 128 };
  virtual u32 handles() const { return 0; }  // which of these; the rest goes on to the objects above

  virtual void onPointerEnter(PointerEvent&) {}  // Enter
  virtual void onPointerExit(PointerEvent&) {}
  virtual void onPointerDown(PointerEvent&) {}  // Press
  virtual void onPointerUp(PointerEvent&) {}
  virtual void onPointerClick(PointerEvent&) {}  // Click: pressed and released on the same object without a drag
  // Drag. A press that wanders is asked for: who refuses leaves it to those above, and if all do, it may still become a click.
  virtual bool takesDrag(const PointerEvent&) const { return true; }
  virtual void onBeginDrag(PointerEvent&) {}
  virtual void onDrag(PointerEvent&) {}
  virtual void onEndDrag(PointerEvent&) {}
  virtual void onDrop(PointerEvent&) {}    // Drop: something dragged was released over it
  virtual void onScroll(PointerEvent&) {}  // Scroll
  virtual void onSelect() {}               // Select: keyboard focus
  virtual void onDeselect() {}
  virtual void onPressWithin() {}  // Within: a press on it or on anything below, before that hears of it
};

class Pointers : public Thing {  // the<Pointers>()
 public:
  static constexpr i64 kMouse = 0;  // its left button; right and middle are 1 and 2, fingers count from kFingers
  static constexpr i64 kFingers = 16;
  static constexpr f64 kOneTouch = 0.4;  // seconds from a press: a second one may belong to it

  Pointers();
  void update();  // reads the<Input>(); by the frame at Moment::Pointer

  SceneObject* selected() const { return selected_.get(); }
  void select(SceneObject*);  // none: nothing has the focus

  SceneObject* hit(Vec2 units) const;    // topmost element there that takes pointers, or none
  Vec2 place() const { return place_; }  // of the mouse, or of the finger that came last, in units
  bool overInterface() const { return hit(place_); }
  bool overInterface(i64 pointer) const;       // or its press counts for nobody
  bool counts(Vec2 units, i64 pointer) const;  // would a press there now?
  u64 presses() const { return presses_; }     // so far that counted, of fingers and the left button
  const PointerEvent* pressOnWorld() const;    // of several the first that began beside the interface; none: nobody holds any
  void endDrag(const SceneObject*);            // as if released outside everything

 private:
  struct State {
    PointerEvent event;
    bool down = false;
    bool ignored = false;        // its press counts for nobody
    Ref<SceneObject> clickable;  // who gets the click when the release is over it, too
  };
  struct Earlier {  // a press, for those that may belong to it
    size_t hand;
    f64 time;
    Vec2 place;
    std::shared_ptr<const Surroundings> around;
  };
  struct LastClick {  // for double ones
    f64 time = -10;
    Vec2 place;
    Ref<SceneObject> on;
    int count = 0;
  };
  struct Sample {
    i64 id;
    PointerButton button;
    Vec2 position;
    bool down, cancelled;
    Vec2 scroll;
  };
  static size_t handOf(i64 pointer) { return size_t(std::min<i64>(pointer, 3)); }  // a button of the mouse, or any finger
  State& state(const Sample&);
  void advance(const Sample&);
  void enter(PointerEvent&, SceneObject* now);
  void press(State&);
  void drag(PointerEvent&);
  void forget(const PointerEvent&);  // it was no tap: the next press does not belong to it
  void release(State&, bool cancelled);
  std::deque<State> states_;
  std::array<LastClick, 4> clicks_;  // by hand
  std::vector<Earlier> earlier_;     // of the last moment
  u64 presses_ = 0;
  Ref<SceneObject> selected_;
  i64 latest_ = kMouse;
  Vec2 place_;
};
inline bool PointerEvent::isFinger() const { return pointer >= Pointers::kFingers; }
