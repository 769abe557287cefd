// What a character is told of itself: stats, free points and what follows from them, effects, the potions on its keys.
#include "realm/costs.h"
#include "realm/effects.h"
#include "realm/fights.h"

using enum PacketCode;

namespace {
enum Colors : u8 { kWhite = 0, kBlue = 1, kGold = 3 };
struct Value {  // a row of the stat sheets
  i32 text;     // of CharacterStatToolTip
  u8 section, format, color;
  const char* shown;
  f32 base, aLevel = 0;
  std::array<f32, 4> aPoint = {};         // by Stat
  f32 spread = 0;                         // the second value is so much higher
  f32 (*counted)(const Peer&) = nullptr;  // as fights have it; base and what follows it are for what they don't know
};
constexpr f32 kSpread = f32(kHardest) / kWeakest - 1;
f32 weakestBlow(const Peer& p) { return strengthOf(p) * kWeakest / 100; }
f32 weakestSpell(const Peer& p) { return isMagician(p.realm.tables, p.character->classId) ? weakestBlow(p) : 0; }
constexpr Value kValues[] = {
    {1, 0, 1, kBlue, "{0} - {1}", 0, 0, {}, kSpread, weakestBlow},
    {2, 0, 1, kBlue, "{0} - {1}", 0, 0, {}, kSpread, weakestSpell},
    {4, 0, 0, kWhite, "{0}", 10, 0, {0, 0.1f, 0, 0}},
    {5, 0, 0, kWhite, "{0}", 0, 0, {}, 0, [](const Peer& p) { return hitRateOf(p).value; }},
    {6, 0, 2, kGold, "{0}%", 0, 0, {}, 0, [](const Peer& p) { return kCriticals + hitRateOf(p).Beyond(); }},
    {8, 0, 2, kGold, "{0}%", kExcellents},
    {19, 0, 0, kWhite, "{0}%", 0},
    {21, 0, 0, kWhite, "{0}", 15},
    {10, 1, 0, kBlue, "{0}", 0, 0, {}, 0, [](const Peer& p) { return f32(armourOf(p)); }},
    {11, 1, 0, kWhite, "{0}", 10, 1, {0, 0.4f, 0, 0}},
    {12, 1, 0, kWhite, "{0}%", 0, 0, {}, 0, [](const Peer& p) { return gainBy(p, kHoldTheFord); }},
    {13, 1, 0, kGold, "{0}", 0, 0, {}, 0, [](const Peer& p) { return f32(most(*p.character, kLife)); }},
    {14, 1, 0, kGold, "{0}", 0, 0, {}, 0, [](const Peer& p) { return f32(most(*p.character, kMana)); }},
    {17, 1, 0, kWhite, "+{0}", 0, 0, {}, 0, [](const Peer& p) { return f32(recoveryOf(*p.character, kLife)); }},
    {22, 1, 0, kWhite, "{0}%", 0, 0, {}, 0, [](const Peer& p) { return 100 + gainBy(p, kOathOfGrowth); }},
    {24, 1, 0, kWhite, "{0}%", 100},
    {101, 2, 1, kBlue, "{0} - {1}", 4, 0.2f, {}, 0.5f},
    {103, 2, 0, kWhite, "{0}", 10, 1},
    {105, 2, 0, kGold, "{0}%", 3},
    {102, 3, 0, kBlue, "{0}", 3, 0.2f},
    {104, 3, 0, kWhite, "{0}", 6, 1},
};

void addPoints(Peer& p, InPacket& in) {
  enum Answer : u8 { kDone, kNegative, kTooMany };
  if (!p.character) return;
  auto& c = *p.character;
  std::array<i32, 5> wished;
  for (i32& points : wished) points = in.GetInt32();
  i64 sum = 0;
  for (i32 points : wished) sum += points;
  const bool negative = std::ranges::any_of(wished, [](i32 points) { return points < 0; });
  const Answer answer = negative ? kNegative : sum > c.points ? kTooMany : kDone;
  if (answer == kDone) {
    c.points -= i32(sum);
    for (size_t i = 0; i < wished.size(); ++i) c.stats[i] += wished[i];
    sendStats(p);
  }
  p.send(OutPacket(ADD_POINTS).AddUInt8(answer));
}
constexpr i32 kMostFruits = 127;  // of each kind

void bindPotions(Peer& p, InPacket& in) {
  if (!p.character) return;
  for (u16& item : p.character->potions) item = in.GetUInt16();
}
}  // namespace

