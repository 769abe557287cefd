#include "kit/instruments.h"

#include "kit/loose.h"
#include "kit/struck.h"

static Wave inWood(Wave w, f64 size, f64 share) {  // through the body of an instrument
  static const f64 hertz[] = {104, 207, 388, 545, 870, 1400}, gain[] = {1, 0.9, 0.6, 0.5, 0.35, 0.25};
  Filter body[6], smooth(9500, 0.6);
  for (int k = 0; k < 6; ++k) body[k].tune(hertz[k] / size, 7);
  for (f32& x : w) {
    f64 sum = 0;
    for (int k = 0; k < 6; ++k) body[k].run(x), sum += body[k].band * gain[k];
    smooth.run(x * (1 - share) + sum / 3 * share);
    x = f32(smooth.low);
  }
  return normal(std::move(w));
}

Wave plucked(f64 hertz, f64 seconds, const Pluck& s, Random& r) {
  Wave out(samplesIn(seconds));
  for (int plane = 0; plane < 2; ++plane) {  // the string swings in two planes that differ a little
    f64 f = hertz * (plane ? 1.0005 : 0.9998), ring = s.ring * std::pow(220 / hertz, 0.35) * (plane ? 0.5 : 1),
        soft = 0.5 * (1 - s.brightness);
    f64 period = kRate / f - soft, keep = std::pow(10, -3 / (f * ring)), slow = std::exp(-kTurn * s.touch * 1000 / kRate);
    size_t n = size_t(period - 0.3);
    f64 rest = period - f64(n), allPass = (1 - rest) / (1 + rest);

    std::vector<f64> line(n);
    f64 y1 = 0, y2 = 0;
    for (int lap = 0; lap < 2; ++lap)
      for (size_t i = 0; i < n; ++i) {
        f64 share = f64(i) / (f64(n) * 0.18), x = (share < 1 ? 1 - share : 0) + (lap ? s.grit * r.noise() : 0);
        y1 = (1 - slow) * x + slow * y1, y2 = (1 - slow) * y1 + slow * y2, line[i] = y2;
      }
    auto wave = line;  // what runs the other way meets it: partials with a knot at the finger are missing
    size_t back = std::max<size_t>(1, size_t(f64(n) * s.place));
    for (size_t i = 0; i < n; ++i) line[i] -= wave[(i + n - back) % n];
    f64 mean = std::accumulate(line.begin(), line.end(), 0.) / f64(n);
    for (f64& x : line) x -= mean;

    f64 last = 0, in = 0, passed = 0;
    f32 gain = plane ? 0.5f : 1;
    for (size_t i = 0, k = 0; i < out.size(); ++i, k = k + 1 == n ? 0 : k + 1) {
      f64 x = line[k], damped = (1 - soft) * x + soft * last;
      last = x;
      passed = allPass * (damped - passed) + in, in = damped;
      line[k] = keep * passed;
      out[i] += f32(x) * gain;
    }
  }
  return faded(inWood(std::move(out), 1, 0.55), 0.0005, std::min(0.1, seconds / 4));
}

Wave bowed(f64 hertz, f64 seconds, f64 force, Random& r) {  // two delay lines meet at the bow, which sticks and slips
  constexpr size_t kLine = 4096, kMask = kLine - 1;
  constexpr f64 kSoft = 0.52, kBow = 0.13;
  f64 period = kRate / hertz - kSoft / (1 - kSoft) + 0.1, damped = 0, sway = 0;
  std::vector<f64> nut(kLine), bridge(kLine);
  Wave out(samplesIn(seconds));
  auto read = [](const std::vector<f64>& line, size_t now, f64 back) {
    f64 at = f64(now + kLine) - back;
    size_t k = size_t(at);
    return std::lerp(line[k & kMask], line[(k + 1) & kMask], at - f64(k));
  };
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate, speed = std::min({1., t / 0.16, (seconds - t) / 0.25});
    sway += kTurn * (4.7 + 0.4 * std::sin(t)) / kRate;
    f64 length = period * (1 + 0.0022 * std::sin(sway) * std::clamp(t - 0.4, 0., 1.));
    f64 fromBridge = read(bridge, i, length * kBow), fromNut = read(nut, i, length * (1 - kBow));
    damped = (1 - kSoft) * fromBridge + kSoft * damped;
    f64 left = -0.97 * damped, right = -fromNut;
    f64 slip = speed * (0.16 + 0.1 * force) * (1 + 0.03 * r.noise()) - left - right;
    f64 grip = std::abs(slip) * (5 - 3.2 * force) + 0.75, add = slip * std::min(1., 1 / (grip * grip * grip * grip));
    nut[i & kMask] = left + add, bridge[i & kMask] = right + add;
    out[i] = f32(fromBridge);
  }
  return faded(inWood(std::move(out), 0.8, 0.6), 0.02, 0.15);
}

Wave windHarp(f64 hertz, f64 seconds, Random& r) {
  static const Matter wire{900, 0.9, 0.001, 0.4, 1.4, {1, 2.001, 3.003, 4.01, 5.02}};
  Wave wind = noise(Noise::White, seconds, r);
  for (size_t i = 0; i < wind.size(); ++i) wind[i] *= f32(std::pow(std::sin(kTurn / 2 * f64(i) / f64(wind.size())), 1.5));
  return driven(wind, wire, hertz, 1, r);
}

