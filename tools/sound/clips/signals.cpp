// Victory closes the open ring on the major third, defeat walks down from it.
#include "clips/clip.h"
using namespace Note;

static void lightning(Take& t, bool near) {  // near: a snap, then the roll; far: the roll alone
  if (near) {
    t.add(crackle(0.12, 1500, t.r));
    t.swish(0.2, {{0, 5000}, {0.2, 700}}, 0.6, {{0, 1}, {0.2, 0}}, {0.05, 1});
  }
  std::vector<Curve::Point> roll{{0, 0}};
  for (f64 at = 0.08; at < 2.6; at += t.r.between(0.12, 0.4)) {
    f64 left = std::exp(-at * 0.9);
    roll.push_back({at, t.r.between(0.35, 1) * left});
    roll.push_back({at + 0.07, 0.3 * left});
  }
  roll.push_back({3, 0});
  Curve gain(roll);
  t.add(shaped(between(noise(Noise::Brown, 3, t.r), 32, near ? 420 : 260), gain), {0.06, 1});
  t.add(shaped(between(noise(Noise::Pink, 3, t.r), 250, near ? 1600 : 1000), gain), {0.06, near ? 0.3 : 0.8});
}
static void whistle(Take& t, int blows) {  // two pipes that beat against each other
  for (int k = 0; k < blows; ++k) {
    f64 seconds = k + 1 == blows ? 0.5 : 0.18;
    t.add(flute(1480, seconds, 1, t.r), {0.28 * k, 0.6});
    t.add(flute(1562, seconds, 1, t.r), {0.28 * k, 0.45});
  }
  t.drum(84, {0.28 * (blows - 1)});
}

Clips signalClips() {
  return {
      {"WarHorn", -19, 1.6,
       [](Take& t) {
         t.blow(D3, 0.8, 0.7, {0, 0.9}, 0.06);
         t.blow(A3, 2.1, 0.95, {0.72, 0.9, 0.1}, 0.05);
         t.blow(D3 * 1.002, 2.1, 0.8, {0.74, 0.6, -0.2}, 0.05);
       }},
      {"iDuelStart", -20, 0.8,
       [](Take& t) {
         t.drum(84, {0, 0.8});
         t.drum(84, {0.2, 0.6});
         t.drum(70, {0.42});
         t.hit(steel, {760, 0.15, 0.3}, {0.42, 0.4, -0.2});
         t.hit(steel, {1090, 0.15, 0.3}, {0.435, 0.35, 0.2});
         t.blow(A3, 0.9, 0.7, {0.42, 0.6});
       }},
      {"BattleVictory", -19, 1.4,
       [](Take& t) {
         f64 at = 0;
         for (f64 f : {D4, A4, E5}) {
           t.blow(f / 2, 0.34, 0.8, {at, 0.8}, 0.02);
           t.blow(f, 0.34, 0.7, {at, 0.5}, 0.02);
           t.drum(80, {at, 0.6});
           at += 0.24;
         }
         for (f64 f : {D3, A3, D4, Fs4}) t.blow(f, 2, 0.85, {0.84, 0.55, f / 400 - 0.6}, 0.015);
         for (int i = 0; i < 7; ++i) t.drum(73, {0.84 + 0.12 * i, 0.9 - 0.1 * i});
         t.ring(bowl, 0.12, 0.6, {0.86, 0.35});
       }},
      {"WarDefeat", -20, 1.8,
       [](Take& t) {
         int i = 0;
         for (f64 f : {A3, F3, E3, D3}) {
           t.blow(f, i == 3 ? 2 : 0.62, 0.45 - 0.05 * i, {0.55 * i, 0.9}, 0.01);
           t.drum(58, {0.55 * i, 0.5}, 0.7);
           ++i;
         }
         t.bow(D3 / 2, 2.2, 0.4, {1.6, 0.5});
       }},
      {"DuelVictory", -21, 1,
       [](Take& t) {
         int i = 0;
         for (f64 f : {D4, A4, E5, D5, Fs5}) {
           t.pluck(f, 1.6, {0.11 * i + (i == 4 ? 0.08 : 0), 0.7, 0.1 * i - 0.2});
           ++i;
         }
         t.drum(84, {0, 0.6});
         t.drum(73, {0.52, 0.9});
         t.blow(D4, 1.2, 0.7, {0.52, 0.6});
         t.blow(A3, 1.2, 0.7, {0.52, 0.5});
       }},
      {"DuelDefeat", -22, 1.2,
       [](Take& t) {
         int i = 0;
         for (f64 f : {A4, F4, E4, D4}) t.pluck(f / 2, 2, {0.22 * i++, 0.8});
         t.drum(58, {0.66, 0.8}, 0.7);
         t.bow(D3, 1.3, 0.3, {0.6, 0.5});
       }},
      {"BattleSoccer_0", -21, 0.6, [](Take& t) { whistle(t, 1); }},
      {"BattleSoccer_1", -21, 0.6, [](Take& t) { whistle(t, 2); }},
      {"BattleSoccer_2", -21, 0.6, [](Take& t) { whistle(t, 3); }},
      {"eDownGate", -18, 1,
       [](Take& t) {
         for (int i = 0; i < 26; ++i) {  // a chain, faster and faster
           Blow link{t.r.pitch(520, 1300), 0.3, 0.035};
           t.hit(steel, link, {1.1 * std::pow(i / 26., 0.75), 0.25 + 0.01 * i, t.r.between(-0.3, 0.3)});
         }
         t.scrape(plank, 140, 1, {{0, 25}, {1, 90}}, {0, 0.5});
         t.thud(40, {1.12, 1.3});
         t.hit(plank, {82, 3, 1.5}, {1.12, 1.1});
         t.hit(stone, {160, 2}, {1.13, 0.6});
         t.gravel(0.8, {1.15, 0.3}, 300, 2500);
       }},
      {"Prop/GateOpen", -28, 0.2,
       [](Take& t) {  // a latch, then a hinge that wants oil
         t.hit(plank, {430, 0.8, 0.4}, {0, 0.5});
         t.scrape(plank, 290, 0.6, {{0, 40}, {0.35, 120}, {0.6, 60}}, {0.06, 0.6});
         t.hit(plank, {190, 1.6, 0.6}, {0.68, 0.5});
       }},
      {"WindChime", -32, 2.5,
       [](Take& t) {  // five tubes, and a wind that cannot decide
         constexpr f64 notes[] = {Note::D5, Note::E5, Note::A5, Note::D5 * 2, Note::E6};
         f64 at = 0;
         for (int i = 0; i < 9; ++i, at += t.r.between(0.12, 0.5))
           t.hit(steel, {notes[int(t.r.between(0, 4.99))], 0.5, 1.4}, {at, t.r.between(0.3, 1), t.r.between(-0.5, 0.5)});
       }},
      {"WildspireWall", -20, 1,
       [](Take& t) {
         t.add(shaped(between(noise(Noise::Brown, 2.2, t.r), 30, 200), {{0, 0}, {0.7, 1}, {2.2, 0}}));
         t.swish(2, {{0, 160}, {1.2, 1200}, {2, 500}}, 0.8, {{0, 0}, {0.9, 1}, {2, 0}}, {0, 0.7}, 1);
         t.hit(bowl, {98, 4, 0.06}, {0.5, 0.3});
       }},
      {"Lightning01", -23, 1.2, [](Take& t) { lightning(t, true); }},
      {"Lightning02", -26, 1.2, [](Take& t) { lightning(t, false); }},
  };
}
