// What neighbours ask of a player, and what they do beside it: trades, duels, following, hunting.
#include "realm/arena.h"

using enum PacketCode;

namespace {
constexpr i32 kGrown = 20;  // nobody disturbs those below this level

void ask(Peer& p, f64 seconds, PacketCode question, u32 who) {
  constexpr i32 kPatience = 30;  // seconds
  constexpr f64 kLater = 30;
  p.after(seconds, [=](Peer& q) {
    if (q.arena) return ask(q, kLater, question, who);  // not in the middle of a fight
    if (q.character && q.character->level >= kGrown && q.character->world == 0 && isNews(q, i32(question)))
      q.send(OutPacket(question).AddUInt8(0).AddUInt32(who).AddString(neighbourName(who)).AddInt32(kPatience));
  });
}

struct Duel {  // to be watched
  const char *first, *second;
};
constexpr Duel kDuels[] = {{"Brannoc", "Maren"}, {"Quill", "Old Tam"}};
void watch(Peer& p, InPacket& in) {
  enum Answer : u8 { kWatches, kOver };
  constexpr u32 kUnits = kFirstNeighbour + 100;  // they fight elsewhere
  const size_t which = size_t(in.GetInt32()) - 1;
  if (which >= std::size(kDuels)) return p.send(OutPacket(DUEL_SPECTATOR).AddUInt8(kOver));
  auto& [first, second] = kDuels[which];
  p.send(OutPacket(DUEL_SPECTATOR)
             .AddUInt8(kWatches)
             .AddUInt32(kUnits)
             .AddUInt32(kUnits + 1)
             .AddString(first)
             .AddString(second)
             .AddInt32(4)
             .AddInt32(3));
  for (i32 more = 1; more <= 4; ++more)
    p.after(5 * more, [more](Peer& q) {
      q.send(OutPacket(DUEL_SCORE).AddUInt32(kUnits).AddUInt32(kUnits + 1).AddInt32(4 + more).AddInt32(3 + more / 2));
    });
}

Vec2 besidePlayer(const Peer& p, size_t slot) {
  auto& c = *p.character;
  return {c.x + (slot % 2 ? 1.6f : -1.6f), c.z - 0.8f * f32(slot)};
}
}  // namespace

void showDuels(Peer& p) {
  OutPacket list(DUEL_LIST);
  for (i32 id = 0; auto& d : kDuels) list.AddInt32(++id).AddString(d.first).AddString(d.second);
  p.send(list);
}
void keepCompany(Peer& p) {
  constexpr f32 kFar = 3;  // tiles that it may go before they come after it
  if (!p.character || p.character->world != 0 || p.party.empty() || p.arena) return;
  const Vec2 here{p.character->x, p.character->z};
  if (std::hypot(here.x - p.followed.x, here.y - p.followed.y) < kFar) return;
  p.followed = here;
  for (size_t slot = 0; slot < p.party.size(); ++slot)
    if (neighbourName(p.party[slot])) {
      const Vec2 to = besidePlayer(p, slot);
      tellWorld(p, OutPacket(WALK).AddUInt32(p.party[slot]).AddUInt8(1).AddFloat(to.x).AddFloat(to.y));
    }
  showParty(p, false);
}
void showParty(Peer& p, bool onMap) {
  if (!p.character || p.party.empty()) return;
  OutPacket places(onMap ? MINIMAP_PARTY : PARTY_POSITION), quests(PARTY_ONQUEST);
  for (size_t slot = 0; slot < p.party.size(); ++slot) {
    const char* name = neighbourName(p.party[slot]);
    const Vec2 at = name ? besidePlayer(p, slot) : Vec2{p.character->x, p.character->z};
    if (!onMap) places.AddUInt8(u8(slot)).AddUInt16(p.character->world);
    else if (name) places.AddUInt32(p.party[slot]).AddString(name);
    else continue;
    places.AddFloat(at.x).AddFloat(at.y);
    quests.AddUInt8(u8(slot)).AddBool(p.party[slot] == kTrader);
  }
  p.send(places);
  if (!onMap) p.send(quests);
}

void addCompany(Realm& realm) {
  realm.greetTown = [before = realm.greetTown](Peer& p) {
    before(p);
    if (p.lives) return;
    ask(p, 150, TRADE_ANSWER, kTrader);
    ask(p, 330, DUEL_ANSWER, kDuellist);
    ask(p, 480, BATTLE_SOCCER_ANSWER, kTrader);
  };
  realm.on(DUEL_REQUEST, [](Peer& p, InPacket& in) {
    enum Result : u8 { kAsked, kNobody };
    const u32 unit = in.GetUInt32();
    const bool isFree = p.character && !p.arena && neighbour(unit);
    p.send(OutPacket(DUEL_REQUEST).AddUInt8(isFree ? kAsked : kNobody));
    if (isFree) Arena::Duel(p, unit);
  });
  realm.on(DUEL_ANSWER, [](Peer& p, InPacket& in) {
    if (in.GetUInt8() == 1) Arena::Duel(p, kDuellist);
  });
  realm.on(DUEL_SPECTATOR, watch);
  realm.on(BATTLE_SOCCER_REQUEST, [](Peer& p, InPacket& in) {
    enum Result : u8 { kAsked, kImpossible, kPlaysAlready = 4 };
    const Result result = !neighbourName(in.GetUInt32()) ? kImpossible : p.arena ? kPlaysAlready : kAsked;
    p.send(OutPacket(BATTLE_SOCCER_REQUEST).AddUInt8(result));
    if (result != kAsked) return;
    p.after(2, [](Peer& q) {
      constexpr u8 kDeclined = 1;
      if (roll(0, 4) == 0) q.send(OutPacket(BATTLE_SOCCER_ANSWER).AddUInt8(kDeclined));
      else Arena::Enter(q, "soccer");
    });
  });
  realm.on(BATTLE_SOCCER_ANSWER, [](Peer& p, InPacket& in) {
    if (in.GetUInt8() == 1) Arena::Enter(p, "soccer");
  });
}
