/*
 * Writes the text lists that tie animation states to clips and speeds. For people, two tables of
 * numbers and ranges are spread by byState into one entry a state; peopleStates then checks the
 * clips against figureMotions and joins both into lines. The other lists are short enough to be
 * spelled out through lines, with beasts, mounts and companions putting their own name before the
 * clip's. pastimes adds the idle states to the lists of people and townsfolk.
 */
#include "clips/states.h"

#include "clips/library.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
// Numbers and ranges, then the clip. Later lines win, so that a range may have exceptions.
constexpr sv kPeople = R"(
0-27 stand ; 2 3 5 6 stand-easy ; 7 guard ; 8 18 guard-great ; 9 10 guard-pole ; 11 guard-bow ; 12 guard-gun ; 13 guard-rod ; 15 hover ; 16 hover-bow ; 17 hover-gun ; 19 guard-pair
21-25 ride-still ; 26 ride-still
28-45 stride ; 29 stride-easy ; 30 stride-blade ; 31 40 stride-great ; 32 33 stride-pole ; 34 stride-bow ; 35 stride-gun ; 36 stride-pole ; 39 swim ; 41 run-pair ; 42-45 run
46-54 run ; 47 run-blade ; 48 run-pair ; 49 58 run-great ; 50 54 run-pole ; 51 run-bow ; 52 run-gun ; 55 swim ; 56 57 fly ; 59 ride ; 60 62 ride-blade ; 61 ride-blade

// Blows with what is in the hands.
63 punch ; 64 uppercut ; 65 68 swing ; 66 swing-left ; 67 backhand ; 69 71 chop ; 70 72 sweep ; 73-77 thrust-pole ; 74 thrust ; 76 sweep ; 78 80 shoot ; 79 81 shoot-crossbow ; 82 backhand
83-92 ride-swing ; 85 ride-thrust ; 90 ride-shoot ; 91 ride-gun-shot
93 swing ; 94 thrust ; 95 backhand ; 96 uppercut ; 97 chop ; 98 spin ; 99 chop ; 100 thrust ; 101 dash ; 102-105 shoot-high ; 106-109 swing ; 110 roar ; 111 roar ; 112-114 dash

// Spells.
115-145 cast ; 115 117 119 122 126 128 129 130 131 143 cast-push ; 120 135 140 bless ; 123 124 127 141 142 cast-ground ; 136-139 shoot-high
144 thrust-pole ; 145 thrust-pole ; 146 spin ; 147 sweep ; 148 thrust-pole ; 149 cast-ground ; 150 thrust-pole ; 151 bless ; 152 153 dash
154-171 bless ; 156 157 roar ; 162 spin ; 163 266 dash ; 164 chop ; 165 sweep ; 166 cast-ground ; 167 cast-push ; 168 cast ; 169 block
172 uppercut ; 173 punch ; 174 kick ; 175 spin ; 176 punch ; 177 dash ; 178 roar ; 179 thrust ; 180 181 roar ; 182-184 dash ; 185 sweep ; 186 chop ; 187-189 backhand ; 190 191 swing

// From the saddle.
192-274 ride-cast ; 201-203 ride-swing ; 204-206 ride-shoot ; 208-211 ride-thrust ; 213-216 ride-cast ; 229-231 ride-swing ; 234-240 ride-thrust ; 249 ride-block ; 251-255 ride-swing ; 252 ride-thrust
258-264 ride-swing ; 262-264 ride-thrust ; 270-274 ride-swing ; 272 ride-thrust

275-324 stand ; 276 flinch ; 277 ride-flinch ; 278-280 flinch ; 281 fall
282 283 greet ; 284 285 wave ; 286 287 cheer ; 288 289 grieve ; 290 291 roar ; 292 293 bless ; 294 295 gather ; 296 297 kneel ; 298-321 wave ; 302-309 greet ; 310-315 cheer ; 322 323 dash
325 327 sit-ground ; 326 328 sit ; 329 330 float ; 331 332 lean ; 333-336 cheer ; 337 cheer ; 338 mine

