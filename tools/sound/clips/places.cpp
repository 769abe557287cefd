// Loops. What is steady is made a little too long, and its tail folded over its head; single events wrap around by themselves.
#include "clips/clip.h"

namespace {
Wave folded(Wave w, f64 seconds) {
  size_t n = samplesIn(seconds), over = w.size() - n;
  for (size_t i = 0; i < over; ++i) {
    f64 share = kTurn / 4 * f64(i) / f64(over);
    w[i] = f32(w[i] * std::sin(share) + w[n + i] * std::cos(share));
  }
  w.resize(n);
  return w;
}
Curve gusts(f64 seconds, f64 low, f64 high, Random& r, f64 every = 2.2) {  // after one lap it begins anew
  std::vector<Curve::Point> points;
  int n = int(seconds / every);
  for (int i = 0; i < n; ++i) points.push_back({seconds * i / n, low + (high - low) * std::pow(r.unit(), 1.4)});
  for (size_t i = 0; i < 3; ++i) points.push_back({seconds + points[i].first, points[i].second});
  return Curve(std::move(points));
}

struct Scenery {  // of one loop
  Take& t;
  f64 seconds;

  void wind(f64 low, f64 high, f64 q, f64 gain, f64 still = 0.25) {
    Curve force = gusts(seconds, still, 1, t.r), hertz = force;
    for (auto& [at, f] : hertz.points) f = std::lerp(low, high, f);
    for (f64 pan : {-0.8, 0.8}) t.add(folded(swish(seconds + 2, hertz, q, force, t.r, 0.25), seconds), {0, gain, pan});
  }
  void leaves(f64 gain) {
    Curve many = gusts(seconds, 0, 1, t.r, 3);
    for (auto& [at, n] : many.points) n = 60 + 900 * n * n;
    for (f64 pan : {-0.7, 0.7}) t.add(folded(grains(seconds + 1.95, many, {1800, 8500, 3, 2.5}, t.r), seconds), {0, gain, pan});
  }
  void water(f64 perSecond, f64 smallest, f64 largest, f64 splash) {
    for (f64 pan : {-0.7, 0.7}) {
      t.add(folded(bubbles(seconds + 0.7, {{0, perSecond}}, smallest, largest, t.r), seconds), {0, 1, pan});
      Curve force = gusts(seconds, 0.6, 1, t.r, 0.5);
      t.add(folded(swish(seconds + 1, {{0, 3300}}, 0.4, force, t.r, 0.6), seconds), {0, splash, pan});
    }
  }
  void fire(f64 snaps) {
    Curve hertz = gusts(seconds, 90, 190, t.r, 0.35), force = gusts(seconds, 0.3, 1, t.r, 0.23);
    t.add(folded(swish(seconds + 1, hertz, 0.8, force, t.r, 1.3), seconds));
    for (f64 pan : {-0.5, 0.5}) {
      Curve hiss = gusts(seconds, 0.2, 0.8, t.r, 0.3);
      t.add(folded(swish(seconds + 1, {{0, 2600}}, 0.5, hiss, t.r, 1), seconds), {0, 0.16, pan});
      t.add(folded(crackle(seconds + 0.95, snaps, t.r), seconds), {0, 0.8, pan});
    }
  }
  void crickets(f64 gain) {
    constexpr f64 kChirp = 0.018, kApart = 0.034;
    for (int who = 0; who < 3; ++who) {
      f64 hertz = t.r.between(3900, 4700), pan = t.r.between(-0.9, 0.9);
      int times = int(seconds / t.r.between(0.55, 0.8));
      for (int k = 0; k < times; ++k) {
        if (std::sin(k * 0.31 + who * 2) < -0.2) continue;  // it rests
        for (int chirp = 0; chirp < 3; ++chirp) {
          Place p{seconds * k / times + kApart * chirp + 0.01 * t.r.unit(), gain * (0.6 + 0.2 * chirp) * t.r.between(0.7, 1),
                  pan};
          t.swish(kChirp, {{0, hertz}}, 14, {{0, 0}, {kChirp / 3, 1}, {kChirp, 0}}, p, 0);
        }
      }
    }
  }
  void birds(int many, f64 loudest) {
    while (many--) {
      Place p = anywhere(0.03, loudest);
      t.add(bird(), p);
    }
  }
  Place anywhere(f64 quietest, f64 loudest) {
    return {t.r.between(0, seconds), t.r.between(quietest, loudest), t.r.between(-0.9, 0.9)};
  }

