// Bodies that are struck or scraped: a force drives a bank of resonators.
#pragma once
#include "kit/wave.h"

struct Matter {
  f64 purity;    // a partial at f hertz rings 2.2 * purity / f seconds
  f64 dullness;  // a partial's strength is ratio ^ -dullness
  f64 stray;     // how far each blow moves the partials
  f64 beat;      // hertz between the halves of a double partial; 0: single ones
  f64 longest;   // seconds that a partial may ring
  std::vector<f64> ratios;
};
extern const Matter plank, bar, steel, brass, bowl, glass, ice, stone, coin, skin, hide;

struct Blow {
  f64 hertz;
  f64 contact;      // milliseconds: short is hard
  f64 ring = 1;     // share of the ring that hands, straps and ground leave
  f64 grit = 0.15;  // noise in the blow
};
Wave hit(const Matter&, const Blow&, Random&);
Wave scrape(const Matter&, f64 hertz, f64 seconds, const Curve& slips, Random&,
            f64 ring = 1);  // sticks and slips, so many a second
Wave driven(const Wave& force, const Matter&, f64 hertz, f64 ring, Random&);
Wave settling(f64 hertz, f64 seconds);  // something slack: its pitch falls
