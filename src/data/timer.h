// Timers on the wall clock: stalls count in full.
#pragma once
#include "engine/core/clock.h"

class Timer {
 public:
  Timer() = default;  // as if started at time 0
  explicit Timer(f64 seconds) { Set(seconds); }
  void Set(f64 seconds) {
    _waitTime = seconds;
    _tick = Time::wall();
  }
  bool Elapsed(f64 seconds);  // true once more than that has passed, and starts again: asked regularly, an interval
  bool Elapsed() { return Elapsed(_waitTime); }
  f64 GetElapsed() const { return Time::wall() - _tick; }
  f64 GetRemain() const { return _waitTime - GetElapsed(); }  // negative once it is over
  std::string GetConverted(u8 kind) const;                    // minutes:seconds, 0 of what remains, else of what has passed

 private:
  f64 _tick = 0, _waitTime = 0;
};

class SimpleTimer {  // whole seconds
 public:
  void SetTime(i32 seconds) {
    _time = seconds;
    _tick = Time::wall();
  }
  i32 GetRemainingTime() const { return std::max(saturate<i32>(_time - std::floor(Time::wall() - _tick)), 0); }

 private:
  i32 _time = 0;
  f64 _tick = 0;
};
