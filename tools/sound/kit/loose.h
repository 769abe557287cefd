// What has no body of its own: air, grains, water, fire.
#pragma once
#include "kit/wave.h"

enum class Noise { White, Pink, Brown };
Wave noise(Noise, f64 seconds, Random&);

// Air around something that moves: noise through two bands at `hertz`; `rough`: how much eddies tear it.
Wave swish(f64 seconds, const Curve& hertz, f64 q, const Curve& gain, Random&, f64 rough = 0.3);

// Short decaying tones at random times: gravel, snow, leaves, rain, parchment. `spread`: how rare the loud ones are.
struct Grain {
  f64 low, high;  // hertz
  f64 q, spread = 2;
};
Wave grains(f64 seconds, const Curve& perSecond, const Grain&, Random&);
Wave bubbles(f64 seconds, const Curve& perSecond, f64 smallest, f64 largest, Random&);  // millimetres
Wave crackle(f64 seconds, f64 perSecond, Random&);                                      // burning wood, sparks
