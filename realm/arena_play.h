// How an arena goes, as content/realm/arenas/*.txt tell it. A line is a word with what it needs; "#" begins a comment.
//   event 0 2 level 40 players 1 5 ticket 7398   where the window of events has it; without it something else leads there
//   world 18 34 91          where one begins; without it, wherever the player stands
//   step guards             what is below happens in this step; what stands above the first one, always does
//   when all guards         what is below happens then
//
// Moments:
//   one GROUP | mine GROUP | all GROUP   one of it has fallen; by the player's hand; none of it is left
//   at GROUP X Z TILES [SECONDS]       one of it is there for so long; "me" is the player
//   away GROUP X Z TILES               it was there
//   after SECONDS | every SECONDS [GROUP] | asked OPCODE | counted NAME NUMBER | died | time (the clock has run out)
// Deeds:
//   units GROUP CREATURE … at X Z X Z …    they appear; FighterKind has their properties, by name, and what is usual
//   person GROUP CLASS NAME … at X Z       a neighbour who takes part
//   opponent GROUP …                       whom the player has asked for a duel; goes home when removed
//   swap GROUP CREATURE                    this thing takes the place of the one nearest to whom the moment is about
//   remove GROUP | heal GROUP | put GROUP X Z           "it": the one that the moment is about
//   send PACKET             as in scripts, with what was counted, or with one of these: $me and $it (units), $name and $who,
//                           $x $z (the player's place), $clock $minutes (left), $all $left $fallen (of the moment's group),
//                           $advance $mine (percent of its way, and where the player is on it), $experience $gold (the reward)
//   tell GROUP PACKET       the same once for each of them, as $it
//   sink X Z X Z            whoever is not between these places falls
//   count NAME NUMBER | clock SECONDS | limit SECONDS (a clock that the server doesn't show) | go STEP | ranking GROUP | reward |
//   gift | leave SECONDS
#pragma once
#include "engine/core/parse.h"
#include "realm/realm.h"

struct Fighter;
struct ArenaCause {
  Fighter* about = nullptr;
  sv group = {};
};
using ArenaDeed = std::function<void(Arena&, const ArenaCause&)>;

struct FighterKind {
  std::string group;
  u16 creature = 0;  // else somebody of this class, with a name
  u8 classByte = 0;
  std::string name;
  i32 side = 1;                 // 0: the player's; -1: nobody's but its own
  i32 level = 0;                // more than the player
  i32 life = 100, force = 100;  // percent of what its level gives
  f32 speed = 3, reach = 1.6f;  // 0: it stands; 0: it never strikes
  f32 sight = 10, size = 0.7f;  // tiles in which it looks for foes, or leaves its place for a ball; of what one clicks on
  f32 faces = 200, scale = 1;
  f32 wide = 0;                                           // of a gate: one clicks on a box, twice the size high
  i32 worth = 1;                                          // points for defeating it
  f64 again = 0;                                          // seconds until it is back; 0: it stays away
  std::optional<Vec2> goal = {};                          // where it goes when nobody is near
  std::string plays = {};                                 // the group with the ball, which it brings to its goal
  bool isBall = false, isThing = false, isTower = false;  // it rolls when it is struck; nobody can strike it; it shoots
  bool isDouble = false;                                  // looks like the player
  bool isOpponent = false;                                // somebody of the town, from where it stands
  std::array<f32, 4> field = {0, 0, 256, 256};            // of a ball: from x, z to x, z
  std::vector<Vec2> places = {};
};
ENUM(ArenaWhen, One, Mine, All, At, Away, After, Every, Asked, Counted, Died, Time)
struct ArenaMoment {
  ArenaWhen kind = ArenaWhen::One;
  std::string group = {};  // or what is counted
  Vec2 at = {};
  f32 reach = 0;
  f64 seconds = 0;
  i32 number = 0;
  PacketCode asked = {};
  std::vector<ArenaDeed> deeds = {};
};
struct ArenaStep {
  std::string name;
  std::vector<ArenaDeed> deeds = {};
  std::vector<ArenaMoment> moments = {};
};
struct ArenaEvent {  // in the window of events
  u8 tab = 0, id = 0;
  i32 level = 1, least = 1, most = 10;  // players
  u16 ticket = 0;                       // 0: it takes none
  u8 tiers = 0;
  i64 closes = 3600;            // seconds
  std::vector<u16> gifts = {};  // of which whoever wins gets one
  bool isParty = false;
};
struct ArenaPlay {
  std::string name;
  std::optional<ArenaEvent> event = {};
  std::optional<RealmPlace> start = {};
  std::vector<ArenaStep> steps = {};  // the first always holds

  const ArenaStep* Step(sv called) const;
};
const std::map<std::string, ArenaPlay, std::less<>>& arenaPlays();  // by file; throws with file and line
ArenaPlay readPlay(sv text, std::string name);

// "$word" is replaced by its value.
std::string filledIn(sv text, const std::function<std::string(sv)>& value);
