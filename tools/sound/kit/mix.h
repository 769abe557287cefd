// Where the sources of a clip come together: left and right, once through or as a loop.
#pragma once
#include "kit/wave.h"

struct Place {
  f64 at = 0;    // seconds
  f64 gain = 1;  // within the clip
  f64 pan = 0;   // -1 left, 1 right
};

struct Mix {
  explicit Mix(f64 loopSeconds = 0) : left(samplesIn(loopSeconds)), right(left.size()), loop(loopSeconds > 0) {}
  void add(const Wave&, const Place& = {});                       // in a loop, what passes the end goes on at the beginning
  void room(f64 ring, f64 share, f64 size = 1, f64 dark = 0.35);  // seconds until it has died away
  Wave mono() const;

  Wave left, right;
  bool loop;
};
