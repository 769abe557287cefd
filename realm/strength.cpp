// How strong somebody is follows from the level and from what is worn. Here are the powers of players, what a blow does to them,
// and how they grow.
#include "items/item_kind.h"
#include "realm/arena.h"
#include "realm/effects.h"
#include "realm/fights.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
struct Gear {
  i32 weapon = 0, armour = 0;  // weapon: the better one, in whichever hand
};
Gear gearOf(const Peer& p) {
  constexpr u8 kBoots = 6;
  Gear all;
  for (auto& [slot, item] : p.character->worn) {
    auto* facts = slot <= kBoots ? p.realm.tables.item(item.id) : nullptr;
    if (!facts || !facts->worth) continue;  // arrows
    const i32 worth = facts->worth + 2 * item.level;
    if (facts->slot == 0 || facts->kind == ItemKind1::WEAPON) all.weapon = std::max(all.weapon, worth);  // books are held left
    else all.armour += worth;
  }
  return all;
}
// The stat that a trade lives on: the one with which its apprentices begin.
Stat livesOn(const RealmTables& tables, u8 classId) {
  const size_t base = classId >> 4;
  if (base >= tables.stats.size()) return kStrength;
  auto& first = tables.stats[base];
  Stat best = kStrength;
  for (Stat stat : {kAgility, kEnergy})
    if (first[stat] > first[best]) best = stat;
  return best;
}
void sendPower(Peer& p, u8 power) {
  p.send(OutPacket(CHARACTER_POWERS).AddUInt8(power).AddInt32(p.character->powers[power]).AddInt32(most(*p.character, power)));
  if (power == kLife) tellWorld(p, OutPacket(HP).AddUInt32(p.account->unitIndex()).AddUInt8(percentOf(p, kLife)));
  const auto slot = std::ranges::find(p.party, p.account->unitIndex()) - p.party.begin();
  if (power <= kMana && size_t(slot) < p.party.size())
    p.send(OutPacket(PARTY_UPDATE).AddUInt8(u8(slot)).AddUInt8(percentOf(p, kLife)).AddUInt8(percentOf(p, kMana)));
}
void comeBack(Peer& p) {
  vanish(p);
  auto& c = *p.character;
  const bool mayStay = isUnder(p, kWayHome) && !isForArenas(c.world);
  const RealmPlace fell{c.world, c.x, c.z}, to = p.arena ? p.arena->Start() : mayStay ? fell : RealmPlace();
  if (!p.arena) noteWhereItWas(c);
  c.world = to.world, c.x = to.x, c.z = to.z;
  restore(p);
  forgetView(p);
  OutPacket place(RESPAWN);
  p.send(addPlace(place, p));
}
}  // namespace

i32 lifeOf(const Inhabitant& i) { return (30 + 12 * i.level) * (i.special >= 0 ? 10 : 1); }
i32 strengthOf(const Inhabitant& i) { return (3 + 2 * i.level) * (i.special >= 0 ? 3 : 2) / 2; }
bool isMagician(const RealmTables& tables, u8 classId) { return livesOn(tables, classId) == kEnergy; }
f32 strengthOf(const Peer& p) {
  auto& c = *p.character;
  const Stat own = livesOn(p.realm.tables, c.classId);
  const f32 muscle = own == kStrength ? 0 : f32(c.stats[kStrength]) / 20;  // helps everybody a little
  return f32(6 + 3 * c.level + gearOf(p).weapon / 2) + f32(c.stats[own]) / 10 + muscle + gainBy(p, kWhettedEdge);
}
HitRate hitRateOf(const Peer& p) {
  constexpr f32 kAtFirst = 40, kBeginners = 20;
  const f32 ofLevel = kAtFirst + f32(3 * p.character->level);
  return {.value = ofLevel + f32(p.character->stats[kAgility]), .usual = ofLevel + kBeginners};
}
i32 armourOf(const Peer& p) { return gearOf(p).armour + i32(gainBy(p, kWillowWard)) + p.character->stats[kAgility] / 20; }
bool isAway(const Peer& p) { return !p.character || (p.character->world != 0 && !p.arena) || p.character->powers[kLife] <= 0; }

// ---- powers
i32 most(const RealmCharacter& c, u8 power) {
  const i32 all[] = {80 + 9 * c.level + 2 * c.stats[2], 40 + 2 * c.level + c.stats[3], 20 + 3 * c.level, 80 + c.level};
  return all[power];
}
i32 recoveryOf(const RealmCharacter& c, u8 power) { return std::max(most(c, power) / 25, 1); }
u8 percentOf(const Peer& p, u8 power) { return u8(p.character->powers[power] * 100 / most(*p.character, power)); }
void changePower(Peer& p, u8 power, i32 by) {
  i32& value = p.character->powers[power];
  if (i32 next = std::clamp(value + by, 0, most(*p.character, power)); next != std::exchange(value, next)) sendPower(p, power);
}
void showPowers(Peer& p) {
  for (u8 power = 0; power < 4; ++power) sendPower(p, power);
}
void restore(Peer& p) {
  for (u8 power = 0; power < 4; ++power) p.character->powers[power] = most(*p.character, power);
  showPowers(p);
}
void recover(Peer& p) {
  if (p.character && p.character->powers[kLife] > 0)
    for (u8 power = 0; power < 4; ++power) changePower(p, power, recoveryOf(*p.character, power));
  p.after(2, recover);
}

