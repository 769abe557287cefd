// What a recipe works on: a mix, chance, and the gestures that many clips share.
#pragma once
#include "kit/instruments.h"
#include "kit/loose.h"
#include "kit/mix.h"
#include "kit/struck.h"

namespace Note {
constexpr f64 D3 = 146.83, E3 = 164.81, F3 = 174.61, A3 = 220, D4 = 293.66, E4 = 329.63, F4 = 349.23, Fs4 = 369.99, A4 = 440,
              D5 = 587.33, E5 = 659.26, Fs5 = 739.99, A5 = 880, E6 = 1318.5;
}
inline const Pluck lute{2.6, 0.9, 0.21, 3.2, 0.35};

struct Take : Mix {
  Take(f64 loopSeconds, Random& random) : Mix(loopSeconds), r(random) {}
  Random& r;

  void hit(const Matter& m, const Blow& b, const Place& p = {}) { add(::hit(m, b, r), p); }
  void scrape(const Matter& m, f64 hertz, f64 seconds, const Curve& slips, const Place& p = {}, f64 ring = 1) {
    add(::scrape(m, hertz, seconds, slips, r, ring), p);
  }
  void swish(f64 seconds, const Curve& hertz, f64 q, const Curve& gain, const Place& p = {}, f64 rough = 0.3) {
    add(::swish(seconds, hertz, q, gain, r, rough), p);
  }
  void grains(f64 seconds, const Curve& perSecond, const Grain& g, const Place& p = {}) {
    add(::grains(seconds, perSecond, g, r), p);
  }
  void bubbles(f64 seconds, const Curve& perSecond, f64 smallest, f64 largest, const Place& p = {}) {
    add(::bubbles(seconds, perSecond, smallest, largest, r), p);
  }
  void pluck(f64 hertz, f64 seconds, const Place& p, const Pluck& how = lute) { add(plucked(hertz, seconds, how, r), p); }
  void bow(f64 hertz, f64 seconds, f64 force, const Place& p) { add(bowed(hertz, seconds, force, r), p); }
  void blow(f64 hertz, f64 seconds, f64 breath, const Place& p, f64 scoop = 0.03) {
    add(horn(hertz, seconds, breath, r, scoop), p);
  }

  void cloth(const Place&, f64 seconds = 0.09);
  void blade(f64 seconds, f64 low, f64 top, const Place&, f64 q = 1.3);  // something that cuts the air
  void thud(f64 hertz, const Place&);                                    // a blow on something soft
  void drum(f64 hertz, const Place&, f64 ring = 1);
  void gravel(f64 seconds, const Place&, f64 low = 500, f64 high = 3600);
  void ring(const Matter&, f64 apart, f64 ring, const Place&);  // D A E: the open ring, which never closes

  struct Pieces {
    int count;
    f64 within;  // seconds, most of them early
    f64 low = 3400, high = 5600, ring = 0.3;
  };
  void pieces(const Matter&, const Pieces&, const Place&);  // coins, splinters, rings of mail
};
