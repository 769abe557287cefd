#include "kit/loose.h"

#include <complex>

Wave noise(Noise kind, f64 seconds, Random& r) {
  Wave out(samplesIn(seconds));
  f64 slow = 0, middle = 0, fast = 0;
  for (f32& x : out) {
    f64 w = r.noise();
    if (kind == Noise::Pink) {
      slow = 0.99765 * slow + w * 0.099, middle = 0.963 * middle + w * 0.2965, fast = 0.57 * fast + w * 1.0527;
      w = slow + middle + fast + w * 0.1848;
    }
    if (kind == Noise::Brown) w = slow = 0.998 * slow + w * 0.06;
    x = f32(w);
  }
  return out;
}

Wave swish(f64 seconds, const Curve& hertz, f64 q, const Curve& gain, Random& r, f64 rough) {
  Wave out = noise(Noise::Pink, seconds, r);
  Follow f(hertz), g(gain);
  Filter first, second, eddies(28, 1);
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate;
    if (i % kRetune == 0) {
      f64 now = f(t);
      first.tune(now, q), second.tune(now * 1.12, q);
    }
    eddies.run(r.noise() * 12);
    first.run(out[i]), second.run(first.band / q);
    out[i] = f32(second.band / q * g(t) * std::max(0.1, 1 + rough * eddies.low * 3));
  }
  return normal(std::move(out));
}

// Calls `one` with the seconds at which the next grain, drop or bubble comes.
template <class F>
static void scatter(f64 seconds, const Curve& perSecond, Random& r, F one) {
  constexpr f64 kNone = 0.5, kLookAgain = 0.002;
  Follow rate(perSecond);
  for (f64 t = 0; t < seconds;) {
    f64 now = rate(t);
    t += now < kNone ? kLookAgain : r.pause(now);
    if (now >= kNone) one(t);
  }
}

Wave grains(f64 seconds, const Curve& perSecond, const Grain& g, Random& r) {
  Wave out(samplesIn(seconds + 0.05));
  scatter(seconds, perSecond, r, [&](f64 t) {
    f64 f = r.pitch(g.low, g.high), strength = std::pow(r.unit(), g.spread);
    if (r.unit() < 0.5) strength = -strength;
    f64 fall = kTurn / 2 * f / g.q / kRate, radius = std::exp(-fall), w = kTurn * f / kRate;
    f64 turn = 2 * radius * std::cos(w), decay = radius * radius, y2 = 0, y1 = strength * radius * std::sin(w);
    size_t from = samplesIn(t), end = std::min(out.size(), from + size_t(7 / fall));
    for (size_t i = from + 1; i < end; ++i) {
      out[i] += f32(y1);
      f64 y = turn * y1 - decay * y2;
      y2 = y1, y1 = y;
    }
  });
  return normal(std::move(out));
}

Wave bubbles(f64 seconds, const Curve& perSecond, f64 smallest, f64 largest, Random& r) {
  constexpr f64 kLongest = 0.3;
  Wave out(samplesIn(seconds + kLongest));
  scatter(seconds, perSecond, r, [&](f64 t) {  // one with a radius of r metres sings at 3 / r hertz, and rises a little
    f64 radius = r.pitch(smallest, largest) / 1000, f = 3 / radius, fall = 0.13 / radius + 0.0072 * std::pow(radius, -1.5);
    f64 strength = std::pow(radius * 300, 1.2) * std::pow(r.unit(), 2), rise = r.between(0, 0.16) * fall;
    size_t from = samplesIn(t), end = std::min(out.size(), from + samplesIn(std::min(7 / fall, kLongest)));
    using Turn = std::complex<f64>;
    Turn at = std::polar(strength, kTurn * f / kRate), step = std::polar(std::exp(-fall / kRate), kTurn * f / kRate),
         faster = std::polar(1., kTurn * f * rise / kRate / kRate);
    f64 soft = f / 1.5 / kRate;  // it begins within one and a half periods
    for (size_t i = from; i < end; ++i, at *= step, step *= faster) out[i] += f32(at.imag() * std::min(1., f64(i - from) * soft));
  });
  return normal(std::move(out));
}

Wave crackle(f64 seconds, f64 perSecond, Random& r) {
  constexpr size_t kSnap = 500;
  Wave out(samplesIn(seconds + 0.05));
  for (f64 t = 0; t < seconds; t += r.pause(perSecond)) {
    int snaps = 1 + int(5 * std::pow(r.unit(), 3));
    for (int k = 0; k < snaps; ++k) {
      f64 f = r.pitch(900, 7000), strength = std::pow(r.unit(), 5), fall = std::exp(-r.between(900, 3500) / kRate);
      size_t from = samplesIn(t + k * r.between(0.003, 0.012)), end = std::min(out.size(), from + kSnap);
      Partials tone(kTurn * f / kRate);
      for (size_t i = from; i < end; ++i, strength *= fall) out[i] += f32(strength * (tone.next() + 0.7 * r.noise()));
    }
  }
  return normal(std::move(out));
}
