// An arena while one player is in it: the steps of its play (arena_play.h), and those who fight there. Each who enters has its
// own.
#pragma once
#include "realm/arena_play.h"
#include "realm/fights.h"

struct Fighter {
  const FighterKind& kind;
  u32 unit;
  i32 side;
  std::string name;  // of somebody; beasts have one in each language
  Inhabitant who;
  RealmBeast body;
  Vec2 home;
  std::vector<Vec2> way = {};  // that it was told to go
  f64 ready = 0;               // to strike, in the realm's time; while it is away: when it comes back
  i32 points = 0;
  bool isRemoved = false;

  bool IsThere() const { return !isRemoved && body.life > 0; }
  Vec2 At() const { return {body.x, body.z}; }
};

class Arena {
 public:
  static constexpr u16 kNoTicket = 0;
  // It is taken there, and begins when its client has the map. The ticket is what it has paid with.
  static void Enter(Peer&, sv play, i32 tier = 0, u16 ticket = kNoTicket);
  static void Duel(Peer&, u32 neighbour);  // where it stands
  static void Arrive(Peer&);               // its client has a map: perhaps the arena's
  static void Leave(Peer&);                // back to where it came from
  static void GiveUp(Peer&);               // its character leaves the world
  static void Wait(Peer&);                 // its link is lost: for a minute nothing happens there
  static void Return(Peer&);               // its character was chosen, and goes on where it was
  Arena(Peer&, const ArenaPlay&, i32 tier, u32 opponent = kDuellist);

  std::vector<Foe> Foes();
  bool IsPushed(u32 unit);  // it is a ball: the player's blow makes it roll
  bool Has(u32 unit) { return Find(unit); }
  void Fell(u32 unit, u32 by);  // one of the fighters
  void PlayerFell();
  void Asked(PacketCode code) { Happen(ArenaWhen::Asked, nullptr, code); }  // by the player's client
  const RealmPlace& Start() const { return start_; }
  const std::map<std::string, i32>& Counts() const { return counted_; }
  sv StepName() const { return step_ ? sv(step_->name) : sv(); }

  // What its play does.
  void Go(sv step);
  void Send(const std::string& packet, const ArenaCause&);
  void Count(sv name, i32 by) { counted_[std::string(name)] += by; }
  void TellOfEach(sv group, const std::string& packet);
  void SetClock(f64 seconds, bool isShown);
  void Sink(Vec2 from, Vec2 to);
  void Add(const FighterKind&);
  void Swap(sv group, const FighterKind& thing, const ArenaCause&);  // the one nearest to whom it is about
  void Remove(sv group, const ArenaCause&);
  void Heal(sv group);  // or "me"
  void Put(sv group, Vec2 at, const ArenaCause&);
  void SendRanking(sv group);
  void Reward();
  void Gift();
  void LeaveAfter(f64 seconds);

 private:
  struct Watch {  // a moment that may come
    const ArenaMoment& moment;
    f64 since = 0;  // for At: that somebody is there, 0 if not; else the last time, or when the step began
    const Fighter* who = nullptr;
    bool isOver = false;
  };
  void Begin();
  void GoOn();  // after the link was lost
  ArenaEnd End();
  void LetFight(bool);  // where the player stands, though it be a safe place: clients let nobody strike there
  void Tick();
  void Watches(std::vector<Watch>&);
  void Happen(ArenaWhen, Fighter* about = nullptr, PacketCode asked = {});
  bool IsDue(Watch&, ArenaCause&);
  void Do(const std::vector<ArenaDeed>&, const ArenaCause&);
  std::string Value(sv word, const ArenaCause&);
  std::string NameOf(const Fighter&) const;
  f64 Lasts(f64 seconds) const;  // sooner where one grows faster
  f64 Now() const;               // stands still while its player is away
  void SendClock();
  void SendWayHome();
  void Give(const RealmItem&);  // when the bag is full, it waits among the rewards

  // arena_fighters.cpp
  void AddAt(const FighterKind&, Vec2);
  void Show(const Fighter&);
  void Dismiss(Fighter&);
  void CarryAway(const Fighter&);  // a person who has fallen; beasts vanish by themselves
  void Act(Fighter&, f64 seconds);
  void Advance(Fighter&, f64 seconds);
  void Walk(Fighter&, std::vector<Vec2> way);
  std::vector<Vec2> Taken(const Fighter&) const;  // where others stand, or are going to
  void Roll(Fighter&, Vec2 way);
  void Play(Fighter&, Fighter& ball);
  void Strike(Fighter&, Fighter* foe);
  Vec2 PlayerAt() const { return {player_->character->x, player_->character->z}; }
  Fighter* Find(u32 unit);

  Peer* player_;  // not to be used while the link is lost
  const ArenaPlay& play_;
  const RealmPlace start_;
  const i32 tier_;
  const u32 opponent_;  // a neighbour, in a duel
  const ArenaStep* step_ = nullptr;
  std::vector<Watch> always_, now_;
  std::deque<Fighter> fighters_;
  std::map<std::string, i32> counted_;
  struct Told {
    PacketCode code;
    std::string packet;  // the clock is still to be filled in
  };
  std::vector<Told> told_;  // so that a client that comes back knows how things stand
  f64 ends_ = 0, last_ = 0;
  std::optional<f64> leaves_;  // the way home is announced
  std::optional<f64> lostAt_;  // the link, in the realm's time
  f64 waited_ = 0;
  i64 experience_ = 0, gold_ = 0;
  u16 ticket_ = kNoTicket;
  bool isRewarded_ = false, isClockShown_ = false, isMissed_ = false;  // missed: its player has stayed away
};
