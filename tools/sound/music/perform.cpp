/*
 * Turns each theme into a clip whose callback plays the theme's form into a Take. The form is read
 * word by word, and a running time in seconds moves on by a bar for each chord or bar of silence.
 * Notes become waves in one function that picks the instrument, and are then added to the Take at
 * their time and gain. The broken chords and the pad share four inner voices, which are led from
 * one chord to the next.
 */
#include "clips/clip.h"
#include "music/harmony.h"

namespace {
Wave play(Player p, int pitch, f64 seconds, f64 touch, Random& r) {  // harder is brighter, not only louder
  // Equal temperament from 69 at 440 Hz: pitch 81 gives 880, pitch 57 gives 220.
  f64 f = 440 * std::pow(2, (pitch - 69) / 12.);
  switch (p) {
    case Player::Lute: return plucked(f, std::max(seconds, 1.8), {2.6, 0.93 + 0.04 * touch, 0.21, 4 + 6 * touch, 0.4}, r);
    case Player::Harp: return plucked(f, std::max(seconds, 2.8), {4.2, 0.93, 0.42, 2 + 4 * touch, 0.2}, r);
    case Player::Dulcimer: {  // two strings, struck with a little hammer
      Mix m;
      for (f64 off : {0.9992, 1.0008}) m.add(plucked(f * off, std::max(seconds, 1.8), {2.8, 0.98, 0.13, 5 + 8 * touch, 0.12}, r));
      m.add(hit(plank, {700, 1, 0.5}, r), {0, 0.12 * touch});
      return normal(m.mono());
    }
    case Player::Flute: return flute(f, seconds + 0.06, touch, r);
    case Player::Viol: return bowed(f, seconds + 0.15, 0.3 + 0.5 * touch, r);
    case Player::Horn: return horn(f, seconds + 0.05, 0.3 + 0.6 * touch, r, 0.012);
    case Player::Bowl: return hit(bowl, {f, 2.6 - 1.4 * touch, 0.5, 0.04}, r);
    case Player::Glass: return hit(glass, {f * 2, 1.2, 2, 0.04}, r);
    case Player::Pad: return windHarp(f, seconds + 1.5, r);
  }
  return {};
}

// Good for one run: the time, the count of tunes and the inner voices only move forward and are
// not reset.
class Performance {
 public:
  Performance(const Theme& theme, Take& take) : th(theme), t(take), beat(60 / theme.beatsAMinute), bar(beat * theme.beats) {}

  void whole() {
    for (auto& w : wordsOf(th.form)) {
      if (std::isdigit(w[0])) {
        now += std::atoi(w.c_str()) * bar;
        continue;
      }
      const Section& s = th.sections.at(w[0]);
      // The search starts at 1 because the first letter names the section, so a section called "b"
      // does not bring in the bass by itself.
      auto plays = [&](char part) { return w.find(part, 1) != w.npos; };
      if (plays('m')) tune(s);
      size_t number = 0;
      for (auto& chord : chordsOf(th, s)) {
        // Runs even when neither chords nor pad play, so that the voices still lead on from the
        // bar before when they return. Only the very first chord has no predecessor.
        inner = follow(chord, begun ? &inner : nullptr), begun = true;
        if (plays('h')) broken(number);
        if (plays('b')) bass(chord);
        if (plays('p')) pad();
        if (plays('d')) drums();
        now += bar, ++number;
      }
    }
    t.room(th.room, th.roomShare, 0.9, 0.3);
  }

 private:
  const Theme& th;
  Take& t;
  const f64 beat, bar;  // seconds
  f64 now = 0;
  int tunes = 0;
  bool begun = false;
  Voices inner{};

  f64 late() { return 0.012 + 0.009 * t.r.noise(); }  // nobody plays like a clock
  f64 eighth(int i) { return now + i * beat / 2 + late(); }

