// How the player's hands move the character: taps on the ground, or a stick on the screen.
#pragma once
#include "data/timer.h"
#include "engine/ui/pointer.h"

struct Joystick : PointerTarget {  // stands where a thumb comes down; the knob follows the thumb
  Need<Rect> base, knob;
  f32 reach = 92;  // units from its middle

  Vec2 Direction() const { return _direction; }  // up to one long
  u32 handles() const override { return Press | Drag; }
  void onPointerDown(PointerEvent& e) override { base->setAt(PlaceOf(e)); }
  void onDrag(PointerEvent& e) override { Pull(e); }
  void onPointerUp(PointerEvent&) override { Release(); }
  void onDisable() override { Release(); }

 private:
  Vec2 PlaceOf(const PointerEvent&) const;  // from the middle of its area
  void Pull(const PointerEvent&);
  void Release();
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

struct MoveController : Component {
  void onFrame() override;
  void onFixedStep() override;

 private:
  struct Press {
    Vec2 at;  // pixels
    bool right = false;
    bool IsOnGround() const;  // not on the interface
  };
  static std::optional<Press> Pressed();
  static void ClickTerrain(const Press&);
  std::optional<Press> _waiting;  // since the last fixed step: it may have ended before the next one
  bool _isSeen = false;           // by a fixed step
  Timer _clickTime;
};
