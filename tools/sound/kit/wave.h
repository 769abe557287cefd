// Samples, chance, curves and filters: what every source is made of.
#pragma once
#include "engine/core/types.h"

constexpr f64 kRate = 48000, kTurn = 6.283185307179586;

using Wave = std::vector<f32>;  // mono; sources give a peak of 1, so gains in recipes are plain ratios
inline size_t samplesIn(f64 seconds) { return size_t(std::max(0., seconds) * kRate); }
Wave normal(Wave);  // peak 1
Wave faded(Wave, f64 in, f64 out);
Wave backwards(Wave);

// Arguments of one call are evaluated in any order, those in one pair of braces from left to right: where a recipe draws
// twice, it does so in braces or in lines of their own. The same seed then gives the same sound with every compiler.
class Random {
 public:
  explicit Random(u64 seed) : state_(seed * 0x9E3779B97F4A7C15ull | 1) {
    for (int i = 0; i < 8; ++i) unit();
  }
  f64 unit() {
    state_ ^= state_ << 13, state_ ^= state_ >> 7, state_ ^= state_ << 17;
    return f64(state_ >> 11) * 0x1p-53;
  }
  f64 noise() { return 2 * unit() - 1; }
  f64 between(f64 a, f64 b) { return a + (b - a) * unit(); }
  f64 pitch(f64 low, f64 high) { return low * std::pow(high / low, unit()); }  // every octave as likely
  f64 pause(f64 perSecond) { return -std::log(1 - unit()) / perSecond; }       // until the next of so many

 private:
  u64 state_;
};

struct Curve {  // straight lines between points of {second, value}
  using Point = std::pair<f64, f64>;
  std::vector<Point> points;
  Curve(std::initializer_list<Point> p) : points(p) {}
  explicit Curve(std::vector<Point> p) : points(std::move(p)) {}
};
class Follow {  // reads a curve from left to right
 public:
  explicit Follow(const Curve& c) : points_(c.points) {}
  f64 operator()(f64 second) {
    while (at_ + 1 < points_.size() && second >= points_[at_ + 1].first) ++at_;
    auto [t, v] = points_[at_];
    if (second <= t || at_ + 1 == points_.size()) return v;
    auto [t2, v2] = points_[at_ + 1];
    return v + (v2 - v) * (second - t) / (t2 - t);
  }

 private:
  const std::vector<Curve::Point>& points_;
  size_t at_ = 0;
};
Wave shaped(Wave, const Curve& gain);

class Filter {  // state variable: three outputs at once; `band` is q times louder at its centre
 public:
  Filter() = default;
  Filter(f64 hertz, f64 q) { tune(hertz, q); }
  void tune(f64 hertz, f64 q) {
    g_ = std::tan(kTurn / 2 * std::min(hertz / kRate, 0.45));
    k_ = 1 / q + g_;
    scale_ = 1 / (1 + g_ * k_);
  }
  void run(f64 x) {
    high = (x - k_ * a_ - b_) * scale_;
    band = g_ * high + a_, low = g_ * band + b_;
    a_ = g_ * high + band, b_ = g_ * band + low;
  }
  f64 low = 0, band = 0, high = 0;

 private:
  f64 g_ = 0, k_ = 1, scale_ = 1, a_ = 0, b_ = 0;
};
constexpr size_t kRetune = 16;          // moving filters are tuned again after so many samples
Wave between(Wave, f64 low, f64 high);  // only these frequencies

class Partials {  // sines of a tone and its multiples: next() goes one multiple up
 public:
  explicit Partials(f64 phase) : now_(std::sin(phase)), turn_(2 * std::cos(phase)) {}
  f64 next() {
    f64 s = now_;
    now_ = turn_ * now_ - before_, before_ = s;
    return s;
  }

 private:
  f64 before_ = 0, now_, turn_;
};
