// The game asks for a step every 0.4 s, always by the same name, and a clip that plays is not restarted. So a walking clip
// holds two steps and ends before the third is due.
#include "clips/clip.h"

static constexpr f64 kPair = 0.75, kStep = 0.38, kQuick = 0.19;  // seconds

template <class Foot>
static std::function<void(Take&)> leftAndRight(Foot foot) {
  return [foot](Take& t) {
    foot(t, 0., 1.);
    foot(t, 0.4, 0.8);
  };
}
static void boot(Take& t, f64 soft, Blow heel, f64 heelAt, f64 grit, f64 gritLow, Place gritPlace) {
  t.thud(soft, {0, 0.7});
  t.hit(stone, heel, {heelAt, 0.6});
  t.grains(grit, {{0, 800}, {grit, 80}}, {gritLow, 5000, 5, 3}, gritPlace);
}

Clips stepClips() {
  Clips clips{
      {"pWalkGrass", -35, 0, leftAndRight([](Take& t, f64 at, f64 gain) {
         t.thud(t.r.between(70, 85), {at, gain * 0.5});
         t.swish(0.17, {{0, 2300}, {0.07, 4300}, {0.17, 3000}}, 0.7, {{0, 0}, {0.05, 1}, {0.17, 0}}, {at, gain * 0.5}, 0.9);
         t.grains(0.13, {{0, 700}, {0.13, 80}}, {1800, 7000, 5, 3}, {at + 0.01, gain * 0.5});
       }),
       0, kPair},
      {"pWalkSoil", -35, 0, leftAndRight([](Take& t, f64 at, f64 gain) {
         t.thud(t.r.between(82, 96), {at, gain * 0.9});  // heel, then toe
         t.grains(0.06, {{0, 1400}, {0.06, 200}}, {500, 3500, 4, 3}, {at, gain * 0.5});
         t.grains(0.09, {{0, 900}, {0.09, 50}}, {700, 4200, 4, 3}, {at + 0.075, gain * 0.35});
       }),
       0, kPair},
      {"pWalkSnow", -33, 0, leftAndRight([](Take& t, f64 at, f64 gain) {
         t.thud(78, {at, gain * 0.4});
         t.grains(0.19, {{0, 900}, {0.05, 4200}, {0.1, 1300}, {0.14, 2600}, {0.19, 100}}, {900, 4300, 5, 2.5}, {at, gain});
         t.scrape(hide, t.r.between(300, 360), 0.15, {{0, 130}, {0.15, 270}}, {at + 0.03, gain * 0.3});
       }),
       0, kPair},
      {"pSwim", -29, 0.2,
       [](Take& t) {
         t.swish(0.6, {{0, 400}, {0.2, 1500}, {0.6, 600}}, 0.7, {{0, 0}, {0.15, 1}, {0.6, 0}}, {0, 0.6}, 0.9);
         t.bubbles(0.5, {{0, 60}, {0.15, 260}, {0.5, 30}}, 0.8, 6, {0.03, 1});
       },
       0, kPair},
      {"pWStep01", -33, 0.15, [](Take& t) { boot(t, 125, {690, 0.6}, 0, 0.05, 1500, {0.05, 0.25}); }, 0, kStep},
      {"pWStep02", -33, 0.15, [](Take& t) { boot(t, 118, {610, 0.7}, 0.002, 0.06, 1300, {0.045, 0.3}); }, 0, kStep},
  };
  for (int i = 1; i <= 3; ++i) {
    clips.push_back({str("pHorseStep", i), -32, 0.1,
                     [i](Take& t) {
                       t.thud(86 + 9 * i, {});
                       t.hit(bar, {430. + 70 * i, 0.6, 0.35}, {0, 0.35 - 0.05 * i});  // hollow
                       t.hit(stone, {560. - 40 * i, 0.8}, {0, 0.4});
                       t.gravel(0.08, {0.01, 0.25});
                     },
                     0, kQuick});
    clips.push_back({str("pWRun0", i), -34, 0,
                     [i](Take& t) {  // a paw: fur and claws
                       t.thud(100 + 12 * i, {});
                       t.cloth({0, 0.35}, 0.07);
                       t.pieces(bar, {3, 0.02, 1900, 3000, 0.3}, {0, 0.12});
                     },
                     0, kQuick});
  }
  return clips;
}
