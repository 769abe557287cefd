// A cup that one can win: three rounds against neighbours. Who registers has a match soon, and who wins it the next one; a match
// that is missed is lost. content/realm/tournaments.txt has the lists that don't depend on it.
#include "data/composite_format.h"
#include "realm/arena.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u32 kCup = 1, kOther = 2;
constexpr f64 kUntilMatch = 30, kOpenFor = 180, kNextCup = 90;  // seconds
constexpr const char* kOpponents[] = {"Quill", "Brannoc", "Ilse Varn"};
constexpr u8 kRounds = std::size(kOpponents);

using Entry = RealmCup;

// ---- how it stands
enum State : u8 { kRegister = 1, kInProgress = 3, kFinish };
enum Text : i32 {  // of the texts of tournaments
  kNone = -1,
  kRegistrationOpen = 2,
  kUnderWay = 4,
  kFinished = 5,
  kPlacesLeft = 20,
  kRound = 22,
  kFinal = 23,
  kChooseTeam = 82,
  kRegistered = 84,
  kComeInTime = 100,
  kQuarter = 122
};
enum Color : u8 { kRed = 1, kGreen = 3, kGold = 4 };
State stateOf(const Entry& e) { return e.stage == Entry::kOpen ? kRegister : e.stage == Entry::kPlays ? kInProgress : kFinish; }
OutPacket& addStage(OutPacket& p, const Entry& e) {  // what it is called, and a note
  enum Kind : u8 { kPlain, kWithNumber };
  if (e.stage == Entry::kOpen)
    return p.AddInt32(kRegistrationOpen).AddUInt8(kGold).AddInt32(kPlacesLeft).AddUInt8(kWithNumber).AddInt32(11);
  if (e.stage != Entry::kPlays) return p.AddInt32(kFinished).AddUInt8(kRed).AddInt32(kNone).AddUInt8(kPlain).AddInt32(0);
  const bool isFinal = e.round + 1 == kRounds;
  p.AddInt32(kUnderWay).AddUInt8(kGreen).AddInt32(isFinal ? kFinal : kRound);
  return p.AddUInt8(isFinal ? kPlain : kWithNumber).AddInt32(e.round + 1);
}
i64 wait(const Peer& p, const Entry& e) { return e.stage == Entry::kPlays ? std::max(i64(e.opens - p.realm.now()), i64(0)) : 0; }

