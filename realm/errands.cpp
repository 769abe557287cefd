// What there is to do each day: beasts to defeat that fit the character's level, from content/realm/errands.tsv.
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr u16 kDefeat = 2;                  // the text "Defeat {0} × {1}"
constexpr i64 kWeek = 7, kFirstMonday = 4;  // days
enum State : u8 { kRunning, kReached, kClaimed };

i32 doneOf(const RealmCharacter& c, const Errand& e) {
  auto count = c.today.defeated.find(e.creature);
  return count == c.today.defeated.end() ? 0 : std::min(count->second, e.amount);
}
State stateOf(const RealmCharacter& c, const Errand& e, size_t index) {
  return c.today.paidErrands.contains(index) ? kClaimed : doneOf(c, e) >= e.amount ? kReached : kRunning;
}
template <class F>
void eachErrand(Peer& p, F f) {  // of its character's level; what it has begun stays
  auto& all = p.realm.tables.errands;
  auto& c = *p.character;
  for (size_t i = 0; i < all.size(); ++i)
    if ((c.level >= all[i].from && c.level <= all[i].to) || doneOf(c, all[i])) f(i, all[i]);
}
i32 waiting(Peer& p) {  // rewards
  i32 count = 0;
  eachErrand(p, [&](size_t i, const Errand& e) { count += stateOf(*p.character, e, i) == kReached; });
  return count;
}
void addRow(OutPacket& row, const RealmCharacter& c, const Errand& e, size_t index) {
  enum : u8 { kNumber, kMonster };
  row.AddUInt16(kDefeat).AddInt32(e.creature).AddUInt8(kMonster);
  for (i32 unused = 0; unused < 2; ++unused) row.AddInt32(0).AddUInt8(kNumber);
  row.AddInt32(doneOf(c, e)).AddInt32(e.amount).AddString("").AddUInt8(stateOf(c, e, index));
  addRecord(row.AddUInt8(1), RealmTables::Get().fresh(e.reward, e.pieces));
}
void sendErrands(Peer& p, InPacket&) {
  if (!p.character) return;
  auto& c = *p.character;
  const i64 daysAfterThis = kWeek - 1 - (p.realm.today() - kFirstMonday) % kWeek;
  const i32 done = i32(c.today.paidErrands.size());
  OutPacket data(DAILY_QUEST_DATA), rows(DAILY_QUEST_DATA);
  u8 count = 0;
  eachErrand(p, [&](size_t i, const Errand& e) {
    rows.AddUInt32(u32(i + 1)).AddUInt32(1);
    addRow(rows, c, e, i);
    ++count;
  });
  data.AddUInt8(0)
      .AddInt64(p.realm.leftOfDay())
      .AddInt64(p.realm.leftOfDay(daysAfterThis))
      .AddInt32(std::max(count - done, 0))
      .AddInt32(done)
      .AddInt32(count)
      .AddInt32(c.errandsOfWeek)
      .AddInt32(std::max(i32(kWeek) * count, c.errandsOfWeek));
  data.AddBool(waiting(p) > 0).AddUInt8(count).AddArray(rows.Payload());
  p.send(data.AddUInt8(0));
}
void claim(Peer& p, InPacket&) {
  enum Result : u8 { kDone, kNothing, kBagFull = 4 };
  if (!p.character) return;
  u8 result = kNothing;
  i32 taken = 0;
  OutPacket records(GENERIC_WINDOW_REWARDS);
  eachErrand(p, [&](size_t i, const Errand& e) {
    if (stateOf(*p.character, e, i) != kReached) return;
    const RealmItem reward = p.realm.tables.fresh(e.reward, e.pieces);
    if (exchange(p, {.comes = {reward}}) != Missing::Nothing) return void(result = taken ? kDone : kBagFull);
    p.character->today.paidErrands.insert(i);
    ++p.character->errandsOfWeek;
    result = kDone;
    addRecord(records, reward);
    ++taken;
  });
  p.send(OutPacket(DAILY_QUEST_CLAIM).AddUInt8(result));
  if (taken) p.send(OutPacket(GENERIC_WINDOW_REWARDS).AddInt32(taken).AddArray(records.Payload()));
  tellErrands(p);
}
void showProgress(Peer& p, u16 creature = 0) {  // 0: of all
  eachErrand(p, [&](size_t i, const Errand& e) {
    if (creature && e.creature != creature) return;
    OutPacket row(DAILY_QUEST_INPROGRESS);
    row.AddUInt32(u32(i + 1)).AddUInt32(1);
    addRow(row, *p.character, e, i);
    p.send(row);
  });
  tellErrands(p);
}
void lookAtDay(Peer& p) {
  const i64 today = p.realm.today();
  if (!p.character || p.character->today.number == today) return;
  auto& c = *p.character;
  if ((today - kFirstMonday) / kWeek != (c.today.number - kFirstMonday) / kWeek) c.errandsOfWeek = 0;
  c.today = {.number = today};
  if (!p.isThere) return;
  showProgress(p);
  greetAchiever(p);
}
}  // namespace

void tellErrands(Peer& p) { p.send(OutPacket(DAILY_QUEST_STATE).AddInt32(waiting(p))); }
void countErrand(Peer& p, u16 creature) {
  ++p.character->today.defeated[creature];
  countDeed(p, Deed::Defeat);
  countDeed(p, Deed::DefeatOne, creature);
  showProgress(p, creature);
}
void addErrands(Realm& realm) {
  realm.dues.push_back(lookAtDay);
  realm.on(DAILY_QUEST_DATA, sendErrands);
  realm.on(DAILY_QUEST_CLAIM, claim);
}
