// The timed events, each as a short play for whoever enters it alone.
#include "net/packet_text.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 kEmberGate = 11, kSinkingRing = 18;
struct Step {
  f64 at;  // seconds after the one before
  const char* packet;
};
constexpr Step kGatePlay[] = {
    {3, "ZONE_ATTRIBUTE u8 4 bool true i32 167 124 167 131"},  // the bridge is closed until it begins
    {0, "AUTOMATIC_MOVE u8 0 f32 165 128"},
    {4, "ZONE_ATTRIBUTE u8 4 bool false i32 167 124 167 131"},
    {0, "TIMER u8 1 u32 240"},
    {0, "EVENT_STATE u8 0 3 1"},
    {0, "EVENT_REDSPIRE_MONSTER i32 0 5"},
    {3, "EVENT_REDSPIRE_MONSTER i32 2 5"},
    {3, "EVENT_REDSPIRE_MONSTER i32 5 5"},
    {1, "EVENT_STATE u8 0 3 2"},
    {5, "EVENT_STATE u8 0 3 3"},
    {5, "EVENT_REDSPIRE_MESSAGE u8 4 str Brannoc"},
    {0, "EVENT_STATE u8 0 3 4"},
    {0, "EVENT_REDSPIRE_MONSTER i32 1 3"},
    {4, "EVENT_STATE u8 0 3 5"},
    {5, "EVENT_REDSPIRE_MESSAGE u8 6 str Ilse"},
    {0, "EVENT_STATE u8 0 3 6"},
    {0, "EVENT_REDSPIRE_WEAPON u32 4294967295 u8 0 f32 160 129 u8 3"},
};
constexpr Step kGateEnd[] = {
    {8, "EVENT_STATE u8 0 3 7"}, {3, "EVENT_STATE u8 0 3 8"},
    {0, "TIMER u8 0"},           {0, "EVENT_REDSPIRE_SCORE bool true i64 18240000 96500 i32 1240"},
    {1, "EVENT_STATE u8 0 4 0"}, {0, "EVENT_TIMER i32 204330 u32 12"},
};
constexpr Step kRingPlay[] = {
    {3, "TIMER u8 1 u32 60"},
    {0, "EVENT_STATE u8 2 3 0"},
    {3, "EVENT_WILDSPIRE_KILLS i32 2 9"},
    {3, "EVENT_WILDSPIRE_ZONE u8 0 0"},
    {6, "EVENT_WILDSPIRE_ZONE u8 0 1"},
    {4, "EVENT_WILDSPIRE_KILLS i32 5 9"},
    {3, "EVENT_WILDSPIRE_ZONE u8 1 0"},
    {6, "EVENT_WILDSPIRE_ZONE u8 1 1"},
    {5, "EVENT_WILDSPIRE_KILLS i32 9 9"},
    {3, "EVENT_STATE u8 2 4 0"},
    {0, "TIMER u8 0"},
    {1, "EVENT_WILDSPIRE_SCORE bool true i64 6400000 i32 52000 85"},
    {0, "EVENT_TIMER i32 204330 u32 15"},
};
constexpr Step kLanternPlay[] = {
    {1, "TIMER u8 1 u32 20"},
    {0, "EVENT_STATE u8 1 3 0"},
    {20, "EVENT_STATE u8 1 4 0"},
    {1,
     "EVENT_FIENDCOURT_RANKING u8 1 3 str Quill i32 1840 i64 9120000 48000 str You i32 1712 i64 8480000 45200"
     " str \"Ilse Varn\" i32 960 i64 4410000 21000 str You i32 1712 i64 8480000 45200"},
};
constexpr Step kMirrorPlay[] = {
    {1, "RAZEVEDARODA_STATE u8 2 u32 24"},
    {0, "RAZEVEDARODA_PLAYERS_POSITION u8 80 84"},
    {4, "RAZEVEDARODA_ENEMIES_POSITION u8 25"},
    {4, "RAZEVEDARODA_ENEMIES_POSITION u8 55"},
    {2, "RAZEVEDARODA_BOSS_POSITION u8 30"},
    {4, "RAZEVEDARODA_ENEMIES_POSITION u8 100"},
    {0, "RAZEVEDARODA_ENEMIES_COUNT u8 1"},
    {8, "RAZEVEDARODA_STATE u8 3"},
    {0, "RAZEVEDARODA_RESULT u8 0"},
};

struct Event {
  i64 seconds;  // until it opens or closes
  bool open, party;
  i32 least, most, level;  // players; level: −1 for any
  u16 ticket;              // 0: it takes none
  u16 world;               // of its arena; 0: it comes to where one is
  f32 x, z;
  std::span<const Step> play;
};
const Event kArenas[] = {
    {5460, true, false, 1, 5, 1, 7398, kEmberGate, 161, 128, kGatePlay},
    {1500, true, false, 1, 10, -1, 0, 0, 0, 0, kLanternPlay},
    {3000, true, false, 1, 10, -1, 7400, kSinkingRing, 30, 92, kRingPlay},
    {0, true, true, 1, 5, 1, 0, 0, 0, 0, kMirrorPlay},
};
const Event kWars[] = {{262800, false, false, 20, 100, 200, 0, 0, 0, 0, {}}, {93600, false, false, 10, 60, 200, 0, 0, 0, 0, {}}};

