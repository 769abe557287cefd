// What another player asks comes in the middle of something else. So it stands where windows have no main button, the next one
// above it, or beside where there is no room, and pointers pass it by until it has been seen for half a second.
#pragma once
#include "engine/ui/graphic.h"

struct PlayerQuestion : Component {
  Ref<Image> _timeLeft;  // shortens

  // So long there is for an answer. Also when another question takes the place of the one before.
  void Begin(i32 seconds, std::function<void()> whenOver);
  void onCreate() override;
  void onEnable() override;
  void onFrame() override;
  void onDisable() override;

 private:
  bool IsCovered() const;
  void Stack();
  void LetTouch(bool);
  std::function<void()> _whenOver;
  f64 _end = 0, _duration = 1;  // wall clock: the server's
  f64 _seenFrom = 0;            // unscaled
  Vec2 _moved;                  // from its place in the HUD table
};