Wave flute(f64 hertz, f64 seconds, f64 breath, Random& r) {
  static const f64 part[] = {1, 0.42, 0.2, 0.07, 0.04, 0.02};
  Wave out(samplesIn(seconds));
  f64 phase = 0, drift = 0, sway = r.between(0, 6);
  Filter air1(hertz, 9), air2(hertz * 2.01, 9), air3(3200, 0.8);
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate, e = std::max(0., std::min({1., t / (0.09 - 0.04 * breath), (seconds - t) / 0.12}));
    e = e * e * (3 - 2 * e);
    drift += (r.noise() * 0.02 - drift) * 0.0004;
    sway += kTurn * (4.6 + 60 * drift) / kRate;
    f64 vibrato = std::sin(sway) * std::clamp((t - 0.35) * 1.5, 0., 1.), chiff = std::exp(-t * 45);
    phase += kTurn * hertz * (1 + 0.0022 * vibrato + 0.5 * drift - 0.012 * std::exp(-t * 30)) / kRate;
    Partials tone(phase);
    f64 y = 0, strength = e, step = std::sqrt(e), w = r.noise();  // higher partials need more breath
    for (int k = 0; k < 6; ++k, strength *= step)
      y += part[k] * strength * (1 + 0.12 * vibrato * (k + 1) + (k == 1 ? 1.5 * chiff : 0)) * tone.next();
    air1.run(w), air2.run(w), air3.run(w);
    out[i] = f32(y + e * (0.035 * air1.band + 0.03 * air2.band + (0.03 + 0.3 * chiff) * air3.band));
  }
  return normal(std::move(out));
}

Wave horn(f64 hertz, f64 seconds, f64 breath, Random& r,
          f64 scoop) {  // partial k grows as breath ^ (1 + 0.4 k): louder is brighter
  std::vector<f64> part;
  for (int k = 1; k <= 24 && hertz * k < 9000; ++k) part.push_back(std::pow(k, -0.35) / (1 + std::pow(hertz * k / 1700, 2.5)));
  Wave out(samplesIn(seconds));
  f64 phase = 0, lip = 0, first = 0, step = 0;
  Filter bell(620, 0.8);
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate,
        e = std::max(0., std::min({1., t / 0.11, (seconds - t) / 0.3}) * (0.82 + 0.18 * std::min(1., t * 1.3)));
    if (i % kRetune == 0) {
      f64 strength = e * (0.62 + 0.38 * breath);
      step = std::pow(strength, 0.4), first = strength * step;
    }
    lip += (r.noise() - lip) * 0.003;
    phase += kTurn * hertz * (1 - scoop * std::exp(-t * 14) + 0.012 * lip + 0.0015 * std::sin(t * 29) * std::min(1., t)) / kRate;
    Partials tone(phase);
    f64 y = 0, strength = first;
    for (f64 p : part) y += strength * p * tone.next(), strength *= step;
    bell.run(y + 0.12 * e * r.noise());
    out[i] = f32(0.6 * bell.band + 0.4 * bell.low + 0.12 * y);
  }
  return normal(std::move(out));
}

Wave voice(f64 seconds, const Curve& hertz, const Curve& gain, const Throat& throat, Random& r) {
  static const f64 uh[] = {560, 1180, 2400, 3400}, ah[] = {760, 1240, 2550, 3500}, q[] = {6, 9, 12, 12},
                   strength[] = {1, 0.6, 0.3, 0.15};
  Wave out(samplesIn(seconds));
  Follow f(hertz), g(gain), open(throat.open);
  Filter formants[4], soft(1700 / throat.size, 0.6);
  constexpr f64 kTrembles = 9;  // a second
  f64 phase = 0, pace = 1, pulse = 1;
  bool odd = false;
  for (size_t i = 0; i < out.size(); ++i) {
    f64 t = f64(i) / kRate;
    if (i % kRetune == 0)
      for (f64 o = open(t); int k : {0, 1, 2, 3}) formants[k].tune(std::lerp(uh[k], ah[k], o) / throat.size, q[k]);
    f64 tremble = throat.tremble * std::sin(kTurn * kTrembles * t);
    phase += f(t) * pace * (1 + 0.2 * tremble) / kRate;
    if (phase >= 1) {
      phase -= 1, odd = !odd;
      pace = 1 + throat.rough * 0.12 * r.noise();
      pulse = 1 - throat.rough * (odd ? r.between(0.2, 0.8) : r.between(0, 0.3));
    }
    f64 flow = phase < 0.6 ? std::sin(kTurn / 2 * phase / 0.6) * phase * 2 : 0;  // opens slowly, shuts fast
    soft.run((flow * pulse - 0.35) * (1 - throat.breath) + r.noise() * throat.breath * (0.35 + flow));
    f64 y = 0;
    for (int k = 0; k < 4; ++k) formants[k].run(soft.low), y += formants[k].band * strength[k];
    out[i] = f32(y * g(t) * (1 + tremble));
  }
  return between(std::move(out), 55, 9000);
}
