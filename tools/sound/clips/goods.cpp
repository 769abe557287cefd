#include "clips/clip.h"
using namespace Note;

Clips goodsClips() {
  return {
      {"EatApple", -27, 0,
       [](Take& t) {  // three bites, each lower and softer
         for (f64 at : {0., 0.24, 0.43}) {
           t.grains(0.075, {{0, 3200}, {0.075, 500}}, {650 - 500 * at, 5200 - 5000 * at, 3.5, 4}, {at, 1 - at});
           t.hit(hide, {260, 2.5}, {at, 0.4 - at * 0.4});
         }
       }},
      {"DrinkPotion", -26, 0.15,
       [](Take& t) {
         t.hit(bar, {470, 0.8, 0.25}, {0, 0.6});  // the cork
         t.cloth({0, 0.35}, 0.05);
         for (int i = 0; i < 3; ++i) {
           t.bubbles(0.1, {{0, 90}, {0.1, 30}}, 2.6, 7, {0.17 + 0.19 * i, 1 - 0.15 * i});
           t.hit(hide, {170. + 25 * i, 7}, {0.17 + 0.19 * i, 0.5});
         }
         t.hit(glass, {1900, 0.25, 0.18}, {0.78, 0.35});  // the flask is set down
         t.hit(plank, {500, 1}, {0.78, 0.3});
       }},
      {"GetItem", -30, 0.12,
       [](Take& t) {
         t.cloth({0, 0.8}, 0.12);
         t.thud(190, {0.07, 0.8});
         t.hit(coin, {2900, 0.2, 0.07}, {0.1, 0.18});  // a buckle
         t.hit(plank, {520, 1.2, 0.6}, {0.07, 0.3});
       }},
      {"DropItem", -28, 0.2,
       [](Take& t) {
         t.thud(105, {});
         t.thud(140, {0.13, 0.4});
         t.gravel(0.1, {0, 0.3});
         t.pieces(steel, {4, 0.16, 800, 1900, 0.05}, {0, 0.18});
       }},
      {"DropZen", -27, 0.25,
       [](Take& t) {
         t.pieces(coin, {9, 0.42}, {0, 0.8});
         t.thud(210, {0, 0.5});
       }},
      {"Jewel", -27, 0.5,
       [](Take& t) {
         int i = 0;
         for (f64 f : {1760., 2637., 2349., 3520.}) {
           t.hit(glass, {f, 0.25, 0.45}, {0.055 * i, 0.9 - 0.15 * i, 0.2 * i - 0.3});
           ++i;
         }
         t.hit(ice, {2600, 0.2}, {0, 0.3});
       }},
      {"MixSuccess", -23, 0.8,
       [](Take& t) {
         t.bubbles(0.55, {{0, 20}, {0.5, 160}}, 1.5, 7, {0, 0.6});
         t.swish(0.7, {{0, 500}, {0.6, 3500}, {0.7, 3000}}, 1, {{0, 0}, {0.55, 1}, {0.7, 0}}, {0, 0.35});
         t.ring(bowl, 0.09, 0.25, {0.6, 0.9});
         t.hit(glass, {2637, 0.3, 0.5}, {0.8, 0.25});
         t.hit(skin, {D3, 4, 2}, {0.6, 0.6});
       }},
      {"MixFail01", -25, 0.3,  // above 1.5 kHz: the next one sounds with it
       [](Take& t) {
         t.hit(ice, {1900, 0.15, 1.4});
         t.pieces(glass, {12, 0.3, 2300, 6500, 0.1}, {0.01, 0.6});
       }},
      {"MixFail02", -25, 0.4,
       [](Take& t) {
         t.thud(62, {});
         t.swish(1, {{0, 1300}, {1, 350}}, 0.8, {{0, 0}, {0.06, 1}, {0.4, 0.4}, {1, 0}}, {0.03, 0.6}, 0.8);
       }},
      {"SnowMine_Attack", -25, 0.6,
       [](Take& t) {
         t.hit(ice, {1250, 0.3}, {0, 0.8});
         t.thud(130, {0, 0.6});
         t.gravel(0.25, {0.02, 0.35}, 1800, 7000);
         t.ring(bowl, 0.1, 0.14, {0.12, 0.7});
       }},
      {"SendMine_Attack", -23, 0.3,
       [](Take& t) {
         t.thud(92, {0, 0.7});
         t.hit(steel, {1900, 0.15, 0.07}, {0, 0.35});
         t.hit(stone, {430, 0.5});
         t.hit(stone, {980, 0.3}, {0.004, 0.5});
         t.gravel(0.55, {0.05, 0.5});
       }},
      {"MineFail", -24, 0.3,
       [](Take& t) {
         t.hit(stone, {300, 1.2});
         t.thud(80, {0, 0.6});
         t.gravel(0.9, {0.04, 0.7}, 300, 2600);
         for (f64 at : {0.3, 0.42, 0.5}) t.hit(plank, {t.r.between(340, 420), 1}, {at, 0.9 - at});  // the haft
       }},
      {"AchievementUnlocked", -23, 1.1,
       [](Take& t) {
         for (int i = 0; i < 4; ++i) t.drum(110, {0.07 * i, 0.15 + 0.1 * i});
         t.ring(brass, 0.13, 0.5, {0.3, 0.8});
         t.ring(bowl, 0.13, 0.4, {0.3, 0.7});
         t.drum(D3 / 2, {0.56, 0.8}, 2);
         t.pluck(D4, 1.6, {0.56, 0.5});
         t.pluck(A4, 1.6, {0.58, 0.4});
       }},
  };
}
