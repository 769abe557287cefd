// What is left to chance, where nobody's secret depends on it. Tests set the source's seed.
#pragma once
#include <random>

#include "engine/core/client.h"

struct Chance {  // the<Chance>()
  std::mt19937 source{std::random_device{}()};

  i32 below(i32 count) { return count > 1 ? i32(source() % u32(count)) : 0; }
  f32 between(f32 low, f32 high) { return low + (high - low) * f32(source() >> 8) / f32(1 << 24); }
};
