#include "kit/mix.h"

void Mix::add(const Wave& w, const Place& p) {
  size_t from = samplesIn(p.at);
  if (!loop && left.size() < from + w.size()) left.resize(from + w.size()), right.resize(left.size());
  if (w.empty()) return;
  f32 l = f32(p.gain * std::cos((p.pan + 1) * kTurn / 8)), r = f32(p.gain * std::sin((p.pan + 1) * kTurn / 8));
  for (size_t done = 0, to = from % left.size(); done < w.size(); to = 0) {
    size_t n = std::min(w.size() - done, left.size() - to);
    for (size_t i = 0; i < n; ++i) left[to + i] += w[done + i] * l, right[to + i] += w[done + i] * r;
    done += n;
  }
}

Wave Mix::mono() const {
  Wave w(left.size());
  for (size_t i = 0; i < w.size(); ++i) w[i] = (left[i] + right[i]) * 0.7071f;
  return w;
}

namespace {
struct Line {
  std::vector<f64> samples;
  size_t at = 0;
  f64& now() { return samples[at]; }
  void next() { at = at + 1 == samples.size() ? 0 : at + 1; }
};
struct Smear {  // turns one echo into many, before the room
  std::array<Line, 4> lines;
  Smear(f64 size, int odd) {
    static constexpr int kLengths[] = {113, 199, 337, 557};
    for (int i = 0; i < 4; ++i)
      lines[size_t(i)].samples.resize(size_t(kLengths[i] * (0.5 + 0.5 * size)) + size_t(odd * (7 + 6 * i)));
  }
  f64 run(f64 x) {
    for (auto& l : lines) {
      f64 y = l.now() - 0.62 * x;
      l.now() = x + 0.62 * y;
      l.next();
      x = y;
    }
    return x;
  }
};
}  // namespace

void Mix::room(f64 ring, f64 share, f64 size, f64 dark) {
  constexpr size_t kLines = 8;
  static constexpr int kLengths[kLines] = {1423, 1777, 2137, 2633, 3089, 3559, 4027, 4591};
  std::array<Line, kLines> lines;
  std::array<f64, kLines> keep, damped{}, v;
  f64 power = 0;
  for (size_t i = 0; i < kLines; ++i) {
    lines[i].samples.resize(size_t(kLengths[i] * size));
    keep[i] = std::pow(10, -3 * f64(lines[i].samples.size()) / (kRate * ring));
    power += keep[i] * keep[i] / kLines;
  }
  if (!loop) left.resize(left.size() + samplesIn(ring * 0.8)), right.resize(left.size());
  Wave dryLeft = left, dryRight = right;
  Smear smearLeft(size, 0), smearRight(size, 1);
  f64 gain = share * std::sqrt(1 - power);

  auto run = [&](size_t i, bool heard) {
    f64 in[] = {smearLeft.run(dryLeft[i]) * 0.5, smearRight.run(dryRight[i]) * 0.5};
    for (size_t k = 0; k < kLines; ++k) damped[k] = (1 - dark) * lines[k].now() + dark * damped[k], v[k] = damped[k] * keep[k];
    if (heard) left[i] += f32(gain * (v[0] + v[2] - v[4] + v[6])), right[i] += f32(gain * (v[1] - v[3] + v[5] + v[7]));
    for (size_t half = 1; half < kLines; half *= 2)  // each line hears all others
      for (size_t k = 0; k < kLines; ++k)
        if (!(k & half)) {
          f64 a = v[k], b = v[k | half];
          v[k] = a + b, v[k | half] = a - b;
        }
    for (size_t k = 0; k < kLines; ++k) lines[k].now() = v[k] * 0.35355339 + in[k & 1], lines[k].next();
  };
  size_t n = left.size(), before = loop ? std::min(n, samplesIn(2 * ring + 0.5)) : 0;
  for (size_t i = n - before; i < n; ++i) run(i, false);  // what still rings from the lap before
  for (size_t i = 0; i < n; ++i) run(i, true);
}
