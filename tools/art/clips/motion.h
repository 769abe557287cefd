// Motions as curves, read from a text:
//   clip NAME SECONDS [loop | once] [wind SPEED] [like NAME] [legs NAME] [carry NAME] [MARK TIME]…
//   CHANNEL VALUE | CHANNEL TIME:VALUE… [half]      several in a line, with ; between them
//   carry NAME, then constant channels that are added
// Time runs from 0 to 1. "half": the right side does the same half a cycle later. "legs": hips and feet of another one.
// Channels, in degrees and units: h hips, c chest, n head, each with p forwards, w to the left, r lean to the left; hx hy hz move
// the hips. Arms l, r or b for both: a forwards and up from hanging, s away from the body, e elbow, w wrist (minus: the weapon
// turns into the line of the arm), r roll, c collar. Feet lf, rf, bf: x y z from where they stand, p toes down, w turned to the
// left. wa wings, folded below 0. grip: how far below the right hand the left one grips the weapon; 0: it does not.
#pragma once
#include "kit/math.h"

struct Track {
  std::vector<vec2> keys;  // time, value
  f32 at(f32 time, bool loop) const;
};

struct Motion {
  std::string name;
  f32 seconds = 1, wind = 0;
  bool loop = false;
  std::map<std::string, Track, std::less<>> tracks;
  std::map<std::string, f32, std::less<>> carried;
  std::vector<std::pair<std::string, f32>> marks;
  f32 operator()(sv channel, f32 time) const;
};

std::vector<Motion> readMotions(sv text);  // throws with the line