  void tune(const Section& s) {
    const Part& part = tunes++ % 2 ? th.answer : th.tune;
    int up = th.tonic < 60 && part.player != Player::Horn ? 12 : 0;
    for (auto& n : tuneOf(th, s)) {
      // The arc is 0 at the start of each four bars and peaks after two, where a note on the first
      // beat gets a touch of 0.55 + 0.35 + 0.08 = 0.98.
      f64 inBar = std::fmod(n.at, th.beats), arc = std::sin(kTurn / 2 * std::fmod(n.at / th.beats, 4) / 4);  // over four bars
      f64 touch = 0.55 + 0.35 * arc + (inBar == 0 ? 0.08 : 0), at = now + n.at * beat + late();
      t.add(play(part.player, n.pitch + up, n.beats * beat * 0.96, touch, t.r),
            {at, part.gain * (0.5 + 0.5 * touch), part.player == Player::Flute ? 0.15 : -0.15});
    }
  }
  void broken(size_t number) {
    // The step of 7 mixes the order: with three patterns after the first tune, bars 0, 1, 2 take
    // patterns 1, 2, 0. The list must not be empty.
    const char* pattern = th.broken[(number * 7 + size_t(tunes)) % th.broken.size()];
    for (int i = 0; pattern[i]; ++i) {
      if (pattern[i] == '.') continue;
      f64 touch = 0.35 + (i == 0 ? 0.2 : 0) + t.r.between(0, 0.15), at = eighth(i),
          gain = th.chords.gain * (i ? 0.8 : 1) * t.r.between(0.85, 1);
      t.add(play(th.chords.player, inner[size_t(pattern[i] - '0')], beat, touch, t.r), {at, gain, 0.35});
    }
  }
  void bass(const Chord& chord) {
    constexpr int kLowest = 38, kHighest = 45;
    // The second % keeps the remainder positive for chords below 38. Root 60 becomes 48, then
    // drops to 36 below, its fifth from 55 to 43; roots end up in 34 to 45.
    int root = kLowest + ((chord[0] - kLowest) % 12 + 12) % 12, fifth = root + (chord[2] - chord[0]) % 12;
    if (root > kHighest) root -= 12, fifth -= 12;
    sv beats = th.bassBeat;
    for (size_t i = 0; i < beats.size(); ++i) {
      if (beats[i] == '.') continue;
      // A note lasts until the next one or the end of the pattern: in "r...f..." each gets four
      // eighths, less 5 percent.
      size_t next = std::min(beats.find_first_not_of('.', i + 1), beats.size());
      f64 at = eighth(int(i)), seconds = f64(next - i) * beat / 2 * 0.95;
      t.add(play(th.bass.player, beats[i] == 'f' ? fifth : root, seconds, i ? 0.5 : 0.7, t.r),
            {at, th.bass.gain * (i ? 0.8 : 1), -0.1});
    }
  }
  void pad() {
    constexpr f64 kEarly = 0.4;  // it swells
    for (size_t i = 0; i < inner.size(); ++i)
      t.add(play(Player::Pad, inner[i], bar, 0.5, t.r), {std::max(0., now - kEarly), th.pad, 0.5 * f64(i) - 0.75});
  }
  void drums() {
    for (int i = 0; th.drumBeat[i]; ++i) {
      if (th.drumBeat[i] == '.') continue;
      f64 at = eighth(i), gain = th.drums * t.r.between(0.8, 1);
      switch (th.drumBeat[i]) {
        case 'D': t.hit(skin, {t.r.between(68, 71), 3.5, 1.2}, {at, gain, -0.1}); break;
        case 't': t.hit(skin, {t.r.between(150, 158), 1.8, 0.8}, {at, gain * 0.45, 0.2}); break;
        case 'k': t.hit(plank, {410, 0.7, 0.6}, {at, gain * 0.3, 0.25}); break;
        case 's': t.grains(0.07, {{0, 1800}, {0.07, 200}}, {2500, 8000, 3, 2}, {at, gain * 0.3, 0.3}); break;
      }
    }
  }
};
}  // namespace

Clips musicClips() {
  Clips out;
  // The callback keeps a reference to the theme, so the list behind themes() must outlive the
  // clips.
  for (const Theme& th : themes())
    out.push_back({th.name, th.level, 0, [&th](Take& t) { Performance(th, t).whole(); }, secondsOf(th)});
  return out;
}
