// The window of events, which leads to arenas, and what is announced of them.
#include "items/item_kind.h"
#include "realm/arena.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr u8 kUnlockedTiers = 2;

std::map<u8, const ArenaPlay*> eventsOf(u8 tab) {  // by id
  std::map<u8, const ArenaPlay*> all;
  for (auto& [name, play] : arenaPlays())
    if (play.event && play.event->tab == tab) all[play.event->id] = &play;
  return all;
}
const ArenaPlay* readEvent(InPacket& in) {
  const auto all = eventsOf(in.GetUInt8());
  const auto found = all.find(in.GetUInt8());
  return found == all.end() ? nullptr : found->second;
}

void sendEvents(Peer& p, InPacket& in) {
  const u8 tab = in.GetUInt8();
  const auto all = eventsOf(tab);
  OutPacket list(EVENT_DATA);
  list.AddUInt8(tab).AddUInt8(0).AddUInt8(u8(all.size()));
  for (auto& [id, play] : all) list.AddUInt8(id).AddInt64(p.realm.leftOf(play->event->closes)).AddBool(true);
  p.send(list);
}
OutPacket& addTickets(OutPacket& packet, const Peer& p, const ArenaEvent& e) {
  const i32 inBag = e.ticket ? owned(*p.character, e.ticket) : 0;
  return packet.AddInt32(e.ticket != 0).AddInt32(inBag).AddInt32(e.ticket != 0).AddInt32(e.ticket != 0);
}
void sendEvent(Peer& p, InPacket& in) {
  const ArenaPlay* play = readEvent(in);
  if (!p.character || !play) return;
  enum Disclaimer : u8 { kUsesTicket, kNone = 255 };
  const ArenaEvent& e = *play->event;
  if (e.ticket) lend(p, {.id = e.ticket, .durability = 3});
  OutPacket details(EVENT_SELECT);
  details.AddUInt8(e.tab).AddUInt8(e.id).AddBool(true).AddBool(e.isParty).AddInt32(e.least).AddInt32(e.most);
  addRecord(details, {.id = e.ticket ? e.ticket : u16(0xFFFF)});
  addTickets(details, p, e).AddBool(e.tiers > 0).AddUInt8(kUnlockedTiers - 1).AddUInt8(e.tiers).AddUInt8(0);
  p.send(details.AddUInt8(e.ticket ? kUsesTicket : kNone));
}
void sendConditions(Peer& p, InPacket& in) {
  const ArenaPlay* play = readEvent(in);
  if (!p.character || !play) return;
  constexpr i32 kHighest = 400;
  const ArenaEvent& e = *play->event;
  OutPacket conditions(EVENT_UPDATE_DATA);
  conditions.AddInt32(e.level).AddInt32(kHighest).AddBool(p.character->level >= e.level).AddUInt8(0);
  conditions.AddBool(true).AddUInt8(u8(1 + e.gifts.size()));
  addRecord(conditions, {.id = CURRENCY_TYPE::ZEN});
  for (u16 id : e.gifts) addRecord(conditions, {.id = id});
  p.send(addTickets(conditions.AddUInt8(1), p, e));
}
void enter(Peer& p, InPacket& in) {
  enum Result : u8 { kEntered, kClosed, kWrongLevel, kNoTicket };
  const ArenaPlay* play = readEvent(in);
  const u8 tier = in.GetUInt8();
  auto answer = [&](Result r) { p.send(OutPacket(EVENT_ENTER).AddUInt8(r)); };
  if (!p.character || !play || (tier && tier >= kUnlockedTiers)) return answer(kClosed);
  if (p.character->level < play->event->level) return answer(kWrongLevel);
  if (play->event->ticket && exchange(p, {.uses = {{play->event->ticket, 1}}}) != Missing::Nothing) return answer(kNoTicket);
  answer(kEntered);
  Arena::Enter(p, play->name, tier, play->event->ticket);
}

void announce(Peer& p) {  // one event after the other, with the minutes in which one can still enter
  constexpr u8 kIds[] = {0, 1, 2, 4};
  constexpr f64 kFirst = 20, kEvery = 90;
  if (!p.isThere) return;
  auto& [count, at] = p.character->announced;
  if (!at) at = p.realm.now() + kFirst;
  if (p.realm.now() < at) return;
  at = p.realm.now() + kEvery;
  const size_t next = count++ % std::size(kIds);
  const i64 left = p.realm.leftOf(eventsOf(0).at(kIds[next])->event->closes);
  p.send(OutPacket(EVENT_TIME_MESSAGE).AddUInt16(u16(2 * next + 1)).AddUInt32(u32((left + 59) / 60)));
  p.send(OutPacket(NEW_EVENT_ICON_STATE).AddBool(true));
}
}  // namespace

void addEvents(Realm& realm) {
  realm.dues.push_back(announce);
  realm.on(EVENT_DATA, sendEvents);
  realm.on(EVENT_SELECT, sendEvent);
  realm.on(EVENT_UPDATE_DATA, sendConditions);
  realm.on(EVENT_ENTER, enter);
}
