#include "kit/struck.h"

// Bars, plates, bells and bowls ring as physics has it; plank, stone and ice are irregular on purpose.
const Matter plank{26, 0.5, 0.05, 0, 0.3, {1, 1.58, 2.41, 3.18, 4.35, 5.71, 7.9}};
const Matter bar{70, 1.1, 0.004, 0, 1, {1, 3.93, 9.24}};
const Matter steel{700, 0.35, 0.01, 3, 3, {1, 2.76, 5.40, 8.93, 13.34, 18.6}};
const Matter brass{1500, 0.9, 0.004, 1.1, 4, {0.5, 1, 1.19, 1.5, 2, 2.51, 2.66, 3.01, 4.1, 5.4}};
const Matter bowl{2200, 0.75, 0.002, 0.7, 4, {1, 2.78, 5.18, 8.16, 11.66}};
const Matter glass{420, 0.6, 0.01, 2, 2, {1, 2.32, 4.25, 6.63, 9.38}};
const Matter ice{95, 0.3, 0.08, 0, 0.5, {1, 1.37, 2.05, 2.71, 3.6, 4.4, 5.9, 7.7}};
const Matter stone{34, 0.35, 0.10, 0, 0.2, {1, 1.43, 1.91, 2.37, 3.12, 3.88, 4.9, 6.2}};
const Matter coin{520, 0.2, 0.03, 6, 1, {1, 1.73, 2.33, 3.91, 4.11}};
const Matter skin{11, 0.9, 0.01, 0, 0.5, {1, 1.594, 2.136, 2.296, 2.653, 2.918, 3.5, 4.06}};
const Matter hide{4, 0.8, 0.12, 0, 0.2, {1, 1.7, 2.6, 3.9, 6.1}};

Wave driven(const Wave& force, const Matter& m, f64 hertz, f64 ring, Random& r) {
  constexpr f64 kHighest = 17000;
  constexpr size_t kMost = 20;  // partials, each half of a double one counts
  f64 turn[kMost] = {}, decay[kMost] = {}, gain[kMost] = {}, y1[kMost] = {}, y2[kMost] = {};
  size_t n = 0;
  f64 longest = 0;
  for (f64 ratio : m.ratios)
    for (int half = 0; half < (m.beat > 0 ? 2 : 1); ++half) {
      f64 f = hertz * ratio * (1 + m.stray * r.noise());
      if (half) f += m.beat * r.between(0.5, 1.5);
      if (f > kHighest || n == kMost) continue;
      f64 seconds = std::min(2.2 * m.purity / f * ring, m.longest), radius = std::pow(10, -3 / (seconds * kRate)),
          w = kTurn * f / kRate;
      turn[n] = 2 * radius * std::cos(w), decay[n] = radius * radius;
      gain[n++] = std::pow(ratio, -m.dullness) * r.between(0.55, 1) * std::sin(w);
      longest = std::max(longest, seconds);
    }
  n = (n + 3) / 4 * 4;  // silent ones fill up: four are computed at once
  Wave out(force.size() + samplesIn(longest));
  for (size_t i = 0; i < out.size(); ++i) {
    f64 push = i < force.size() ? force[i] : 0, sum = 0;
    for (size_t k = 0; k < n; ++k) {
      f64 y = push * gain[k] + turn[k] * y1[k] - decay[k] * y2[k];
      y2[k] = y1[k], y1[k] = y;
    }
    for (size_t k = 0; k < n; k += 4) sum += (y1[k] + y1[k + 1]) + (y1[k + 2] + y1[k + 3]);
    out[i] = f32(sum);
  }
  return normal(std::move(out));
}

Wave hit(const Matter& m, const Blow& b, Random& r) {
  size_t n = std::max<size_t>(2, samplesIn(b.contact / 1000));
  Wave force(n * 3);
  for (size_t i = 0; i < force.size(); ++i) {
    f64 share = f64(i) / f64(n), push = i < n ? std::sin(kTurn / 2 * (share + 0.5 / f64(n))) : 0;
    force[i] = f32(push + b.grit * r.noise() * std::exp(-2 * share));
  }
  return driven(force, m, b.hertz, b.ring, r);
}

Wave scrape(const Matter& m, f64 hertz, f64 seconds, const Curve& slips, Random& r, f64 ring) {
  Wave force(samplesIn(seconds));
  Follow rate(slips);
  f64 next = 0;
  for (size_t i = 0; i < force.size(); ++i) {
    f64 push = 0.05 * r.noise();
    if (--next <= 0) {
      push += r.between(0.3, 1);
      next = kRate / std::max(1., rate(f64(i) / kRate)) * r.between(0.6, 1.4);
    }
    force[i] = f32(push * std::sin(kTurn / 2 * f64(i) / f64(force.size())));
  }
  return driven(force, m, hertz, ring, r);
}

Wave settling(f64 hertz, f64 seconds) {
  Wave out(samplesIn(seconds));
  f64 phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate;
    phase += kTurn * hertz * (1 + 0.9 * std::exp(-t / 0.016)) / kRate;
    out[i] = f32(std::sin(phase) * std::exp(-5.5 * t / seconds) * std::min(1., t / 0.0012));
  }
  return faded(std::move(out), 0, seconds / 4);
}
