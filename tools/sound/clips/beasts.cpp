#include "clips/clip.h"

namespace {
struct Person {
  const char* name;
  f64 hertz, size;
  bool dies;
  f64 open = 0.6, falls = 0.9, seconds = 0.23;  // a cry of pain: its mouth, the pitch at its end
};
void person(Take& t, const Person& p) {  // a voice with much breath in it
  f64 len = p.dies ? 0.75 : p.seconds * t.r.between(0.9, 1.1);
  Throat throat{p.size, 0.25, 0.4, p.dies ? Curve{{0, 0.9}, {len, 0}} : Curve{{0, p.open / 3}, {len, p.open}}};
  Curve pitch{{0, p.hertz * 1.25}, {0.05, p.hertz * 1.35}, {len, p.hertz * (p.dies ? 0.62 : p.falls)}};
  t.add(voice(len, pitch, {{0, 0}, {0.018, 1}, {len * 0.4, 0.55}, {len, 0}}, throat, t.r));
  t.cloth({0.01, 0.25}, 0.12);
  if (!p.dies) return;
  t.thud(68, {0.62, 0.9});  // the body, then what it wore
  t.thud(95, {0.74, 0.5});
  t.pieces(steel, {7, 0.2, 900, 2400, 0.03}, {0.64, 0.12});
  t.cloth({0.5, 0.3}, 0.3);
}

struct Beast {
  const char* name;
  f64 hertz, rise, seconds;
  Throat throat;
};
void call(Take& t, const Beast& b, f64 seconds, f64 up, const Place& p) {
  f64 f = b.hertz * up;
  Curve pitch{{0, f}, {seconds * 0.3, f * b.rise}, {seconds, f * 0.75}},
      gain{{0, 0}, {0.03, 0.8}, {seconds * 0.4, 1}, {seconds * 0.7, 0.6}, {seconds, 0}};
  t.add(voice(seconds, pitch, gain, b.throat, t.r), p);
}
void beast(Clips& clips, const Beast& b) {
  auto add = [&](sv act, f64 level, f64 room, std::function<void(Take&)> make) {
    clips.push_back({str("Monster/", b.name, act), level, room, make});
  };
  f64 s = b.seconds;
  add("Idle", -30, 0.3, [=](Take& t) {
    call(t, b, s * 0.8, 0.9, {});
    call(t, b, s * 0.6, 0.85, {s, 0.6});
  });
  add("Attack", -23, 0.25, [=](Take& t) {
    call(t, b, s, 1.2, {});
    t.blade(0.3, 200, 900, {0.05, 0.3});
    t.thud(90, {0.16, 0.4});
  });
  add("Hurt", -23, 0.25, [=](Take& t) { call(t, b, s * 0.6, 1.5, {}); });
  add("Die", -22, 0.3, [=](Take& t) {
    call(t, b, s * 1.5, 1.15, {});
    t.thud(60, {s * 1.3, 0.9});
    t.cloth({s * 1.3, 0.3}, 0.25);
  });
}

void weed(Take& t, f64 seconds, f64 wet, bool bites, bool dies) {  // has no throat: water and leaves
  t.bubbles(seconds, {{0, 90 * wet}, {seconds, 15}}, 1.2, dies ? 14 : 8, {0, 0.8});
  t.swish(seconds, {{0, 700}, {seconds * 0.4, 1900}, {seconds, 600}}, 0.7, {{0, 0}, {0.04, 1}, {seconds, 0}}, {0, 0.5}, 0.8);
  t.cloth({0.03, 0.6}, seconds * 0.8);
  if (bites) t.thud(120, {0.08, 0.7}), t.blade(0.2, 300, 1500, {0.02, 0.4});
  if (dies) t.thud(70, {seconds * 0.7, 0.8});
}

enum class Act { Idle, Attack, Hurt, Die };
void golem(Take& t, Act act) {  // stones that grind; dying, it falls apart
  f64 len = act == Act::Hurt ? 0.3 : 0.7, blow = act == Act::Hurt ? 0 : 0.35;
  t.scrape(stone, 95, len, {{0, 30}, {0.4, 110}, {0.7, 40}}, {0, 0.9}, 2);
  t.gravel(0.5, {0, 0.5}, 350, 2600);
  t.scrape(stone, 420, std::min(len, 0.6), {{0, 60}, {0.6, 200}}, {0, 0.5});
  if (act == Act::Idle) return;
  t.thud(52, {blow});
  t.hit(stone, {170, 1, 1.6}, {blow, 0.8});
  if (act != Act::Die) return;
  for (int i = 0; i < 9; ++i) {
    Blow piece{t.r.pitch(120, 500), 1, 1.5};
    t.hit(stone, piece, {0.5 + 0.12 * i * t.r.between(0.7, 1.2), 0.9 - 0.07 * i});
    t.thud(t.r.between(50, 80), {0.5 + 0.12 * i, 0.5 - 0.04 * i});
  }
}
void burst(Take& t, f64 hertz) {
  t.thud(hertz, {});
  t.thud(120, {});
  t.bubbles(0.2, {{0, 400}, {0.2, 20}}, 1.5, 8, {0.01, 0.6});
  t.swish(0.45, {{0, 1800}, {0.45, 400}}, 0.6, {{0, 1}, {0.45, 0}}, {0, 0.5}, 0.8);
  t.gravel(0.35, {0.05, 0.3});
}
}  // namespace

