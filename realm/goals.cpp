// Goals with rewards: those of a life, which grow in steps, and those that the minutes of an evening reach.
// content/realm/goals.tsv has them.
#include "realm/items.h"

using enum PacketCode;

namespace {
enum State : u8 { kRunning, kReached, kClaimed };
struct List {
  PacketCode progress;
  u8 notice;  // kind of it
};
constexpr List kLife{ACHIEVEMENTS_INPROGRESS, 0}, kEvening{DAILY_PLAYTIME_INPROGRESS, 2};
const List& listOf(const Goal& g) { return g.isOfLife ? kLife : kEvening; }

i32 amountOf(const RealmCharacter& c, const Goal& g) {
  if (g.condition == Deed::Level) return c.level;
  auto& all = g.isOfLife ? c.deeds : c.today.deeds;
  auto deeds = all.find({g.condition, g.about});
  return deeds == all.end() ? 0 : deeds->second;
}
size_t claimedOf(const RealmCharacter& c, const Goal& g) {
  auto& all = g.isOfLife ? c.claimed : c.today.claimed;
  auto steps = all.find(g.id);
  return steps == all.end() ? 0 : steps->second;
}
State stateOf(const RealmCharacter& c, const Goal& g, size_t step) {
  return step < claimedOf(c, g) ? kClaimed : amountOf(c, g) >= g.steps[step].amount ? kReached : kRunning;
}
bool isWaiting(const RealmCharacter& c, const Goal& g) {
  const size_t step = claimedOf(c, g);
  return step < g.steps.size() && stateOf(c, g, step) == kReached;
}
template <class F>
void eachGoal(const Peer& p, bool ofLife, F f) {
  for (auto& g : p.realm.tables.goals)
    if (g.isOfLife == ofLife) f(g);
}
i32 waiting(const Peer& p, bool ofLife) {
  i32 count = 0;
  eachGoal(p, ofLife, [&](const Goal& g) { count += isWaiting(*p.character, g); });
  return count;
}
i32 pointsOf(const RealmCharacter& c) {
  constexpr i32 kAStep = 10;
  i32 points = 0;
  for (auto& [goal, steps] : c.claimed) points += kAStep * i32(steps);
  return points;
}

// ---- as packets tell it
OutPacket& addKey(OutPacket& p, const Goal& g, size_t step) { return p.AddUInt32(g.id).AddUInt32(u32(step + 1)); }
OutPacket& addCondition(OutPacket& p, const Goal& g) {
  p.AddUInt16(u16(g.condition)).AddInt32(g.about).AddUInt8(g.naming);
  return p.AddInt32(0).AddUInt8(0).AddInt32(0).AddUInt8(0);
}
std::string dayOf(const Peer& p, const Goal& g, size_t step) {  // when it was reached, the same in all languages
  const auto& all = p.character->reached;
  const auto at = all.find({g.id, step});
  if (at == all.end()) return "";
  const std::tm then = p.realm.clockAt(at->second);
  return str(then.tm_mday, ".", then.tm_mon + 1, ".", then.tm_year + 1900);
}
OutPacket& addRow(OutPacket& row, const Peer& p, const Goal& g, size_t step) {
  auto& c = *p.character;
  auto& s = g.steps[step];
  const State state = stateOf(c, g, step);
  addCondition(row, g).AddInt32(std::min(amountOf(c, g), s.amount)).AddInt32(s.amount);
  row.AddString(state == kClaimed ? dayOf(p, g, step) : "").AddUInt8(state).AddUInt8(1);
  return addRecord(row, RealmTables::Get().fresh(s.reward, s.pieces));
}
void tellWaiting(Peer& p) {
  const i32 ofLife = waiting(p, true);
  p.send(OutPacket(ACHIEVEMENTS_STATE).AddInt32(ofLife).AddInt32(pointsOf(*p.character)).AddBool(ofLife > 0));
  p.send(OutPacket(DAILY_PLAYTIME_STATE).AddInt32(waiting(p, false)));
}
void sendLife(Peer& p, InPacket& in) {
  constexpr i32 kRowsAPage = 5;
  if (!p.character) return;
  auto& c = *p.character;
  const bool running = in.GetUInt8() != 0;
  const i32 page = std::max(in.GetInt32(), 1);
  OutPacket rows(ACHIEVEMENTS_DATA), data(ACHIEVEMENTS_DATA);
  i32 found = 0;
  u8 shown = 0;
  auto add = [&](const Goal& g, size_t step) {
    if (found++ / kRowsAPage + 1 == page) addRow(addKey(rows, g, step), p, g, step), ++shown;
  };
  eachGoal(p, true, [&](const Goal& g) {
    const size_t claimed = claimedOf(c, g);
    if (running && claimed < g.steps.size()) add(g, claimed);
    for (size_t step = 0; !running && step < claimed; ++step) add(g, step);
  });
  data.AddInt32(pointsOf(c)).AddBool(waiting(p, true) > 0).AddUInt8(running).AddInt32(page);
  p.send(data.AddInt32(std::max((found + kRowsAPage - 1) / kRowsAPage, 1)).AddUInt8(shown).AddArray(rows.Payload()));
}
void sendEvening(Peer& p, InPacket&) {
  if (!p.character) return;
  OutPacket rows(DAILY_PLAYTIME_DATA), data(DAILY_PLAYTIME_DATA);
  u8 count = 0;
  eachGoal(p, false, [&](const Goal& g) { addRow(addKey(rows, g, 0), p, g, 0), ++count; });
  data.AddUInt8(0).AddInt64(p.realm.leftOfDay()).AddBool(waiting(p, false) > 0);
  p.send(data.AddUInt8(count).AddArray(rows.Payload()));
}

// ---- rewards
enum Result : u8 { kDone, kNothing, kNotYet, kLater, kBagFull };
Result take(Peer& p, const Goal& g) {
  auto& c = *p.character;
  const size_t step = claimedOf(c, g);
  if (!isWaiting(c, g)) return step == g.steps.size() ? kNothing : kNotYet;
  auto& s = g.steps[step];
  if (exchange(p, {.comes = {p.realm.tables.fresh(s.reward, s.pieces)}}) != Missing::Nothing) return kBagFull;
  ++(g.isOfLife ? c.claimed : c.today.claimed)[g.id];
  c.reached.try_emplace({g.id, step}, p.realm.now());  // some were before anybody counted
  return kDone;
}
Result takeAll(Peer& p, bool ofLife) {
  Result result = kNothing;
  eachGoal(p, ofLife, [&](const Goal& g) {
    while (isWaiting(*p.character, g) && result != kBagFull) result = take(p, g);
  });
  return result;
}
void claim(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u32 id = in.GetUInt32(), step = in.GetUInt32();
  auto& all = p.realm.tables.goals;
  auto g = std::ranges::find(all, id, &Goal::id);
  const bool isOld = g == all.end() || step != claimedOf(*p.character, *g) + 1;
  const Result result = isOld ? kNothing : take(p, *g);
  OutPacket answer(ACHIEVEMENTS_CLAIM);
  answer.AddUInt32(id).AddUInt32(step).AddUInt8(result);
  if (result == kDone) {
    const bool more = step < g->steps.size();
    answer.AddBool(more);
    if (more) addRow(addKey(answer, *g, step), p, *g, step);
  }
  p.send(answer);
  tellWaiting(p);
}
template <PacketCode code, bool ofLife>
void claimAll(Peer& p, InPacket&) {
  if (!p.character) return;
  p.send(OutPacket(code).AddUInt8(takeAll(p, ofLife)));
  tellWaiting(p);
}

void countMinutes(Peer& p) {
  const f64 passed = p.realm.now() - std::exchange(p.timedAt, p.realm.now());
  if (!p.isThere) return;
  f64& minute = p.character->minute;
  minute += passed;
  if (const i32 over = i32(minute / 60)) minute -= 60 * over, countDeed(p, Deed::Minutes, 0, over);
}
}  // namespace

