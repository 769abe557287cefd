// From a theme's text to notes: what is sung, and how the inner voices move.
#pragma once
#include "music/theme.h"

struct Sung {
  int pitch;  // MIDI
  f64 at, beats;
};
std::vector<Sung> tuneOf(const Theme&, const Section&);  // without the rests; throws when a bar is not full

using Chord = std::vector<int>;  // pitches of root, third or ninth, fifth
std::vector<Chord> chordsOf(const Theme&, const Section&);

// Four voices below the tune: the nearest ones to those of the bar before, without parallel fifths and octaves.
using Voices = std::array<int, 4>;
Voices follow(const Chord&, const Voices* before);
bool parallel(const Voices& before, const Voices& now, size_t one, size_t other);

f64 secondsOf(const Theme&);
std::vector<std::string> wordsOf(sv);
