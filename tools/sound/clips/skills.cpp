// Spells and calls: light is brass and glass, the other side is air and deep bowls.
#include "clips/clip.h"
using namespace Note;

Clips skillClips() {
  return {
      {"Attack/SkillFire", -21, 0.3,
       [](Take& t) {
         t.swish(0.55, {{0, 260}, {0.15, 1300}, {0.55, 300}}, 0.7, {{0, 0}, {0.06, 1}, {0.55, 0}}, {}, 1.1);
         t.add(crackle(0.5, 70, t.r), {0.05, 0.35});
       }},
      {"Attack/SkillBolt", -20, 0.7,
       [](Take& t) {
         t.hit(glass, {2100, 0.1, 0.1, 0.6}, {0, 0.4});
         t.swish(0.35, {{0, 6500}, {0.05, 2200}, {0.35, 500}}, 0.8, {{0, 1}, {0.08, 0.6}, {0.35, 0}}, {}, 1.2);
         t.add(crackle(0.5, 120, t.r), {0.02, 0.5});
         t.thud(62, {0.03, 0.7});
       }},
      {"Attack/SkillBell", -21, 1.4,
       [](Take& t) {
         t.hit(bowl, {D4, 1.2, 0.35}, {0, 0.6});
         t.hit(brass, {A4 * 1.01, 0.6, 0.4}, {0, 0.7});
         t.hit(brass, {1130, 0.4, 0.3}, {0.005, 0.5});
         t.swish(0.8, {{0, 300}, {0.8, 900}}, 1.6, {{0, 0}, {0.3, 0.5}, {0.8, 0}}, {0.05, 0.3});
       }},
      {"Attack/SkillHorn", -20, 1,
       [](Take& t) {
         t.blow(D4, 0.28, 0.5, {0, 0.8});
         t.blow(A4, 0.75, 0.5, {0.26, 0.9});
       }},
      {"Attack/SkillInk", -21, 0.5,
       [](Take& t) {
         t.cloth({0, 0.5}, 0.22);
         t.bubbles(0.6, {{0, 60}, {0.2, 30}, {0.6, 5}}, 5, 12, {0.08, 0.8});
         t.hit(bowl, {A3 * 0.94, 3, 0.1}, {0.05, 0.3});
       }},
      {"Attack/SkillBless", -23, 1.2,
       [](Take& t) {
         t.ring(bowl, 0.07, 0.3, {0, 0.7});
         t.grains(0.8, {{0, 30}, {0.3, 160}, {0.8, 5}}, {2500, 7500, 9, 4}, {0.05, 0.14});
       }},
      {"Attack/SkillBreath", -23, 1,
       [](Take& t) {
         t.swish(0.9, {{0, 420}, {0.4, 1100}, {0.9, 350}}, 2.2, {{0, 0}, {0.35, 1}, {0.9, 0}}, {}, 0.6);
         t.add(backwards(hit(bowl, {A3, 2, 0.06}, t.r)), {0, 0.35});
       }},
      {"Attack/SkillPunch", -19, 0.2,
       [](Take& t) {
         t.blade(0.2, 200, 1100, {0, 0.5});
         t.thud(78, {0.12, 1});
         t.hit(hide, {300, 1.2}, {0.12, 0.6});
       }},
      {"Attack/SkillTone", -22, 0.9,
       [](Take& t) {
         t.pluck(D5, 1, {0, 0.8});
         t.pluck(A5, 1.1, {0.05, 0.6});
         t.hit(glass, {E6, 0.4, 0.2}, {0.06, 0.25});
       }},
      {"Attack/SkillLowTone", -20, 1.2,
       [](Take& t) {
         t.pluck(D3, 1.2, {0, 0.9});
         t.pluck(D4, 1, {0.02, 0.7});
         t.pluck(A4, 0.9, {0.04, 0.45});
         t.drum(55, {0, 0.5});
       }},
      {"Attack/SkillStampede", -18, 0.4,
       [](Take& t) {
         for (int i = 0; i < 18; ++i)
           t.thud(t.r.between(58, 96), {0.055 * i + t.r.between(0, 0.03), 0.9 - 0.025 * i, t.r.between(-0.6, 0.6)});
         t.gravel(1, {0.02, 0.35});
       }},
  };
}
