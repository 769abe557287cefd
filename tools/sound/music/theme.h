// Music as data: scale, chords, tunes and a form. The code finds the inner voices and plays.
#pragma once
#include "engine/core/types.h"

enum class Player { Lute, Harp, Dulcimer, Flute, Viol, Horn, Bowl, Glass, Pad };

struct Section {
  // One a bar: the triad on that degree; with "o" the open ring: root, fifth and ninth.
  const char* chords;
  // Scale degrees: 8 is an octave up, 0 a step below; ":2" lasts two beats; "." rests; "|" closes a bar.
  const char* tune;
};

struct Part {
  Player player;
  f64 gain;
};
struct Theme {
  const char* name;
  f64 level;  // LUFS
  f64 beatsAMinute;
  int beats;  // a bar
  int tonic;  // MIDI note of degree 1 in the tune
  std::vector<int> scale;
  Part tune, answer;  // take turns
  Part chords, bass;
  f64 pad, drums;  // gains
  // One letter an eighth.
  std::vector<const char*> broken;  // inner voice 0 to 3
  const char* bassBeat;             // r root, f fifth
  const char* drumBeat;             // D deep, t tap, k rim, s brush
  f64 room, roomShare;
  // Sections with those who play: m tune, h broken chords, b bass, p pad, d drums. A number: bars of silence.
  const char* form;
  std::map<char, Section> sections;
};
const std::vector<Theme>& themes();