// Guns, globes and floating books.
339 hover-gun ; 340 guard-gun ; 341 stride-gun ; 342 fly ; 343 run-gun ; 344 346 shoot-pair ; 345 347 shoot-gun ; 348-351 ride-gun-shot ; 351 ride-gun
352-361 shoot-gun ; 353 357 shoot-pair ; 358 roar ; 360 dash ; 362-371 ride-gun-shot
372 376 guard-orb ; 373 374 hover ; 375 guard-book ; 377 378 ride-still ; 379 380 fly ; 381 382 fall ; 383 384 stride-book ; 385 stride-orb ; 386 387 run-book ; 388 run-orb
389 390 sit ; 391 392 lean ; 393-396 cast ; 397 cast-orb ; 398 399 ride-flinch ; 400 401 cast ; 402 403 ride ; 404 407 409 cast-orb ; 405 406 408 410 ride-cast ; 411 cast-push ; 412-414 ride-cast
)";

// How fast the game plays them; their clips then run as they were made. For those that are not here the attacker's speed
// counts: they are made for a beginner.
constexpr sv kSpeeds = R"(
0-27 0.25 ; 39-41 0.25 ; 58 0.25 ; 110 0.25 ; 136-140 0.25 ; 154-161 0.25 ; 169 170 0.25 ; 213-217 0.25 ; 246 247 249 0.25 ; 275-321 0.25 ; 324-340 0.25
350 351 0.25 ; 371-378 0.25 ; 381 382 0.25 ; 386-392 0.25 ; 398 399 0.25
28-33 0.33 ; 34 0.4 ; 35 36 38 0.33 ; 37 0.43 ; 42-45 0.45 ; 46-52 0.34 ; 53 0.76 ; 54 0.36 ; 55-57 0.34 ; 59-62 0.71
341 0.33 ; 342 343 0.34 ; 379 380 0.34 ; 383-385 0.33 ; 402 403 0.71
135 225 0.2 ; 101 109 211 250 0.28 ; 115 133 134 200 210 223 224 322 0.3 ; 171 226 0.33 ; 111 207 0.34 ; 150-153 180 181 232 233 237 248 262 263 0.35
99 202 0.38 ; 323 0.4 ; 163 266 400 401 0.45 ; 146 236 0.5 ; 162 265 0.7 ; 179 234 0.74
)";
// The speed for states that kSpeeds leaves out: they get 1 / .4 = 2.5 in the list.
constexpr f32 kBeginner = 0.4f;
constexpr i32 kStates = 415;

// The last word of a part is the value, the words before it are numbers or ranges: "31 40
// stride-great" sets two states. What no part names stays empty; for a speed, peopleStates then
// takes kBeginner.
std::vector<std::string> byState(sv table) {  // what stands behind the numbers and ranges of each part
  std::vector<std::string> all(kStates);
  for (sv line : split(table, '\n')) {
    // The tables' comments are inside the raw strings, so they are dropped here; they must start
    // in the first column.
    if (line.starts_with("//")) continue;
    for (sv part : split(line, ';')) {
      auto words = split(part, ' ');
      // Written as a sum, because size() - 1 would wrap round on an empty part.
      for (size_t i = 0; i + 1 < words.size(); ++i) {
        size_t dash = words[i].find('-');
        i32 from = -1, to = -1;
        // Without a dash the one number is both ends: 29 runs from 29 to 29, 28-45 from 28 to 45,
        // both included.
        if (!parse(words[i].substr(0, dash), from) || !parse(dash == sv::npos ? words[i] : words[i].substr(dash + 1), to) ||
            from < 0 || to >= kStates)
          throw std::runtime_error(str(words[i], " is no state"));
        // Overwrites what was there: 28-45 gives state 29 stride, the next part makes it
        // stride-easy. Exceptions must therefore stand behind their range.
        for (i32 s = from; s <= to; ++s) all[size_t(s)] = words.back();
      }
    }
  }
  return all;
}

// The default 4 undoes a game speed of .25: 4 * .25 = 1, the clip as it was made. Clip names pass
// as they are; only peopleStates looks them up.
std::string lines(std::initializer_list<std::pair<sv, std::string>> states, f32 speed = 4) {
  std::string text;
  for (auto& [state, clip] : states) text += str(state, " ", clip, " ", speed, "\n");
  return text;
}
std::string pastimes() {  // what people do who stand about: each time once
  std::string text = lines({{"Idle00", "stand"}});
  // Each string already holds state and clip; the fourth word leads back to Idle00.
  for (sv state : {"Idle01 look-about", "Idle02 stretch", "Idle03 think"}) text += str(state, " 4 Idle00\n");
  return text;
}
}  // namespace

