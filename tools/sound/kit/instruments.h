// Strings, pipes and throats.
#pragma once
#include "kit/wave.h"

struct Pluck {
  f64 ring;        // seconds, for a string of 220 Hz
  f64 brightness;  // 0 to 1
  f64 place;       // where it is plucked, as a share of its length
  f64 touch;       // kilohertz up to which the touch is felt
  f64 grit;
};
Wave plucked(f64 hertz, f64 seconds, const Pluck&, Random&);
Wave bowed(f64 hertz, f64 seconds, f64 force, Random&);
Wave windHarp(f64 hertz, f64 seconds, Random&);
Wave flute(f64 hertz, f64 seconds, f64 breath, Random&);
Wave horn(f64 hertz, f64 seconds, f64 breath, Random&, f64 scoop = 0.03);  // scoop: how far below its note it begins

struct Throat {
  f64 size;         // 1: a man; larger is lower
  f64 rough;        // how uneven its pulses are
  f64 breath;       // share of air without voice
  Curve open;       // 0 "uh", 1 "ah"
  f64 tremble = 0;  // bleats and neighs
};
Wave voice(f64 seconds, const Curve& hertz, const Curve& gain, const Throat&, Random&);