std::span<const Event> eventsOf(u8 type) {
  return type == 0 ? std::span(kArenas) : type == 2 ? std::span(kWars) : std::span<const Event>();
}
const Event* readEvent(InPacket& in) {
  auto all = eventsOf(in.GetUInt8());
  const u8 id = in.GetUInt8();
  return id < all.size() ? &all[id] : nullptr;
}

void run(Peer& p, u16 world, std::span<const Step> steps) {  // ends when the player goes elsewhere
  if (steps.empty()) return;
  p.after(steps[0].at, [=](Peer& later) {
    if (!later.character || later.character->world != world) return;
    later.send(ParsePacket(steps[0].packet, true));
    run(later, world, steps.subspan(1));
  });
}
void backToTown(Peer& p, f64 seconds, u16 from) {
  p.after(seconds, [from](Peer& later) {
    if (later.character && later.character->world == from) arrive(later, 0, 128, 120);
  });
}

void sendEvents(Peer& p, InPacket& in) {
  const u8 type = in.GetUInt8();
  auto all = eventsOf(type);
  OutPacket list(EVENT_DATA);
  list.AddUInt8(type).AddUInt8(0).AddUInt8(u8(all.size()));
  for (u8 id = 0; auto& e : all) list.AddUInt8(id++).AddInt64(e.seconds).AddBool(e.open);
  p.send(list);
}
OutPacket& addTickets(OutPacket& packet, const Event& e) {
  constexpr i32 kOwned = 4;
  return packet.AddInt32(e.ticket != 0).AddInt32(e.ticket ? kOwned : 0).AddInt32(e.ticket != 0).AddInt32(e.ticket != 0);
}
void sendEvent(Peer& p, InPacket& in) {
  const Bytes key = in.Payload();
  const Event* e = readEvent(in);
  if (!e) return;
  OutPacket details(EVENT_SELECT);
  details.AddUInt8(key[0]).AddUInt8(key[1]).AddBool(e->open).AddBool(e->party).AddInt32(e->least).AddInt32(e->most);
  addRecord(details, {.id = e->ticket ? e->ticket : u16(0xFFFF)});
  const bool hasTiers = e->world != 0;
  p.send(
      addTickets(details, *e).AddBool(hasTiers).AddUInt8(1).AddUInt8(hasTiers ? 4 : 0).AddUInt8(0).AddUInt8(e->ticket ? 0 : 255));
}
void sendConditions(Peer& p, InPacket& in) {
  const Event* e = readEvent(in);
  if (!e) return;
  constexpr u16 kRewards[] = {7281, 7170, 7181, 7184, 7183, 7171, 7169};
  OutPacket conditions(EVENT_UPDATE_DATA);
  conditions.AddInt32(e->level).AddInt32(400).AddBool(true).AddUInt8(0).AddBool(true).AddUInt8(u8(std::size(kRewards)));
  for (u16 id : kRewards) addRecord(conditions, {.id = id});
  p.send(addTickets(conditions.AddUInt8(1), *e));
}
void enter(Peer& p, InPacket& in) {
  const Event* e = readEvent(in);
  if (!p.character || !e || !e->open) return p.send(OutPacket(EVENT_ENTER).AddUInt8(1));
  p.send(OutPacket(EVENT_ENTER).AddUInt8(0));
  if (e->world) arrive(p, e->world, e->x, e->z);
  run(p, p.character->world, e->play);
  if (e->world == kSinkingRing) backToTown(p, 55, kSinkingRing);
}
void takeWeapon(Peer& p, InPacket&) {
  if (!p.character || p.character->world != kEmberGate) return;
  p.send(OutPacket(EVENT_REDSPIRE_WEAPON).AddUInt32(p.account->unitIndex()).AddUInt8(0).AddFloat(0).AddFloat(0).AddUInt8(0));
  p.send(OutPacket(EVENT_REDSPIRE_MESSAGE).AddUInt8(8).AddString(p.character->name));
  run(p, kEmberGate, kGateEnd);
  backToTown(p, 25, kEmberGate);
}

void announce(Peer& p) {  // one event after the other
  constexpr u16 kKinds = 6;
  constexpr f64 kEvery = 90;
  const u16 kind = u16(p.announced++ % kKinds);
  p.send(OutPacket(EVENT_TIME_MESSAGE).AddUInt16(kind).AddUInt32(5));
  p.send(OutPacket(NEW_EVENT_ICON_STATE).AddBool(kind % 2 == 1));
  p.after(kEvery, announce);
}
}  // namespace

void greetEvents(Peer& p) {
  if (p.announced == 0) p.after(20, announce), p.announced = 1;
}
void addEvents(Realm& realm) {
  realm.on(EVENT_DATA, sendEvents);
  realm.on(EVENT_SELECT, sendEvent);
  realm.on(EVENT_UPDATE_DATA, sendConditions);
  realm.on(EVENT_ENTER, enter);
  realm.on(EVENT_REDSPIRE_WEAPON_GET, takeWeapon);
}
