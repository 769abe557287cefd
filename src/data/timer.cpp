#include "data/timer.h"

#include "data/composite_format.h"

bool Timer::Elapsed(f64 seconds) {
  if (GetElapsed() <= seconds) return false;
  _tick = Time::wall();
  return true;
}

std::string Timer::GetConverted(u8 kind) const {
  f64 v = kind == 0 ? GetRemain() : GetElapsed();
  return formatted("{0:00}:{1:00}", std::floor(v / 60), std::floor(std::fmod(v, 60)));
}