// The place in the vector is the state's number, so the lines come out in the order Unk0 to
// Unk414. Throws if a clip is not among the motions or a speed cannot be read, so a misspelt table
// stops here.
std::string peopleStates() {
  auto clips = byState(kPeople), speeds = byState(kSpeeds);
  std::string text;
  for (size_t s = 0; s < clips.size(); ++s) {
    auto& all = figureMotions();
    if (std::none_of(all.begin(), all.end(), [&](auto& m) { return m.name == clips[s]; }))
      throw std::runtime_error(str("state ", s, ": no clip \"", clips[s], "\""));
    f32 played = kBeginner;
    if (!speeds[s].empty() && !parse(speeds[s], played)) throw std::runtime_error(str("state ", s, ": speed ", speeds[s]));
    // 1 / played cancels the game's speed: state 63 is not in kSpeeds and gets 2.5, state 236 with
    // .5 gets 2.
    text += str("Unk", s, " ", clips[s], " ", 1 / played, "\n");
  }
  return text + pastimes();
}
std::string townsfolkStates() {  // those with a model of their own
  return pastimes() + lines({{"Walk", "stride-easy"}, {"Interrupt", "flinch"}, {"Die", "fall"}});
}
std::string reaperStates() {
  // The attacks get 2.5 like a beginner's blows, the rest the 4 of lines.
  constexpr f32 kOwners = 1 / kBeginner;
  return lines({{"Idle01", "guard-pole"}, {"AppearEnd", "guard-pole"}, {"Walk", "stride-pole"}, {"Disappear", "grieve"}}) +
         lines({{"Attack01", "sweep"}, {"Attack02", "chop"}, {"Attack03", "spin"}, {"Attack04", "chop"}}, kOwners) +
         "Appear roar 4 AppearEnd\n";
}
std::string tollBarStates() { return lines({{"Open", "TollBar-open"}, {"Close", "TollBar-close"}}, 1); }
// bow-shoot gets the same 2.5 as the people's shoot in states 78 and 80, so that string and hand
// stay together.
std::string bowStates() {  // the string follows the archer's hand
  return lines({{"Idle", "bow-rest"}, {"Move", "bow-rest"}, {"Equip", "bow-rest"}}) +
         lines({{"Attack", "bow-shoot"}}, 1 / kBeginner);
}
std::string beastStates(const std::string& b) {
  std::string text = lines({{"Idle01", b + "-stand"},
                            {"Idle02", b + "-look"},
                            {"Idle03", b + "-stand"},
                            {"Walk", b + "-trot"},
                            {"Attack01", b + "-butt"},
                            {"Attack02", b + "-rear"},
                            {"Interrupt", b + "-flinch"},
                            {"Die", b + "-fall"}});
  // Eleven lines, 0 to 10: even numbers rear, odd ones butt.
  for (i32 i = 0; i <= 10; ++i) text += str("SpecialAttack", i, " ", b, i % 2 ? "-butt" : "-rear", " 4\n");
  return text;
}
// Flying states take the clips of the ground: a mount needs no motions here beyond run, butt,
// stand, flinch and rear.
std::string mountStates(const std::string& b) {
  return lines({{"Move", b + "-run"},
                {"MoveFly", b + "-run"},
                {"Attack", b + "-butt"},
                {"AttackFly", b + "-butt"},
                {"Idle", b + "-stand"},
                {"IdleFly", b + "-stand"},
                {"Interrupt", b + "-flinch"},
                {"InterruptFly", b + "-flinch"},
                {"AttackEarth", b + "-rear"},
                {"AttackSummon", b + "-rear"},
                {"AttackPlasma", b + "-butt"}});
}
// A flier needs just two clips, fly and attack; one on foot needs stand, look, trot and butt.
// Speed 1 lets the game's own speed count as it is.
std::string companionStates(const std::string& b, bool flies) {
  if (flies)
    return lines(
        {{"Unk0", b + "-fly"}, {"Unk1", b + "-fly"}, {"Unk2", b + "-fly"}, {"Unk3", b + "-attack"}, {"Unk4", b + "-fly"}}, 1);
  return lines(
      {{"Unk0", b + "-stand"}, {"Unk1", b + "-look"}, {"Unk2", b + "-trot"}, {"Unk3", b + "-butt"}, {"Unk4", b + "-stand"}}, 1);
}
