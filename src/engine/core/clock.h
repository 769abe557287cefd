// The clocks of the frame. A test advances them by hand.
#pragma once
#include "engine/core/types.h"

struct Clock {
  static constexpr f64 kFixedStep = 0.02;

  f64 now = 0, delta = 0;                  // game time in seconds, scaled
  f64 unscaledNow = 0, unscaledDelta = 0;  // the same without the scale
  f64 wall = 0;                            // as the clock on the wall has it: stalls count in full. For what servers time
  f64 fixedNow = 0;                        // of the fixed step that runs
  u64 fixedSteps = 0;                      // begun so far
  bool inFixedStep = false;
  f64 scale = 1;
  u64 frame = 0;

  static f64 real();  // seconds since the program started; moves within a frame
  void advance(f64 seconds);
};

// Short forms for the current Client.
namespace Time {
f64 now();
f64 delta();
f64 unscaledNow();
f64 unscaledDelta();
f64 wall();
u64 frame();
}  // namespace Time