Clips beastClips() {
  Clips clips;
  static constexpr Person people[] = {{"Interrupt01", 112, 1.02, false, 0.1, 0.7, 0.18},   // through his teeth
                                      {"Interrupt02", 138, 0.98, false, 1, 0.75, 0.32},    // a short "ah"
                                      {"Interrupt03", 165, 0.94, false, 0.5, 1.45, 0.22},  // surprised
                                      {"Interrupt04", 215, 0.84, false},
                                      {"Interrupt05", 88, 1.1, false},
                                      {"Die01", 118, 1, true},
                                      {"Die02", 210, 0.84, true},
                                      {"Die03", 88, 1.1, true}};
  for (auto& p : people) clips.push_back({p.name, p.dies ? -22. : -24., p.dies ? 0.25 : 0.15, [&p](Take& t) { person(t, p); }});

  beast(clips, {"Boar", 74, 1.25, 0.3, {1.12, 0.9, 0.35, {{0, 0.1}, {0.2, 0.6}}}});
  beast(clips, {"Ram", 190, 1.1, 0.7, {0.95, 0.35, 0.2, {{0, 0.4}, {0.3, 1}}, 0.6}});
  beast(clips, {"Stag", 205, 1.3, 0.9, {1.05, 0.75, 0.35, {{0, 0.5}, {0.5, 1}}}});
  beast(clips, {"Hare", 880, 1.25, 0.2, {0.55, 0.25, 0.3, {{0, 0.5}, {0.1, 1}}}});
  beast(clips, {"Fox", 430, 1.5, 0.16, {0.7, 0.6, 0.25, {{0, 0.2}, {0.08, 1}}}});
  beast(clips, {"Ox", 88, 1.35, 1.2, {1.35, 0.2, 0.12, {{0, 0}, {0.6, 0.8}}}});
  beast(clips, {"Newt", 128, 0.7, 0.28, {0.85, 1.1, 0.3, {{0, 1}, {0.2, 0.1}}}});
  beast(clips, {"Mare", 430, 1.5, 1, {0.95, 0.6, 0.3, {{0, 0.3}, {0.3, 1}}, 0.5}});
  clips.push_back({"Monster/BoarRoar", -21, 0.4, [](Take& t) {  // before it charges
                     Throat wide{1.2, 1, 0.3, {{0, 0.3}, {0.3, 1}}};
                     t.add(voice(1.1, {{0, 66}, {0.4, 104}, {1.1, 58}}, {{0, 0}, {0.05, 0.8}, {0.6, 1}, {1.1, 0}}, wide, t.r));
                     for (f64 at : {0.15, 0.45, 0.7}) t.thud(62, {at, 0.6}), t.gravel(0.2, {at, 0.3});
                   }});
  clips.push_back({"Monster/WeedIdle", -31, 0.3, [](Take& t) { weed(t, 0.4, 0.5, false, false); }});
  clips.push_back({"Monster/WeedAttack", -24, 0.25, [](Take& t) { weed(t, 0.35, 1, true, false); }});
  clips.push_back({"Monster/WeedHurt", -24, 0.25, [](Take& t) { weed(t, 0.25, 1.6, false, false); }});
  clips.push_back({"Monster/WeedDie", -23, 0.3, [](Take& t) { weed(t, 0.8, 1.4, false, true); }});
  clips.push_back({"Monster/GolemIdle", -29, 0.5, [](Take& t) { golem(t, Act::Idle); }});
  clips.push_back({"Monster/GolemAttack", -21, 0.5, [](Take& t) { golem(t, Act::Attack); }});
  clips.push_back({"Monster/GolemHurt", -21, 0.5, [](Take& t) { golem(t, Act::Hurt); }});
  clips.push_back({"Monster/GolemDie", -21, 0.5, [](Take& t) { golem(t, Act::Die); }});
  clips.push_back({"Monster/eMonsterBoom1", -19, 0.3, [](Take& t) { burst(t, 56); }});
  clips.push_back({"Monster/eMonsterBoom2", -19, 0.3, [](Take& t) { burst(t, 64); }});
  return clips;
}