void countDeed(Peer& p, Deed deed, i32 about, i32 amount) {
  auto& c = *p.character;
  for (auto* deeds : {&c.deeds, &c.today.deeds}) (*deeds)[{deed, about}] += amount;
  bool reached = false;
  for (auto& g : p.realm.tables.goals) {
    const size_t step = claimedOf(c, g);
    if (g.condition != deed || g.about != about || step == g.steps.size()) continue;
    OutPacket row(listOf(g).progress);
    p.send(addRow(addKey(row, g, step), p, g, step));
    const i32 now = amountOf(c, g);
    auto isReached = [&](const Goal::Step& s) { return now - amount < s.amount && now >= s.amount; };
    for (size_t i = step; i < g.steps.size(); ++i)  // later ones, too, while the reward of this one waits
      if (isReached(g.steps[i])) c.reached[{g.id, i}] = p.realm.now();
    if (!isReached(g.steps[step])) continue;
    reached = true;
    OutPacket notice(ACHIEVEMENTS_NOTIFICATION);
    p.send(addCondition(addKey(notice.AddUInt8(listOf(g).notice), g, step), g).AddInt32(g.steps[step].amount));
  }
  if (reached) tellWaiting(p);
}
void greetAchiever(Peer& p) { tellWaiting(p); }
void addGoals(Realm& realm) {
  realm.dues.push_back(countMinutes);
  realm.on(ACHIEVEMENTS_DATA, sendLife);
  realm.on(ACHIEVEMENTS_CLAIM, claim);
  realm.on(ACHIEVEMENTS_CLAIMALL, claimAll<ACHIEVEMENTS_CLAIMALL, true>);
  realm.on(DAILY_PLAYTIME_DATA, sendEvening);
  realm.on(DAILY_PLAYTIME_CLAIM, claimAll<DAILY_PLAYTIME_CLAIM, false>);
}
