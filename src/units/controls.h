// How the player's hands move the character: presses on the ground and on foes, or a stick on the screen.
#pragma once
#include "assets/object_pool.h"
#include "data/timer.h"
#include "engine/ui/pointer.h"

struct Joystick : PointerTarget {  // stands where a thumb comes down; the knob follows the thumb
  Need<Rect> base, knob;
  f32 reach = 92;  // units from its middle

  Vec2 Direction() const { return _direction; }  // up to one long
  u32 handles() const override { return Press | Drag; }
  void onPointerDown(PointerEvent&) override;
  void onDrag(PointerEvent& e) override {
    if (_finger == e.pointer) Pull(e);
  }
  void onPointerUp(PointerEvent& e) override {
    if (_finger == e.pointer) Release();
  }
  void onDisable() override { Release(); }

 private:
  Vec2 PlaceOf(const PointerEvent&) const;  // from the middle of its area
  void Pull(const PointerEvent&);
  void Release();
  std::optional<i64> _finger;  // the one that came first: others beside it mean nothing
  Vec2 _direction;
};

struct StickController : Component {
  Ref<Joystick> _joystick;  // none on a desktop; the arrow keys steer as well

  static bool IsMoving();
  static bool IsOnScreen();  // else taps lead the character, whatever the player has chosen
  static void SetState(bool shown);
  void onCreate() override;
  void onFrame() override;
  void onDisable() override;

 private:
  void End();
  bool _isMoving = false;
};

// A press that began on the ground leads there: at once, and again and again while it is held. One that began on a foe stays
// with that foe, and the fight goes on after it. Whoever is touched behind a stall or a wall is walked to and talked to, also
// where a stick moves the character. A press that wanders off a person leads on from there.
struct MoveController : Component {
  void onCreate() override;
  void onFrame() override;
  void onFixedStep() override;

 private:
  const PointerEvent* Press() const;  // the one that counts, or none
  void WatchPinch();
  void HandleTouch(u32 unit);  // a whole click: pressed and let go there
  void Answer(const PointerEvent&, bool isHeld = false);
  void ClickTerrain(const PointerEvent&, bool isHeld);

  std::pair<i64, f64> _seen{-1, 0};  // pointer and beginning of the last press
  std::optional<Spawned> _whom;      // it is meant for; once they are gone, it means nothing more
  bool _leads = false;               // it has sent the character somewhere
  bool _isPinched = false;           // nothing counts until all fingers are lifted
  Timer _clickTime;
};
