// One frame, in its fixed order. Subsystems take their place by subscribing to a moment:
//   the<Frame>().at(Moment::Animation).on(this, &Animators::advance);
#pragma once
#include "engine/core/signal.h"

enum class Moment : u8 {
  Inbox,       // posted actions have run: packets, finished loads
  FixedStep,   // every 0.02 s of game time; before the hooks
  Pointer,     // input: interface first, then colliders
  Animation,   // after frame hooks and next-frame routines
  Layout,      // after late-frame hooks
  EndOfFrame,  // before the routines that wait for it: followers, the asset queue
  Draw,
  Count
};

class Frame : public Thing {
 public:
  Signal<>& at(Moment m) { return moments_[size_t(m)]; }
  void run(f64 seconds);
  bool halfway() const { return halfway_; }  // a scene is being made: the next run goes on with this frame
  void quit() { quitting_ = true; }
  bool quitting() const { return quitting_; }

 private:
  void raise(Moment);
  std::array<Signal<>, size_t(Moment::Count)> moments_;
  f64 fixedDebt_ = 0;
  bool quitting_ = false, halfway_ = false;
};
