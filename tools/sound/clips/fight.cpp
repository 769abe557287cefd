// A swing is only air: what is hit answers in its own clip.
#include "clips/clip.h"
using namespace Note;

static void rage(Take& t, f64 first, f64 second) {  // a heartbeat
  t.drum(first, {});
  t.drum(second, {0.17, 0.7});
}

Clips fightClips() {
  Clips clips{
      {"Attack/Skill_Weapon01", -22, 0.2,
       [](Take& t) {
         t.blade(0.36, 320, 1500, {});
         t.blade(0.33, 140, 480, {0.02, 0.7}, 1);
         t.cloth({0, 0.25}, 0.2);
       }},
      {"Attack/Skill_Weapon02", -22, 0.2,
       [](Take& t) {
         t.blade(0.42, 260, 1150, {});
         t.blade(0.38, 110, 400, {0.03, 0.8}, 1);
         t.cloth({0, 0.3}, 0.22);
       }},
      {"Attack/eSwingLightSword", -23, 0.2,
       [](Take& t) {
         t.blade(0.25, 800, 3300, {}, 1.8);
         t.blade(0.23, 300, 900, {0.01, 0.4});
         t.add(faded(hit(steel, {1650, 0.4, 0.2}, t.r), 0.05, 0.05), {0.07, 0.09});
       }},
      {"Attack/MeleeHit1", -20, 0.25,
       [](Take& t) {  // leather
         t.thud(92, {});
         t.cloth({0.03, 0.4}, 0.2);
         t.hit(hide, {430, 0.9}, {0, 0.7});
         t.hit(plank, {610, 0.6, 0.4}, {0, 0.25});
       }},
      {"Attack/MeleeHit2", -20, 0.25,
       [](Take& t) {  // mail
         t.thud(100, {});
         t.pieces(coin, {26, 0.24, 1900, 4800, 0.06}, {0, 0.3});
       }},
      {"Attack/MeleeHit3", -20, 0.25,
       [](Take& t) {  // a shield
         t.thud(88, {0, 0.8});
         t.hit(plank, {265, 0.7, 1.2}, {0, 0.9});
         t.hit(plank, {720, 0.4}, {0.004, 0.5});
         t.grains(0.15, {{0, 500}, {0.15, 10}}, {900, 3500, 6, 3}, {0.02, 0.25});
       }},
      {"Attack/MeleeHit4", -20, 0.25,
       [](Take& t) {  // plate
         t.thud(96, {0, 0.9});
         t.hit(steel, {590, 0.2, 0.14}, {0, 0.55});
         t.hit(steel, {1370, 0.15, 0.1}, {0.003, 0.35});
         t.hit(stone, {520, 0.5}, {0, 0.6});
       }},
      {"Attack/MeleeHit5", -20, 0.25,
       [](Take& t) {  // bone and stone
         t.thud(84, {0, 0.9});
         t.hit(stone, {380, 0.5}, {0, 0.9});
         t.hit(stone, {940, 0.3}, {0.005, 0.5});
         t.gravel(0.3, {0.02, 0.4});
       }},
      {"Attack/Bow", -23, 0.15,
       [](Take& t) {
         t.pluck(104, 0.4, {0, 0.8}, {0.16, 0.8, 0.45, 2.5, 0.3});
         t.hit(plank, {290, 1.4, 0.8}, {0, 0.6});
         t.blade(0.3, 900, 2400, {0.02, 0.45}, 2);
       }},
      {"Attack/Crossbow", -22, 0.15,
       [](Take& t) {
         t.hit(plank, {190, 1});
         t.hit(steel, {820, 0.2, 0.03}, {0, 0.3});
         t.pluck(147, 0.3, {0.004, 0.7}, {0.1, 0.7, 0.45, 3, 0.3});
         t.blade(0.24, 1200, 3000, {0.02, 0.45}, 2);
       }},
      {"Attack/Gun_Attack_MagicGun", -20, 0.35,
       [](Take& t) {
         t.thud(74, {});
         t.swish(0.3, {{0, 5500}, {0.08, 1400}, {0.3, 350}}, 0.8, {{0, 1}, {0.05, 0.7}, {0.3, 0}}, {0, 0.8}, 0.6);
         t.hit(glass, {740, 0.3, 0.12}, {0.01, 0.35});
         t.add(crackle(0.3, 60, t.r), {0.05, 0.35});
       }},
      {"Attack/Iceblast", -19, 0.6,
       [](Take& t) {
         t.blade(0.3, 900, 5000, {0, 0.5}, 0.8);
         t.thud(70, {0.14, 0.9});
         for (int i = 0; i < 13; ++i) {
           Blow blow{t.r.pitch(700, 3400), 0.2, 1.3};
           Place place{0.14 + 0.25 * std::pow(t.r.unit(), 2), t.r.between(0.2, 0.8), t.r.between(-0.6, 0.6)};
           t.hit(ice, blow, place);
         }
         t.pieces(glass, {9, 0.6, 2600, 6000, 0.25}, {0.3, 0.16});
       }},
      {"Attack/FireArc", -19, 0.3,
       [](Take& t) {
         t.swish(0.9, {{0, 180}, {0.25, 950}, {0.9, 240}}, 0.6, {{0, 0}, {0.12, 0.9}, {0.3, 1}, {0.9, 0}}, {}, 1.2);
         t.swish(0.8, {{0, 900}, {0.2, 3600}, {0.8, 1500}}, 0.7, {{0, 0}, {0.2, 1}, {0.8, 0}}, {0, 0.4}, 1.2);
         t.add(shaped(crackle(1, 90, t.r), {{0, 0}, {0.2, 1}, {1, 0}}), {0, 0.5});
         t.thud(60, {0.1, 0.6});
       }},
      {"Attack/Heal", -24, 1.2,
       [](Take& t) {
         t.add(windHarp(D5, 1.3, t.r), {0, 0.5, -0.4});
         t.add(windHarp(A5, 1.4, t.r), {0.1, 0.45, 0.4});
         t.ring(bowl, 0.15, 0.4, {0.1, 0.6});
         t.grains(1, {{0, 20}, {0.5, 220}, {1, 10}}, {2500, 8000, 9, 4}, {0.1, 0.15});
         t.pluck(D4, 1.5, {0.05, 0.5});
       }},
      {"Attack/WeaponThrow", -22, 0.3,
       [](Take& t) {
         for (int i = 0; i < 7; ++i) t.blade(0.2, 400 + 40 * i, 1500 + 160 * i, {0.11 * i, 1 - 0.1 * i}, 1.6);
       }},
      {"Attack/WeaponFall", -17, 0.7,
       [](Take& t) {
         t.thud(46, {});
         t.thud(88, {0.01, 0.8});
         t.hit(steel, {410, 0.25, 0.35}, {0, 0.5});
         t.hit(stone, {210, 1, 1.5}, {0, 0.9});
         t.gravel(0.9, {0.05, 0.5}, 250, 3000);
       }},
      {"Attack/Rage_Buff_1", -21, 0.5,
       [](Take& t) {
         rage(t, 60, 55);
         Throat throat{1.15, 0.7, 0.5, {{0, 0}, {0.3, 1}}};
         t.add(voice(0.6, {{0, 95}, {0.2, 125}, {0.6, 82}}, {{0, 0}, {0.12, 1}, {0.6, 0}}, throat, t.r), {0.1, 0.7});
         t.blade(0.5, 200, 900, {0.1, 0.4});
       }},
      {"Attack/Rage_Buff_2", -21, 0.5,
       [](Take& t) {
         rage(t, 55, 60);
         Throat throat{1.2, 0.8, 0.5, {{0, 0.2}, {0.4, 1}}};
         t.add(voice(0.65, {{0, 82}, {0.3, 118}, {0.65, 90}}, {{0, 0}, {0.2, 1}, {0.65, 0}}, throat, t.r), {0.1, 0.7});
         t.hit(steel, {700, 0.3, 0.2}, {0.17, 0.15});
       }},
      {"Attack/ReaperAppear", -23, 1.2,
       [](Take& t) {
         t.add(backwards(hit(bowl, {A3 * 1.02, 2, 0.05}, t.r)), {0, 0.7});
         t.add(backwards(hit(glass, {620, 0.6, 0.7}, t.r)), {0.1, 0.25});
         t.blade(1.2, 300, 1300, {0, 0.8}, 2);
         t.thud(58, {1.05, 0.6});
       }},
      {"Attack/Reaperdisappear", -24, 1.2,
       [](Take& t) {
         t.hit(bowl, {A3 * 0.95, 2, 0.12}, {0, 0.6});
         t.swish(1, {{0, 1500}, {1, 220}}, 2, {{0, 0}, {0.08, 1}, {1, 0}}, {0, 0.9}, 0.8);
       }},
  };
  for (int i = 1; i <= 3; ++i)
    clips.push_back({str("Attack/ReaperAttack", i), -21, 0.5, [i](Take& t) {
                       t.blade(0.44, 150 + 30 * i, 800 + 120 * i, {}, 1.5);
                       t.blade(0.4, 600, 2200 + 200 * i, {0.05, 0.35}, 2.5);
                       t.add(faded(hit(steel, {390. + 45 * i, 0.5, 0.15}, t.r), 0.06, 0.1), {0.16, 0.2});
                     }});
  // The game asks for the swing and the hit at once, so the hit waits until the blade is there. Not all as long: in a crowd many
  // begin in one frame, and their pushes would add up.
  f64 lands = 0.13;
  for (auto& c : clips) {
    if (!c.name.starts_with("Attack/MeleeHit")) continue;
    lands += 0.013;
    c.make = [lands, blow = c.make](Take& t) {
      blow(t);
      for (auto* w : {&t.left, &t.right}) w->insert(w->begin(), samplesIn(lands), 0);
    };
  }
  return clips;
}
