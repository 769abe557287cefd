#include "kit/take.h"

void Take::cloth(const Place& p, f64 s) {
  swish(s, {{0, 1500}, {s * 0.6, 3200}, {s, 2000}}, 0.6, {{0, 0}, {s * 0.4, 1}, {s, 0}}, p, 0.6);
}

void Take::blade(f64 s, f64 low, f64 top, const Place& p, f64 q) {
  swish(s, {{0, low}, {s * 0.45, top}, {s, low * 1.3}}, q, {{0, 0}, {s * 0.25, 0.25}, {s * 0.45, 1}, {s * 0.65, 0.35}, {s, 0}}, p,
        0.35);
}

void Take::thud(f64 hertz, const Place& p) {
  add(settling(hertz, 14 / hertz), {p.at, p.gain * 0.5});
  hit(hide, {hertz * 3.1, 2.2, 1, 0.2}, {p.at, p.gain * 0.55});
  swish(0.08, {{0, 1500}, {0.08, 380}}, 0.6, {{0, 1}, {0.02, 0.5}, {0.08, 0}},
        {p.at, p.gain * 0.55});  // the slap that a phone can play
}

void Take::drum(f64 hertz, const Place& p, f64 ring) {
  hit(skin, {hertz, 3.2, ring, 0.2}, p);
  hit(plank, {hertz * 5, 0.8, 0.5}, {p.at, p.gain * 0.12});
}

void Take::gravel(f64 s, const Place& p, f64 low, f64 high) {
  grains(s, {{0, 700}, {s * 0.3, 220}, {s, 8}}, {low, high, 7, 3}, p);
}

void Take::ring(const Matter& m, f64 apart, f64 ring, const Place& p) {
  int i = 0;
  for (f64 note : {Note::D5, Note::A5, Note::E6}) {
    hit(m, {note, 0.5, ring, 0.1}, {p.at + apart * i, p.gain * (1 - 0.12 * i), 0.2 * (i - 1)});
    ++i;
  }
}

void Take::pieces(const Matter& m, const Pieces& what, const Place& p) {
  for (int i = 0; i < what.count; ++i) {
    Blow blow{r.pitch(what.low, what.high), 0.12, what.ring * r.between(0.4, 1)};
    Place place{p.at + what.within * std::pow(r.unit(), 1.6), p.gain * r.between(0.3, 1), r.between(-0.3, 0.3)};
    hit(m, blow, place);
  }
}