// ---- blows
Blow rollBlow(i32 strength, i32 misses, i32 criticals) {
  enum : u32 { kExcellent = 2, kCritical = 3 };
  i32 luck = roll(0, 99), damage = std::max(strength * roll(kWeakest, kHardest) / 100, 1);
  if (luck < misses) return {0, 0};
  if (luck < misses + kExcellents) return {damage * 2, kExcellent};
  return luck < misses + kExcellents + criticals ? Blow{damage * 3 / 2, kCritical} : Blow{damage, 0};
}
void showBlow(Peer& p, u32 unit, Blow b, u8 percent, i32 shield) {
  tellWorld(p, OutPacket(DAMAGE).AddUInt32(unit).AddInt32(b.damage).AddInt32(shield).AddUInt32(b.flags));
  tellWorld(p, OutPacket(HP).AddUInt32(unit).AddUInt8(percent));
}
void showAttack(Peer& p, u32 source, AttackKind kind, u16 skill, u32 target, Vec2 at, f32 direction) {
  OutPacket attack(ATTACK);
  attack.AddUInt32(source).AddUInt8(kind).AddUInt16(skill).AddUInt32(target);
  tellWorld(p, attack.AddFloat(at.x).AddFloat(at.y).AddFloat(direction).AddInt32(0));
}

void fellPlayer(Peer& p, sv by) {
  changePower(p, kLife, -p.character->powers[kLife]);
  tellWorld(p, OutPacket(DIE).AddUInt32(p.account->unitIndex()).AddUInt32(0));
  const bool isCarried = !p.arena && !isUnder(p, kWayHome);
  tell(p, inWords(p, isCarried ? 205301 : 205300, by));
  p.after(kPlayerIsBack, comeBack);
  if (p.arena) p.arena->PlayerFell();
}
bool strikePlayer(Peer& p, i32 strength) {
  if (isAway(p)) return false;
  Blow blow = rollBlow(strength * (100 - i32(gainBy(p, kHoldTheFord))) / (100 + armourOf(p)));
  const u32 me = p.account->unitIndex();
  const i32 shield = std::min(blow.damage / 3, p.character->powers[kShield]);
  changePower(p, kShield, -shield);
  changePower(p, kLife, shield - blow.damage);
  blow.damage -= shield;
  showBlow(p, me, blow, percentOf(p, kLife), shield);
  return p.character->powers[kLife] <= 0;
}

// ---- growing
i64 experienceOf(const Inhabitant& i) { return i64(i.level) * (i.special >= 0 ? 200 : 10); }
// As many beasts of the character's own level as it has levels, and two more.
i64 experienceNeeded(const RealmCharacter& c) { return i64(c.level) * 10 * (c.level + 2); }
i64 gainExperience(Peer& p, i64 amount) {
  constexpr i32 kPointsALevel = 5;
  auto& c = *p.character;
  amount = i64(f64(amount) * p.realm.pace * (1 + gainBy(p, kOathOfGrowth) / 100));
  c.experience += amount;
  i32 gained = 0;
  for (; c.experience >= experienceNeeded(c); ++c.level, ++gained) c.experience -= experienceNeeded(c);
  p.send(OutPacket(ADD_EXPERIENCE).AddInt64(amount).AddInt64(c.experience).AddInt64(experienceNeeded(c)));
  if (!gained) return amount;
  c.points += gained * kPointsALevel;
  tellWorld(p, OutPacket(VIEWPORT_LEVEL).AddUInt32(p.account->unitIndex()).AddInt32(c.level));
  tellWorld(p, OutPacket(EFFECT).AddUInt32(p.account->unitIndex()).AddUInt16(kArrival));
  restore(p);
  sendStats(p);
  sendQuest(p);
  if (c.level / kLevelsARank > (c.level - gained) / kLevelsARank)
    for (auto& s : skillsOf(p.realm.tables, c))
      if (s.learned) sendRank(p, *p.realm.tables.skill(s.id));
  constexpr i32 kFeast = 10;  // levels
  if (c.level / kFeast > (c.level - gained) / kFeast) tellWorld(p, OutPacket(FIREWORKS).AddFloat(c.x).AddFloat(c.z));
  countDeed(p, Deed::Level, 0, gained);
  tell(p, inWords(p, 205302, c.level, c.points));
  auto& all = p.realm.tables.advice;
  if (std::ranges::any_of(all, [&](auto& a) { return a.level > c.level - gained && a.level <= c.level; })) giveAdvice(p);
  return amount;
}
