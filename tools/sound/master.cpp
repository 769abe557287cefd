#include "master.h"

static void withoutRumble(Wave& w, bool loop) {
  constexpr f64 kLowest = 38;
  Filter f(kLowest, 0.7);
  if (loop)
    for (size_t i = w.size() - std::min(w.size(), samplesIn(0.5)); i < w.size(); ++i) f.run(w[i]);
  for (f32& x : w) f.run(x), x = f32(f.high);
}

static void beginAtQuietestMoment(Stereo& s) {  // there nobody hears the seam
  constexpr size_t kMoment = 4800;
  size_t best = 0;
  f64 least = 1e9;
  for (size_t i = 0; i + kMoment < s.left.size(); i += kMoment / 4) {
    f64 power = 0;
    for (size_t k = i; k < i + kMoment; k += 7) power += s.left[k] * s.left[k] + s.right[k] * s.right[k];
    if (power < least) least = power, best = i + kMoment / 2;
  }
  for (auto* w : {&s.left, &s.right}) std::ranges::rotate(*w, w->begin() + i64(best));
}

static void cutEnds(Wave& w, f64 longest) {
  constexpr f32 kAudible = 0.0025f;
  f32 top = 0;
  for (f32 x : w) top = std::max(top, std::abs(x));
  size_t n = w.size();
  while (n > 1 && std::abs(w[n - 1]) < top * kAudible) --n;
  n = std::min(w.size(), n + samplesIn(0.005));
  if (longest > 0) n = std::min(n, samplesIn(longest));
  w.resize(n);
  w = faded(std::move(w), 0.0004, std::min(0.06, f64(n) / kRate / 4));
}

static void setLevel(Stereo& s, const Clip& c) {
  for (int pass = 0; pass < 4; ++pass) {  // the soft ceiling changes the level a little, so again
    f64 off = c.level - (c.loop > 0 ? wholeLoudness(s) : loudest(s));
    if (std::abs(off) < 0.1) return;
    f64 gain = std::pow(10, off / 20);
    for (auto* w : {&s.left, &s.right})
      for (f32& x : *w) {
        constexpr f64 kKnee = 0.35, kTop = 0.56;  // -9 and -5 dB: several sound together
        f64 y = x * gain, over = (std::abs(y) - kKnee) / (kTop - kKnee);
        x = f32(over < 0 ? y : std::copysign(kKnee + (kTop - kKnee) * std::tanh(over), y));
      }
  }
}

Stereo make(const Clip& c) {
  u64 seed = 7;
  for (char letter : c.name) seed = seed * 131 + u64(letter);
  Random r(seed);
  Take t(c.loop, r);
  c.make(t);
  bool loop = c.loop > 0;
  if (c.room > 0) t.room(c.room, loop ? 0.35 : 0.3, c.room < 0.5 ? 0.35 : 0.8);
  Stereo s = loop ? Stereo{std::move(t.left), std::move(t.right)} : Stereo{t.mono(), {}};
  for (auto* w : {&s.left, &s.right}) withoutRumble(*w, loop);
  if (!loop) cutEnds(s.left, c.longest);
  else if (c.room > 0) beginAtQuietestMoment(s);  // music begins and ends in silence
  setLevel(s, c);
  return s;
}