std::string nameOf(const Peer& p, u32 id) { return inWords(p, id == kCup ? 205510 : 205511); }
void sendCups(Peer& p, const Entry& e) {
  OutPacket list(TOURNAMENT_OPEN);
  list.AddUInt8(2).AddUInt32(kCup).AddString(nameOf(p, kCup));
  addStage(list, e).AddBool(e.stage <= Entry::kPlays).AddUInt32(kOther).AddString(nameOf(p, kOther));
  p.send(addStage(list, {Entry::kPlays, 1}).AddBool(false));
}
void sendCup(Peer& p, u32 id, const Entry& e) {
  OutPacket cup(TOURNAMENT_SELECT);
  cup.AddUInt32(id).AddString(nameOf(p, id));
  cup.AddString(inWords(p, 205307));
  addStage(cup.AddUInt8(stateOf(e)), e).AddString(inWords(p, 205306)).AddInt64(wait(p, e)).AddBool(true).AddUInt8(0);
  p.send(cup);
}
void sendTabs(Peer& p, u32 id, u8 first, const Entry& e) {
  enum Tab : u8 { kInformation, kRegisterTab, kPlayers, kOwnTeam, kEnter, kLeave, kSpectate, kSchedule, kTeams, kRewards };
  enum Shown : u8 { kHidden, kShown = 2 };
  const bool plays = id == kCup && e.stage == Entry::kPlays;
  const std::pair<Tab, bool> tabs[] = {{kInformation, true},
                                       {kRegisterTab, id == kCup && e.stage == Entry::kOpen},
                                       {kEnter, id == kCup && e.stage != Entry::kOpen},
                                       {kSchedule, plays},
                                       {kPlayers, true},
                                       {kTeams, id != kCup},
                                       {kOwnTeam, id != kCup},
                                       {kSpectate, true},
                                       {kRewards, true},
                                       {kLeave, plays}};
  OutPacket open(TOURNAMENT_INFO_REQUEST);
  open.AddUInt32(id).AddUInt8(plays ? u8(kEnter) : first).AddString(nameOf(p, id));
  open.AddUInt8(u8(std::size(tabs)));
  for (auto& [tab, isShown] : tabs) open.AddUInt8(tab).AddUInt8(isShown ? kShown : kHidden);
  p.send(open);
}
std::string clockAt(const Peer& p, f64 time) {
  const std::tm then = p.realm.clockAt(time);
  return formatted("{0:00}:{1:00}", then.tm_hour, then.tm_min);
}
void sendMatch(Peer& p, const Entry& e) {
  enum Enter : u8 { kSoon, kNow, kNoMatch, kOutOfIt };
  enum Result : u8 { kUnknown, kPlaysNow };
  const i64 seconds = wait(p, e);
  const Enter may = e.stage == Entry::kHasWon ? kNoMatch : e.stage == Entry::kIsOut ? kOutOfIt : seconds > 0 ? kSoon : kNow;
  const u8 round = std::min<u8>(e.round, kRounds - 1);
  OutPacket match(TOURNAMENT_ENTER_TAB);
  match.AddUInt32(round + 1).AddUInt8(may);
  match.AddUInt32(1).AddString(p.character->name).AddUInt8(kGold).AddInt32(-1).AddUInt8(kUnknown);
  match.AddUInt32(2).AddString(kOpponents[round]).AddUInt8(kRed).AddInt32(-1).AddUInt8(kUnknown);
  const i64 left = may == kSoon ? seconds : std::max(i64(e.opens + kOpenFor - p.realm.now()), i64(1));
  const std::string from = clockAt(p, e.opens), to = clockAt(p, e.opens + kOpenFor);
  p.send(match.AddString(from).AddString(to).AddInt64(left).AddInt32(kComeInTime));
}
void sendSchedule(Peer& p, const Entry& e) {
  OutPacket all(TOURNAMENT_SCHEDULE_TAB);
  all.AddBool(false).AddUInt8(kRounds);
  for (u8 round = 0; round < kRounds; ++round) {
    const i32 text = round == 2 ? kQuarter + 3 : kQuarter + round;
    const i64 seconds = round < e.round ? 0 : wait(p, e) + i64(round - e.round) * i64(kOpenFor);
    const std::string date = round < e.round ? p.realm.tables.text(p.account->language, "Tournament", kFinished)
                                             : clockAt(p, e.opens + (round - e.round) * kOpenFor);
    all.AddInt32(text).AddUInt8(0).AddInt32(0).AddString(date).AddInt64(seconds);
    all.AddUInt8(u8(4 >> round)).AddUInt8(round == e.round ? kGold : 0);
  }
  p.send(all);
}

// ---- how it goes
void showMatch(Peer& p) {  // when the next one begins, and how long one can enter
  constexpr i32 kBegins = 204370;
  auto& e = p.character->cup;
  if (e.stage != Entry::kPlays || e.isFighting) return;
  if (const f64 left = e.opens - p.realm.now(); left > 0)
    p.send(OutPacket(EVENT_TIMER).AddInt32(kBegins).AddUInt32(u32(std::ceil(left))));
  p.send(OutPacket(TOURNAMENT_NOTIFICATION_SHOW).AddInt64(i64(e.opens + kOpenFor - p.realm.now())));
}
void callToMatch(Peer& p) {
  constexpr i32 kYouMeet = 204371;
  constexpr u8 kWithText = 4, kMessage = 0;
  auto& e = p.character->cup;
  e.stage = Entry::kPlays, e.opens = p.realm.now() + std::max(kUntilMatch / p.realm.pace, 2.0);
  p.send(OutPacket(EVENT_NOTIFICATION).AddInt32(kYouMeet).AddUInt8(kWithText).AddUInt8(kMessage).AddString(kOpponents[e.round]));
  showMatch(p);
}
void endCup(Entry& e, Entry::Stage how, f64 when) { e.stage = how, e.opens = when + kNextCup; }
void lookAtCup(Peer& p) {  // its player may have missed the match, and there is a next cup
  if (!p.character) return;
  auto& e = p.character->cup;
  const f64 now = p.realm.now(), closes = e.opens + kOpenFor;
  if (e.stage == Entry::kPlays && !e.isFighting && now >= closes && p.isThere) {
    endCup(e, Entry::kIsOut, closes);
    tell(p, inWords(p, 205303));
  }
  if (e.stage > Entry::kPlays && now >= e.opens) e = {};
}
void matchIsOver(Peer& p, ArenaEnd how) {
  constexpr i32 kPlayedAgain = 205203;
  auto& e = p.character->cup;
  if (!std::exchange(e.isFighting, false)) return;  // it has left the cup meanwhile
  if (how == ArenaEnd::Missed) {
    p.send(OutPacket(EVENT_NOTIFICATION).AddInt32(kPlayedAgain).AddUInt8(0).AddUInt8(0));
    return callToMatch(p);
  }
  if (how == ArenaEnd::Lost) return endCup(e, Entry::kIsOut, p.realm.now());
  if (++e.round < kRounds) return callToMatch(p);
  endCup(e, Entry::kHasWon, p.realm.now());
  tellWorld(p, OutPacket(FIREWORKS).AddFloat(p.character->x).AddFloat(p.character->z));
  tell(p, inWords(p, 205304));
}
void enterMatch(Peer& p, Entry& e) {
  enum Result : u8 { kDone, kRefused };
  constexpr i32 kNotNow = 1008;
  const bool may = e.stage == Entry::kPlays && !e.isFighting && wait(p, e) == 0;
  OutPacket answer(TOURNAMENT_ENTER_MATCH);
  answer.AddUInt8(may ? kDone : kRefused);
  p.send(may ? answer : answer.AddInt32(kNotNow));
  if (!may) return;
  e.isFighting = true;
  p.send(OutPacket(TOURNAMENT_NOTIFICATION_SHOW).AddInt64(0));
  Arena::Enter(p, "match", e.round);
}
}  // namespace

