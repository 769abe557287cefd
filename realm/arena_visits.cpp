// How players come into an arena and out of it again. Whoever loses the link is waited for.
#include "net/packet_text.h"
#include "realm/arena.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr f64 kPatience = 60;  // seconds
enum Text : i32 { kBackIn = 204330, kGoesOn = 205200, kMissed, kTicketIsBack };

RealmPlace placeOf(const RealmCharacter& c) { return {c.world, c.x, c.z}; }
void stand(RealmCharacter& c, const RealmPlace& at) { c.world = at.world, c.x = at.x, c.z = at.z; }
void say(Peer& p, Text text) {  // in the chat
  constexpr u8 kPlain = 0, kChat = 2, kNotice = 5;
  constexpr i32 kWhite = 0;
  p.send(OutPacket(EVENT_NOTIFICATION).AddInt32(text).AddUInt8(kPlain).AddUInt8(kChat).AddUInt8(kNotice).AddInt32(kWhite));
}
}  // namespace

Arena::Arena(Peer& p, const ArenaPlay& play, i32 tier, u32 opponent)
    : player_(&p), play_(play), start_(play.start.value_or(placeOf(*p.character))), tier_(tier), opponent_(opponent) {}
void Arena::Duel(Peer& p, u32 neighbour) {
  if (!p.character || p.arena) return;
  p.arena = std::make_shared<Arena>(p, arenaPlays().at("duel"), 0, neighbour);
  p.arena->Begin();
}
void Arena::Enter(Peer& p, sv name, i32 tier, u16 ticket) {
  const auto play = arenaPlays().find(name);
  if (!p.character || play == arenaPlays().end()) return;
  if (!play->second.start) return Duel(p, kDuellist);
  const auto from = p.character->cameFrom.value_or(placeOf(*p.character));
  p.character->cameFrom = {};  // from one arena into the next
  Leave(p);
  const RealmPlace& start = *play->second.start;
  p.arena = std::make_shared<Arena>(p, play->second, tier);
  p.arena->ticket_ = ticket;
  p.character->cameFrom = from;
  arrive(p, start.world, start.x, start.z);
}
void Arena::Arrive(Peer& p) {
  if (!p.arena) return;
  if (p.character->world != p.arena->Start().world || p.arena->isMissed_) return Leave(p);
  if (!p.arena->step_) return p.arena->Begin();
  p.arena->LetFight(true);
  for (auto& f : p.arena->fighters_) p.arena->Show(f);
  if (p.arena->lostAt_) p.arena->GoOn();
}
void Arena::Leave(Peer& p) {
  const auto arena = p.arena;  // lives until this function returns
  if (!arena) return;
  const bool isDead = isAway(p);  // then it wakes up at home
  const ArenaEnd how = arena->End();
  if (const auto back = std::exchange(p.character->cameFrom, {}); back && p.character->world == arena->Start().world && !isDead)
    arrive(p, back->world, back->x, back->z);
  if (p.realm.arenaOver) p.realm.arenaOver(p, arena->play_.name, how);
}
void Arena::GiveUp(Peer& p) {
  const auto arena = p.arena;
  if (!arena) return;
  const ArenaEnd how = arena->End();
  if (p.realm.arenaOver) p.realm.arenaOver(p, arena->play_.name, how);
}
ArenaEnd Arena::End() {
  Peer& p = *player_;
  if (play_.Step("left")) Go("left");
  p.arena = nullptr;
  p.send(OutPacket(TIMER).AddUInt8(0).AddUInt32(0));
  p.send(OutPacket(EVENT_TIMER).AddInt32(0).AddUInt32(0));
  for (auto& f : fighters_) Dismiss(f);
  LetFight(false);
  if (!isMissed_ || isRewarded_ || leaves_) return counted_["won"] > 0 ? ArenaEnd::Won : ArenaEnd::Lost;
  say(p, ticket_ ? kTicketIsBack : kMissed);
  if (ticket_) Give({.id = ticket_});
  return ArenaEnd::Missed;
}
void Arena::LeaveAfter(f64 seconds) {
  leaves_ = Now() + seconds;
  SendWayHome();
}
void Arena::SendWayHome() {
  if (play_.start && leaves_)
    player_->send(OutPacket(EVENT_TIMER).AddInt32(kBackIn).AddUInt32(u32(std::ceil(std::max(*leaves_ - Now(), 0.0)))));
}
void Arena::Give(const RealmItem& item) {
  giveOwed(*player_, item);
  tellGain(*player_, item);
}

// ---- a lost link
void Arena::Wait(Peer& p) {
  if (!p.arena) return;
  if (!p.arena->lostAt_) p.arena->lostAt_ = p.realm.now();  // else its player hasn't been there since the last time
  p.arena->player_ = nullptr;
  p.realm.waiting[p.character->id] = std::exchange(p.arena, nullptr);
}
void Arena::Return(Peer& p) {
  auto& c = *p.character;
  for (auto& other : p.realm.peers)
    if (other->character == &c) Wait(*other);  // nobody has noticed yet that its link is lost
  if (auto waiting = p.realm.waiting.extract(c.id)) {
    p.arena = waiting.mapped();
    p.arena->player_ = &p;
    p.arena->isMissed_ = p.realm.now() - *p.arena->lostAt_ > kPatience;
  }
  const bool goesOn = p.arena && !p.arena->isMissed_;
  if (c.powers[kLife] <= 0 && std::exchange(c.powers, {}) != decltype(c.powers){})  // it fell, and wakes up now
    stand(c, goesOn ? p.arena->Start() : RealmPlace());
  if (goesOn) return;
  if (const auto back = std::exchange(c.cameFrom, {})) stand(c, *back);
}
void Arena::GoOn() {
  waited_ += player_->realm.now() - *std::exchange(lostAt_, {});
  say(*player_, kGoesOn);
  if (isClockShown_) SendClock();  // first: it clears what stands below it
  for (auto& t : told_) player_->send(ParsePacket(filledIn(t.packet, [&](sv word) { return Value(word, {}); }), true));
  SendWayHome();
  Tick();
}