void sendStats(Peer& p) {
  auto& c = *p.character;
  OutPacket stats(CHARACTER_POINTS);
  stats.AddInt32(c.points);
  for (i32 stat : c.stats) stats.AddInt32(stat);
  for (size_t i = 0; i < c.stats.size(); ++i) stats.AddInt32(0);
  p.send(stats);

  OutPacket sections[] = {OutPacket(CHARACTER_STATS), OutPacket(CHARACTER_DETAILED_STATS), OutPacket(CHARACTER_ELEMENTAL_STATS),
                          OutPacket(CHARACTER_ELEMENTAL_STATS)};
  sections[2].AddUInt8(0);
  sections[3].AddUInt8(1);
  constexpr u8 kHitRate = 3, kCriticalChance = 4;  // what is beyond need passes on to the other
  for (u8 id = 0; auto& v : kValues) {
    f32 value = v.counted ? v.counted(p) : v.base + v.aLevel * f32(c.level);
    for (size_t i = 0; i < v.aPoint.size(); ++i) value += v.aPoint[i] * f32(c.stats[i]);
    auto& packet = sections[v.section].AddUInt8(id++).AddFloat(value);
    if (v.section % 2 == 0) packet.AddFloat(value * v.spread + (v.spread > 0 ? value : 0));
  }
  for (auto& section : sections) p.send(section);
  p.send(OutPacket(STAT_TRANSFER_DATA)
             .AddUInt8(0)
             .AddUInt8(kHitRate)
             .AddUInt8(kCriticalChance)
             .AddFloat(HitRate::kSurest)
             .AddFloat(HitRate::kPasses)
             .AddFloat(hitRateOf(p).Beyond()));
}
bool eatFruit(Peer& p, const Exchange& eaten, bool lowers) {  // one stat goes up, or gives a point back
  enum Result : u8 { kWorked, kInVain, kStatEnds = 4, kEatenAll };
  constexpr i32 kLowest = 15;
  constexpr size_t kStats = 4;
  auto& c = *p.character;
  OutPacket answer(STAT_FRUIT);
  if (c.fruits[lowers] >= kMostFruits) return p.send(answer.AddUInt8(kEatenAll).AddUInt8(lowers)), false;
  std::vector<size_t> possible;
  for (size_t stat = 0; stat < kStats; ++stat)
    if (!lowers || c.stats[stat] > kLowest) possible.push_back(stat);
  if (possible.empty()) return p.send(answer.AddUInt8(kStatEnds).AddUInt8(lowers)), false;
  if (exchange(p, eaten) != Missing::Nothing) return false;
  if (roll(0, 3) == 0) return p.send(answer.AddUInt8(kInVain).AddUInt8(lowers)), true;
  const size_t stat = possible[size_t(roll(0, i32(possible.size()) - 1))];
  c.stats[stat] += lowers ? -1 : 1;
  c.points += lowers;
  p.send(answer.AddUInt8(kWorked).AddUInt8(lowers).AddUInt8(u8(stat)).AddInt32(++c.fruits[lowers]));
  sendStats(p);
  return true;
}
void equip(const RealmTables& tables, RealmCharacter& c) {
  constexpr u16 kSalve = 7169, kDraught = 7172, kArrows = 2063, kRaven = 6661;
  const size_t base = c.classId >> 4;
  if (base < tables.stats.size()) c.stats = tables.stats[base];
  c.gold = 300, c.chestGold = 0, c.points = 0, c.schooled = 1;
  enum : i16 { kWeapon, kCoat = 3, kBreeches };
  for (auto* gear : tables.gearFor(c.classId, 1))  // the rest has to be found
    if (gear->slot == kWeapon || gear->slot == kCoat || gear->slot == kBreeches)
      c.worn[u8(gear->slot)] = {.id = gear->id, .durability = gear->durability};
  for (u16 atTheSide : {kArrows, kRaven})
    if (auto* facts = tables.item(atTheSide); facts && facts->isFor(c.classId, 1)) c.worn[1] = tables.fresh(atTheSide, 250);
  c.bag = {{0, {.id = kSalve, .durability = 10}}, {1, {.id = kDraught, .durability = 10}}};
}

void showCharacter(Peer& p) {
  auto& c = *p.character;
  p.send(OutPacket(VIEWPORT_LEVEL).AddUInt32(p.account->unitIndex()).AddInt32(c.level));
  OutPacket rows(CHARACTER_STATS_LIST);
  rows.AddUInt8(u8(std::size(kValues)));
  for (u8 id = 0; auto& v : kValues)
    rows.AddInt32(v.text).AddUInt8(v.section).AddUInt8(id++).AddUInt8(kWhite).AddUInt8(v.format).AddUInt8(v.color).AddString(
        v.shown);
  p.send(rows);
  sendStats(p);
  OutPacket fruits(STAT_FRUIT_DATA);
  for (i32 eaten : c.fruits) fruits.AddInt32(eaten).AddInt32(kMostFruits);
  p.send(fruits);
  p.send(OutPacket(ATTACK_SPEED).AddInt32(20));
  OutPacket binds(POTION_BIND);
  for (u16 item : c.potions) binds.AddUInt16(item);
  p.send(binds);
  showEffects(p);
}
void addCharacter(Realm& realm) {
  realm.on(ADD_POINTS, addPoints);
  realm.on(POTION_BIND, bindPotions);
}