void addTournaments(Realm& realm) {
  realm.dues.push_back(lookAtCup);
  realm.greetFriend = [before = realm.greetFriend](Peer& p) {
    if (before) before(p);
    showMatch(p);
  };
  auto on = [&realm](PacketCode code, auto f) {
    realm.on(code, [f](Peer& p, InPacket& in) {
      if (p.character) f(p, in, p.character->cup);
    });
  };
  on(TOURNAMENT_OPEN, [](Peer& p, InPacket& in, Entry& e) {
    if (in.GetBool()) sendCups(p, e);
  });
  on(TOURNAMENT_SELECT, [](Peer& p, InPacket& in, Entry& e) {
    const u32 id = in.GetUInt32();
    sendCup(p, id, id == kCup ? e : Entry{Entry::kPlays, 1});
  });
  on(TOURNAMENT_INFO_REQUEST, [](Peer& p, InPacket& in, Entry& e) {
    if (!in.GetBool()) return;
    const u32 id = in.GetUInt32();
    sendTabs(p, id, in.GetUInt8(), e);
  });
  on(TOURNAMENT_INFORMATION_TAB, [](Peer& p, InPacket& in, Entry& e) {
    const Entry shown = in.GetUInt32() == kCup ? e : Entry{Entry::kPlays, 1};
    OutPacket about(TOURNAMENT_INFORMATION_TAB);
    addStage(about.AddUInt8(stateOf(shown)), shown).AddString(inWords(p, 205306)).AddInt64(wait(p, shown));
    p.send(about.AddString(inWords(p, 205305)).AddString("").AddString("https://thornwater.example/cup"));
  });
  on(TOURNAMENT_REGISTER_TAB, [](Peer& p, InPacket&, Entry& e) {
    enum Panel : u8 { kSingle, kDone = 4 };
    const bool isOpen = e.stage == Entry::kOpen;
    p.send(OutPacket(TOURNAMENT_REGISTER_TAB)
               .AddUInt8(isOpen ? kSingle : kDone)
               .AddBool(isOpen)
               .AddInt32(isOpen ? 80 : kRegistered));
  });
  on(TOURNAMENT_REGISTER, [](Peer& p, InPacket&, Entry& e) {
    p.send(OutPacket(TOURNAMENT_REGISTER).AddUInt8(0));
    if (e.stage != Entry::kOpen) return;
    callToMatch(p);
    sendTabs(p, kCup, 0, e);
  });
  on(TOURNAMENT_UNREGISTER, [](Peer& p, InPacket&, Entry& e) {
    e = {};
    p.send(OutPacket(TOURNAMENT_UNREGISTER).AddUInt8(0));
    sendTabs(p, kCup, 0, e);
    p.send(OutPacket(TOURNAMENT_NOTIFICATION_SHOW).AddInt64(0));
  });
  on(TOURNAMENT_ENTER_TAB, [](Peer& p, InPacket&, Entry& e) { sendMatch(p, e); });
  on(TOURNAMENT_SCHEDULE_TAB, [](Peer& p, InPacket&, Entry& e) { sendSchedule(p, e); });
  on(TOURNAMENT_ENTER_MATCH, [](Peer& p, InPacket&, Entry& e) { enterMatch(p, e); });
  realm.arenaOver = [before = realm.arenaOver](Peer& p, sv play, ArenaEnd how) {
    if (before) before(p, play, how);
    if (play == "match") matchIsOver(p, how);
  };
}
