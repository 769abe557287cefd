#include "clips/clip.h"
using namespace Note;

static const Curve kParchment{{0, 300}, {0.08, 1600}, {0.16, 100}};

Clips interfaceClips() {
  return {
      {"iButtonClick", -32, 0.12,
       [](Take& t) {
         t.hit(plank, {520, 0.5, 0.5}, {0, 0.7});
         t.hit(plank, {1500, 0.25, 0.6}, {0.002, 0.8});
         t.cloth({0, 0.12}, 0.06);
       }},
      {"iButtonError", -29, 0.12,
       [](Take& t) {
         t.hit(plank, {311, 0.4, 0.8});
         t.thud(120, {0, 0.4});
         t.hit(plank, {262, 0.4, 0.8}, {0.1, 0.8});
         t.thud(120, {0.1, 0.4});
       }},
      {"iButtonMove", -37, 0.1,
       [](Take& t) {
         t.cloth({}, 0.1);
         t.hit(plank, {640, 0.9, 0.5}, {0.085, 0.5});
       }},
      {"iCreateWindow", -33, 0.15,
       [](Take& t) {
         t.grains(0.1, {{0, 600}, {0.05, 1500}, {0.1, 100}}, {1400, 6500, 3, 3}, {0, 0.5});
         t.cloth({0, 0.8}, 0.12);
         t.hit(plank, {330, 1.6, 0.8}, {0.08, 0.9});
         t.hit(brass, {A5, 0.6, 0.04}, {0.085, 0.16});  // a clasp
       }},
      {"iFLogInAlert", -25, 0.5,
       [](Take& t) {
         t.hit(bowl, {D5, 0.5, 0.14, 0.1}, {0, 1, -0.1});
         t.hit(bowl, {A5, 0.5, 0.16, 0.1}, {0.16, 0.8, 0.1});
         t.hit(plank, {D4, 2}, {0, 0.25});
       }},
      {"iFMailAlert", -26, 0.4,
       [](Take& t) {
         t.grains(0.16, kParchment, {1200, 6000, 3, 3}, {0, 0.45});
         t.hit(brass, {E6, 0.8, 0.1}, {0.15, 0.8});
         t.hit(bowl, {A5, 0.6, 0.12}, {0.15, 0.5});
       }},
      {"iFMSGAlert", -25, 0.3,
       [](Take& t) {
         t.hit(bar, {A4, 0.5, 1.1}, {0, 0.9});
         t.hit(bar, {D5, 0.5, 1.2}, {0.12, 1});
         t.hit(plank, {900, 0.5}, {0.12, 0.2});
       }},
      {"iWhisper", -29, 0.4,
       [](Take& t) {
         t.swish(0.3, {{0, 1700}, {0.15, 3300}, {0.3, 2100}}, 1.1, {{0, 0}, {0.1, 1}, {0.3, 0}}, {0, 0.45}, 0.5);
         t.hit(glass, {E6, 0.9, 0.3}, {0.14, 0.6});
         t.hit(bar, {A5, 1}, {0.14, 0.3});
       }},
      {"iDuelWindow", -26, 0.4,
       [](Take& t) {  // a blade is drawn
         t.scrape(steel, 830, 0.34, {{0, 260}, {0.34, 1900}}, {0, 0.8}, 0.12);
         t.hit(steel, {1180, 0.2, 0.5}, {0.33, 0.5});
         t.cloth({0, 0.3}, 0.2);
       }},
      {"iRepair", -25, 0.3,
       [](Take& t) {  // a hammer, lighter each time
         for (f64 at : {0., 0.19, 0.34}) {
           t.hit(steel, {t.r.between(1020, 1090), 0.3, 0.12}, {at, 0.7 - at * 0.7});
           t.hit(stone, {360, 1}, {at, 1 - at});
           t.thud(120, {at, 0.5});
         }
       }},
      {"Logo", -25, 1.6,
       [](Take& t) {
         t.pluck(D3, 3, {0, 0.7});
         t.pluck(A3, 3, {0.03, 0.5});
         t.add(windHarp(D4, 2.6, t.r), {0, 0.25});
         t.ring(bowl, 0.3, 0.8, {0.25, 0.6});
       }},
  };
}
