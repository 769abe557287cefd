// Where the local player goes, and what for. There is one intent, and the newest counts: hands, hunting by itself and the server
// begin theirs here, and nobody else sends the player's unit anywhere.
//   the<PlayerIntent>().Begin({.what = Intent::Loot, .index = index, .goal = find, .reach = 1});
// It waits for the end of a blow under way. Nobody has to end it: it ends with its goal, and when the player can't go on.
// Hunting by itself waits until the player has done what the hands want, and goes on there.
//
// A press in a fight means the same whenever it comes: what a blow under way would refuse is done right after it, as if it were
// pressed then. One press waits, and the newest counts. What is held repeats itself, so it lets a press go first. After a long
// sleep nothing old strikes: a press is forgotten when no blow lasts so long.
#pragma once
#include "assets/object_pool.h"
#include "data/timer.h"
#include "engine/core/math.h"

struct WorldPlayer;

struct Intent {
  enum What : u8 { None, Fight, Loot, Walk, Talk, Mine, Rest };
  enum By : u8 { Hand, Hunt, Server };
  What what = None;
  u32 index = 0;         // what the server calls the goal
  Spawned goal;          // none of Walk
  f32 reach = 0;         // tiles; how near it has to be
  bool isSkill = false;  // of Fight: the next blow is the selected skill
  bool goesOn = false;   // of Fight: blow after blow, until it is dead
  Vec3 place{};          // of Walk
  By by = Hand;          // while hunting by itself every fight is the hunt's
};

class PlayerIntent : public Thing {  // the<PlayerIntent>()
 public:
  PlayerIntent();
  void Begin(Intent);
  void Press(std::function<void()> act);          // at once, or as soon as the player can act again
  bool HasPress() const { return bool(_press); }  // one waits
  void End() { _now = {}; }
  void Stop();                  // and the player stands
  void Interrupt();             // by a blow, or by what holds him: only a fight goes on after it
  void FindWayAnew(Vec3 from);  // the server has put him there: the old one doesn't begin where he is
  const Intent& Now() const { return _now; }
  bool IsLedToFoe() const;  // by a button that is held: neither ground nor stick lead him elsewhere

 private:
  void Update();
  bool IsOver(const WorldPlayer&) const;  // nothing is left to go there for
  f32 DistanceFrom(Vec3) const;
  void Walk(WorldPlayer&);
  void Approach(WorldPlayer&, f32 distance);
  bool FindWay(WorldPlayer&, Vec3 to, std::optional<Vec3> marker = {}) const;  // hunts keep off safe ground
  bool WalkRoundCorner(WorldPlayer&, Vec3 goal) const;
  bool IsPushedInVain(Vec3 to);  // again and again: nobody may go on there
  void GiveUp();                 // hunting: no short way leads there, and others are nearer
  void Strike(WorldPlayer&, f32 distance);
  void Arrive();

  Intent _now;
  std::function<void()> _press;
  Timer _sincePress;
  std::optional<Vec3> _wayTo;     // where the goal stood when a way was last found
  std::optional<Vec3> _pushedTo;  // by the server, and how often to the same place
  i32 _pushes = 0;
  Timer _sincePush;  // the first one
  Timer _search;
  Timer _patience;  // of who has arrived, and can't use the skill: a potion may be on its way
};
