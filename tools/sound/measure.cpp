#include "measure.h"

#include <complex>

static Wave asHeard(const Wave& in) {  // K-weighting of ITU-R BS.1770 at 48 kHz
  static constexpr f64 kStages[2][5] = {
      {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585},
      {1, -2, 1, -1.99004745483398, 0.99007225036621}};
  Wave w = in;
  for (auto& k : kStages) {
    f64 x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (f32& s : w) {
      f64 y = k[0] * s + k[1] * x1 + k[2] * x2 - k[3] * y1 - k[4] * y2;
      x2 = x1, x1 = s, y2 = y1, y1 = y, s = f32(y);
    }
  }
  return w;
}
static std::vector<f64> powers(const Stereo& s, f64 window, f64 step) {
  Wave left = asHeard(s.left), right = asHeard(s.right);
  size_t n = left.size(), w = samplesIn(window);
  std::vector<f64> sum(n + w + 1), out;
  for (size_t i = 0; i < n + w; ++i) {
    f64 l = i < n ? left[i] : 0, r = i < right.size() ? right[i] : 0;
    sum[i + 1] = sum[i] + l * l + r * r;
  }
  for (size_t i = 0; i == 0 || i + w < n; i += samplesIn(step)) out.push_back((sum[i + w] - sum[i]) / f64(w) + 1e-12);
  return out;
}
static f64 lufs(f64 power) { return -0.691 + 10 * std::log10(power); }

f64 loudest(const Stereo& s, f64 seconds) { return lufs(std::ranges::max(powers(s, seconds, 0.01))); }
f64 wholeLoudness(const Stereo& s) {
  auto all = powers(s, 0.4, 0.1);
  f64 gate = 1e-7, mean = 0;
  for (int pass = 0; pass < 2; ++pass, gate = mean / 10) {
    f64 sum = 0, n = 1e-9;
    for (f64 p : all)
      if (p > gate) sum += p, ++n;
    mean = sum / n;
  }
  return lufs(mean + 1e-12);
}

std::vector<f64> spectrum(const Wave& w, size_t from, size_t n) {
  std::vector<std::complex<f64>> a(n);
  for (size_t i = 0; i < n; ++i) a[i] = (from + i < w.size() ? w[from + i] : 0) * (0.5 - 0.5 * std::cos(kTurn * f64(i) / f64(n)));
  for (size_t i = 1, j = 0; i < n; ++i) {
    size_t bit = n >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i < j) std::swap(a[i], a[j]);
  }
  for (size_t len = 2; len <= n; len <<= 1) {
    auto turn = std::polar(1., -kTurn / f64(len));
    for (size_t i = 0; i < n; i += len) {
      std::complex<f64> k = 1;
      for (size_t j = 0; j < len / 2; ++j, k *= turn) {
        auto u = a[i + j], v = a[i + j + len / 2] * k;
        a[i + j] = u + v, a[i + j + len / 2] = u - v;
      }
    }
  }
  std::vector<f64> power(n / 2);
  for (size_t i = 0; i < n / 2; ++i) power[i] = std::norm(a[i]);
  return power;
}

Facts measure(const Stereo& s) {
  Facts f{};
  f.seconds = f64(s.left.size()) / kRate;
  f32 peak = 1e-9f;
  for (auto* w : {&s.left, &s.right})
    for (f32 x : *w) peak = std::max(peak, std::abs(x));
  f.peak = 20 * std::log10(peak);
  f.loudest = loudest(s), f.whole = wholeLoudness(s);

  Stereo high = s;
  for (auto* w : {&high.left, &high.right}) {
    Filter first(350, 0.7), second(350, 0.7);
    for (f32& x : *w) first.run(x), second.run(first.high), x = f32(second.high);
  }
  f.small = loudest(high);

  constexpr size_t kSize = 8192, kBins = kSize / 2;
  std::vector<f64> sum(kBins);
  for (size_t i = 0; i == 0 || i + kBins < s.left.size(); i += kBins) {
    auto part = spectrum(s.left, i, kSize);
    for (size_t k = 0; k < kBins; ++k) sum[k] += part[k];
  }
  f64 energy = 1e-12, moment = 0, strongest = 0;
  for (size_t k = 6; k < kBins; ++k) energy += sum[k], moment += sum[k] * f64(k) * kRate / kSize;
  for (size_t k = 8; k < kBins - 2; ++k)
    strongest = std::max(strongest, sum[k - 2] + sum[k - 1] + sum[k] + sum[k + 1] + sum[k + 2]);
  f.centre = moment / energy, f.tone = strongest / energy;

  constexpr size_t kAround = 2400;
  if (size_t n = s.left.size(); n > 2 * kAround) {
    auto step = [&](size_t a, size_t b) { return f64(s.left[a]) - s.left[b]; };
    f64 steps = 1e-12;
    for (size_t i = 1; i < kAround; ++i) steps += std::pow(step(i, i - 1), 2) + std::pow(step(n - i, n - i - 1), 2);
    f.seam = std::abs(step(0, n - 1)) / std::sqrt(steps / (2 * kAround));
  }
  return f;
}
