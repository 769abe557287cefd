#include "music/harmony.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

std::vector<std::string> wordsOf(sv text) {
  auto pieces = split(text, ' ');
  return {pieces.begin(), pieces.end()};
}
static int pitchOf(const Theme& t, int degree) {
  int steps = degree - 1, octave = (steps + 70) / 7 - 10;
  return t.tonic + t.scale[size_t(steps - 7 * octave)] + 12 * octave;
}

std::vector<Sung> tuneOf(const Theme& t, const Section& s) {
  std::vector<Sung> out;
  f64 at = 0;
  int bars = 0;
  for (auto& w : wordsOf(s.tune)) {
    if (w == "|") {
      if (std::abs(at - ++bars * t.beats) > 1e-6) throw std::runtime_error(str(t.name, ": bar ", bars, " is not full"));
      continue;
    }
    size_t colon = w.find(':');
    f64 beats = colon == w.npos ? 1 : std::atof(w.c_str() + colon + 1);
    if (w[0] != '.') out.push_back({pitchOf(t, std::atoi(w.c_str())), at, beats});
    at += beats;
  }
  return out;
}
std::vector<Chord> chordsOf(const Theme& t, const Section& s) {
  std::vector<Chord> out;
  for (auto& w : wordsOf(s.chords)) {
    int degree = w[0] - '0';
    out.push_back({pitchOf(t, degree), pitchOf(t, degree + (w.back() == 'o' ? 8 : 2)), pitchOf(t, degree + 4)});
  }
  return out;
}

bool parallel(const Voices& before, const Voices& now, size_t one, size_t other) {
  int apart = (now[one] - now[other]) % 12, was = (before[one] - before[other]) % 12;
  return now[one] != before[one] && apart == was && (apart == 0 || apart == 7);
}
static f64 costOf(const Voices& v, const Chord& chord, const Voices* before) {
  constexpr int kMiddle = 60;
  f64 cost = 0.15 * std::abs(v[0] + v[1] + v[2] + v[3] - 4 * kMiddle);
  for (int tone : chord)
    if (std::ranges::none_of(v, [&](int p) { return (p - tone) % 12 == 0; })) cost += 20;
  for (size_t i = 1; i < v.size(); ++i)
    if (v[i] - v[i - 1] < 3) cost += 4;
  if (!before) return cost;
  for (size_t i = 0; i < v.size(); ++i) {
    cost += std::abs(v[i] - (*before)[i]);
    for (size_t k = 0; k < i; ++k) cost += parallel(*before, v, i, k) ? 8 : 0;
  }
  return cost;
}
Voices follow(const Chord& chord, const Voices* before) {
  constexpr int kLowest = 50, kHighest = 70;
  std::vector<int> tones;
  for (int p = kLowest; p <= kHighest; ++p)
    if (std::ranges::any_of(chord, [&](int c) { return (p - c) % 12 == 0; })) tones.push_back(p);
  Voices best{};
  f64 least = 1e9;
  size_t n = tones.size();
  for (size_t a = 0; a < n; ++a)
    for (size_t b = a + 1; b < n; ++b)
      for (size_t c = b + 1; c < n; ++c)
        for (size_t d = c + 1; d < n; ++d) {
          Voices v{tones[a], tones[b], tones[c], tones[d]};
          if (f64 cost = costOf(v, chord, before); cost < least) least = cost, best = v;
        }
  return best;
}

f64 secondsOf(const Theme& t) {
  f64 bars = 0;
  for (auto& w : wordsOf(t.form))
    bars += std::isdigit(w[0]) ? std::atoi(w.c_str()) : f64(chordsOf(t, t.sections.at(w[0])).size());
  return bars * t.beats * 60 / t.beatsAMinute;
}
