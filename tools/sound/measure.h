// What can be known about a clip without hearing it.
#pragma once
#include "kit/wave.h"

struct Stereo {
  Wave left, right;  // right is empty in mono clips
};
f64 loudest(const Stereo&, f64 seconds = 0.2);                     // LUFS of the loudest moment of that length
f64 wholeLoudness(const Stereo&);                                  // LUFS without the quiet parts
std::vector<f64> spectrum(const Wave&, size_t from, size_t size);  // power; half as many values

struct Facts {
  f64 seconds, peak;   // dBFS
  f64 loudest, whole;  // LUFS
  f64 small;           // as `loudest`, above 350 Hz: what a phone plays
  f64 centre;          // Hz, of the spectrum
  f64 tone;            // share of the energy in the strongest partial; 1: a beep
  f64 seam;            // the step at the loop point, in ordinary steps
};
Facts measure(const Stereo&);
