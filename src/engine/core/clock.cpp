/*
 * Moves the current Client's clocks on by one frame and reads them out through Time.
 */
#include "engine/core/clock.h"

#include "engine/core/client.h"

f64 Clock::real() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<f64>(std::chrono::steady_clock::now() - start).count();
}

// At scale 0.5, a frame of 0.02 seconds moves now by 0.01 and unscaledNow and wall by 0.02. At
// scale 0 game time stands while frames still count.
void Clock::advance(f64 seconds) {
  unscaledDelta = seconds;
  unscaledNow += seconds;
  wall += seconds;
  delta = seconds * scale;
  now += delta;
  ++frame;
}

namespace Time {
f64 now() { return the<Clock>().now; }
f64 delta() { return the<Clock>().delta; }
f64 unscaledNow() { return the<Clock>().unscaledNow; }
f64 unscaledDelta() { return the<Clock>().unscaledDelta; }
f64 wall() { return the<Clock>().wall; }
u64 frame() { return the<Clock>().frame; }
}  // namespace Time
