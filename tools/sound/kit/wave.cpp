#include "kit/wave.h"

Wave normal(Wave w) {
  f32 peak = 1e-9f;
  for (f32 x : w) peak = std::max(peak, std::abs(x));
  for (f32& x : w) x /= peak;
  return w;
}
Wave faded(Wave w, f64 in, f64 out) {
  auto rise = [](f64 share) { return f32(0.5 - 0.5 * std::cos(kTurn / 2 * share)); };
  size_t first = std::min(samplesIn(in), w.size()), last = std::min(samplesIn(out), w.size());
  for (size_t i = 0; i < first; ++i) w[i] *= rise(f64(i) / f64(first));
  for (size_t i = 1; i <= last; ++i) w[w.size() - i] *= rise(f64(i) / f64(last));
  return w;
}
Wave backwards(Wave w) {
  std::ranges::reverse(w);
  return w;
}
Wave shaped(Wave w, const Curve& gain) {
  Follow g(gain);
  for (size_t i = 0; i < w.size(); ++i) w[i] *= f32(g(f64(i) / kRate));
  return normal(std::move(w));
}
Wave between(Wave w, f64 low, f64 high) {
  Filter above(low, 0.7), below(high, 0.7);
  for (f32& x : w) above.run(x), below.run(above.high), x = f32(below.low);
  return normal(std::move(w));
}