 private:
  Wave bird() {  // whistled sweeps, no two alike, never a held tone
    Random& r = t.r;
    Wave w(samplesIn(1.1));
    f64 at = 0, base = r.between(2200, 3600);
    for (int k = 0, sweeps = 2 + int(r.between(0, 4)); k < sweeps; ++k, at += r.between(0.1, 0.22)) {
      f64 len = r.between(0.04, 0.12), from = base * r.between(0.85, 1.3), to = base * r.between(0.75, 1.4), phase = 0;
      size_t first = samplesIn(at), n = std::min(samplesIn(len), w.size() - std::min(first, w.size()));
      for (size_t i = 0; i < n; ++i) {
        f64 share = f64(i) / (len * kRate);
        phase += kTurn * (std::lerp(from, to, share) + base * 0.12 * std::sin(share * 7 + k)) / kRate;
        f64 tone = std::sin(phase) + 0.12 * std::sin(2 * phase) + 0.08 * r.noise();
        w[first + i] += f32(std::pow(std::sin(kTurn / 2 * share), 1.5) * tone);
      }
    }
    return normal(std::move(w));
  }
};

Clip place(std::string name, f64 level, f64 room, f64 seconds, void (*make)(Scenery&, Take&)) {
  return {std::move(name), level, room,
          [=](Take& t) {
            Scenery s{t, seconds};
            make(s, t);
          },
          seconds};
}
}  // namespace

Clips placeClips() {
  return {
      place("Ambience/Town", -37, 1, 30,
            [](Scenery& s, Take& t) {
              s.wind(260, 620, 0.8, 0.5);
              s.leaves(0.25);
              s.birds(6, 0.09);
              for (int i = 0; i < 2; ++i)
                t.scrape(plank, 310, 0.5, {{0, 50}, {0.5, 130}}, {t.r.between(3, 27), 0.04, i - 0.4});  // a shop sign
              for (int i = 0; i < 4; ++i) t.hit(steel, {1050, 0.4, 0.1}, {11 + 0.42 * i, 0.025, 0.8});  // a far smithy
            }),
      place("Ambience/Field", -37, 1, 30,
            [](Scenery& s, Take&) {
              s.wind(300, 900, 0.7, 0.6);
              s.leaves(0.3);
              s.crickets(0.05);
              s.birds(7, 0.1);
            }),
      place("Ambience/FieldWild", -38, 1.6, 24,
            [](Scenery& s, Take& t) {
              s.wind(140, 480, 1.6, 0.8, 0.1);
              s.wind(700, 1500, 1.2, 0.12, 0.1);
              for (int i = 0; i < 4; ++i) {  // twigs
                f64 hertz = t.r.between(300, 700);
                t.hit(plank, {hertz, 0.5, 0.8}, s.anywhere(0.04, 0.1));
              }
              t.add(voice(1.1, {{0, 260}, {0.5, 300}, {1.1, 240}}, {{0, 0}, {0.3, 1}, {1.1, 0}}, {1.1, 0.1, 0.5, {{0, 0}}}, t.r),
                    {9, 0.05, -0.8});
            }),
      place("Ambience/Vault", -38, 3, 30,
            [](Scenery& s, Take& t) {
              s.wind(70, 150, 1.6, 1, 0.4);
              s.wind(420, 900, 3, 0.22, 0.2);
              for (int i = 0; i < 15; ++i) t.bubbles(0.02, {{0, 120}}, 1.4, 3.6, s.anywhere(0.15, 0.5));  // drops
              for (f64 hertz : {Note::D5, Note::A5, Note::E6})
                t.add(windHarp(hertz, 7, t.r), {hertz / 50, 0.05, hertz / 700 - 1});
              for (int i = 0; i < 3; ++i) t.grains(0.5, {{0, 60}, {0.5, 5}}, {500, 2500, 7, 3}, s.anywhere(0.1, 0.1));
            }),
      place("Ambience/Snow", -37, 0.8, 24,
            [](Scenery& s, Take&) {
              s.wind(420, 1300, 2.4, 0.7, 0.12);
              s.wind(140, 300, 0.8, 0.5);
            }),
      place("Ambience/Rain", -34, 0.3, 12,
            [](Scenery& s, Take& t) {
              for (f64 pan : {-0.8, 0.8}) {
                t.add(folded(grains(12.95, {{0, 2600}}, {1200, 8000, 2.5, 3}, t.r), 12), {0, 0.9, pan});
                t.add(folded(bubbles(12.7, {{0, 45}}, 0.6, 2.5, t.r), 12), {0, 0.35, pan});
              }
              s.wind(300, 500, 0.6, 0.25);
            }),
      place("Area/Fountain", -33, 0.4, 12,
            [](Scenery& s, Take& t) {
              s.water(500, 0.5, 5, 0.9);
              Curve force = gusts(12, 0.5, 1, t.r, 0.4);
              t.add(folded(swish(13, {{0, 330}}, 0.6, force, t.r, 1), 12), {0, 0.5});  // a low plunge
            }),
      place("Area/Stream", -34, 0.2, 12, [](Scenery& s, Take&) { s.water(150, 1.2, 9, 0.1); }),
      place("Area/Fire", -33, 0.2, 12, [](Scenery& s, Take&) { s.fire(9); }),
  };
}
