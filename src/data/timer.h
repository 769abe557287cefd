// Timers on the game's clock.
#pragma once
#include "engine/core/clock.h"

class Timer {
 public:
  Timer() = default;  // as if started at time 0
  explicit Timer(f64 seconds) { Set(seconds); }
  void Set(f64 seconds) {
    waitTime_ = seconds;
    tick_ = Time::now();
  }
  bool Elapsed(f64 seconds);  // true once more than that has passed, and starts again: asked regularly, an interval
  bool Elapsed() { return Elapsed(waitTime_); }
  f64 GetElapsed() const { return Time::now() - tick_; }
  f64 GetRemain() const { return waitTime_ - GetElapsed(); }  // negative once it is over
  std::string GetConverted(u8 kind) const;                    // minutes:seconds, 0 of what remains, else of what has passed

 private:
  f64 tick_ = 0, waitTime_ = 0;
};

class SimpleTimer {  // whole seconds
 public:
  void SetTime(i32 seconds) {
    time_ = seconds;
    tick_ = Time::now();
  }
  i32 GetRemainingTime() const { return std::max(saturate<i32>(time_ - std::floor(Time::now() - tick_)), 0); }

 private:
  i32 time_ = 0;
  f64 tick_ = 0;
};
