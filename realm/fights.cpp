// Fighting, as plain as it can be: a blow takes a moment to land, whoever is hit strikes back, and comes back some time after its
// death. How strong somebody is follows from the level and from what is worn.
#include <random>

#include "items/item_kind.h"
#include "map/tile_grid.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
enum Power : u8 { kLife, kMana, kShield, kStamina };
enum AttackKind : u8 { kBlow, kSkill, kSpecial, kHitEffect };
constexpr u16 kNoSkill = 0xFFFF, kStep = 6, kArrival = 19;  // kArrival: an effect
constexpr f64 kBlowLands = 0.35, kBetweenBlows = 1.7, kBeastIsBack = 9, kPlayerIsBack = 5, kBuffLasts = 12;  // seconds
constexpr f32 kGivesUp = 12, kArmsLength = 1.6f;                                                             // tiles

i32 roll(i32 low, i32 high) {
  static std::minstd_rand chance(11);
  return low + i32(chance() % u32(std::max(high - low + 1, 1)));
}

// ---- how strong they are
i32 most(const RealmCharacter& c, u8 power) {
  const i32 all[] = {80 + 9 * c.level + 2 * c.stats[2], 40 + 2 * c.level + c.stats[3], 20 + 3 * c.level, 80 + c.level};
  return all[power];
}
i32 worth(const Peer& p, u8 first, u8 last) {  // of what it wears in these slots
  i32 sum = 0;
  for (auto& [slot, item] : p.character->worn)
    if (auto* facts = slot >= first && slot <= last ? p.realm.tables.item(item.id) : nullptr)
      sum += facts->worth + 2 * item.level;
  return sum;
}
i32 strengthOf(const Peer& p) {
  auto& s = p.character->stats;
  return 6 + 3 * p.character->level + worth(p, 0, 0) / 2 + std::max({s[0], s[1], s[3]}) / 10;
}
i32 armourOf(const Peer& p) { return worth(p, 2, 6); }
i32 lifeOf(const Inhabitant& i) { return (30 + 12 * i.level) * (i.special >= 0 ? 10 : 1); }
i32 strengthOf(const Inhabitant& i) { return (3 + 2 * i.level) * (i.special >= 0 ? 3 : 2) / 2; }
i64 experienceOf(const Inhabitant& i) { return i64(i.level) * (i.special >= 0 ? 200 : 10); }
// As many beasts of the character's own level as it has levels, and two more.
i64 experienceNeeded(const RealmCharacter& c) { return i64(c.level) * 10 * (c.level + 2); }

void sendPower(Peer& p, u8 power) {
  p.send(OutPacket(CHARACTER_POWERS).AddUInt8(power).AddInt32(p.character->powers[power]).AddInt32(most(*p.character, power)));
}
void changePower(Peer& p, u8 power, i32 by) {
  i32& value = p.character->powers[power];
  if (i32 next = std::clamp(value + by, 0, most(*p.character, power)); next != std::exchange(value, next)) sendPower(p, power);
}
void restore(Peer& p) {
  for (u8 power = 0; power < 4; ++power) p.character->powers[power] = most(*p.character, power), sendPower(p, power);
}
void recover(Peer& p) {
  if (p.character && p.character->powers[kLife] > 0)
    for (u8 power = 0; power < 4; ++power) changePower(p, power, std::max(most(*p.character, power) / 25, 1));
  p.after(2, recover);
}
bool isAway(const Peer& p) { return !p.character || p.character->world != 0 || p.character->powers[kLife] <= 0; }
bool isSafe(Peer& p) { return p.realm.ground(0).Get(p.character->x, p.character->z) & TileType::Safe; }
f32 distanceTo(const Peer& p, const RealmBeast& b) { return std::hypot(p.character->x - b.x, p.character->z - b.z); }
bool wears(const RealmCharacter& c, u8 slot, u16 item) { return c.worn.contains(slot) && c.worn.at(slot).id == item; }

// ---- what everybody sees of it
struct Blow {
  i32 damage;
  u32 flags;
};
Blow rollBlow(i32 strength) {
  enum : u32 { kExcellent = 2, kCritical = 3 };
  i32 luck = roll(0, 99), damage = std::max(strength * roll(80, 120) / 100, 1);
  if (luck < 8) return {0, 0};
  if (luck < 14) return {damage * 2, kExcellent};
  return luck < 28 ? Blow{damage * 3 / 2, kCritical} : Blow{damage, 0};
}
void showBlow(Peer& p, u32 unit, Blow b, u8 percent, i32 shield = 0) {
  tellWorld(p, OutPacket(DAMAGE).AddUInt32(unit).AddInt32(b.damage).AddInt32(shield).AddUInt32(b.flags));
  tellWorld(p, OutPacket(HP).AddUInt32(unit).AddUInt8(percent));
}
void showAttack(Peer& p, u32 source, AttackKind kind, u16 skill, u32 target, Vec2 at, f32 direction) {
  OutPacket attack(ATTACK);
  attack.AddUInt32(source).AddUInt8(kind).AddUInt16(skill).AddUInt32(target);
  tellWorld(p, attack.AddFloat(at.x).AddFloat(at.y).AddFloat(direction).AddInt32(0));
}

// ---- growing
void gainExperience(Peer& p, i64 amount) {
  constexpr i32 kPointsALevel = 5;
  auto& c = *p.character;
  amount = i64(f64(amount) * p.realm.pace);
  c.experience += amount;
  i32 gained = 0;
  for (; c.experience >= experienceNeeded(c); ++c.level, ++gained) c.experience -= experienceNeeded(c);
  p.send(OutPacket(ADD_EXPERIENCE).AddInt64(amount).AddInt64(c.experience).AddInt64(experienceNeeded(c)));
  if (!gained) return;
  c.points += gained * kPointsALevel;
  tellWorld(p, OutPacket(VIEWPORT_LEVEL).AddUInt32(p.account->unitIndex()).AddInt32(c.level));
  tellWorld(p, OutPacket(EFFECT).AddUInt32(p.account->unitIndex()).AddUInt16(kArrival));
  restore(p);
  sendStats(p);
  sendQuest(p);
  constexpr i32 kFeast = 10;  // levels
  if (c.level / kFeast > (c.level - gained) / kFeast) tellWorld(p, OutPacket(FIREWORKS).AddFloat(c.x).AddFloat(c.z));
  countDeed(p, Deed::Level, 0, gained);
  tell(p, str("You reached level ", c.level, ". ", c.points, " points to spend."));
  auto& all = p.realm.tables.advice;
  if (std::ranges::any_of(all, [&](auto& a) { return a.level > c.level - gained && a.level <= c.level; })) giveAdvice(p);
}
void leaveSomething(Peer& p, const Inhabitant& who, const RealmBeast& b) {  // one beast in three has something to wear
  constexpr u16 kSalves[] = {7169, 7170, 7171, 7238};
  auto& c = *p.character;
  const i32 turn = c.kills++ % 3;
  if (turn == 0 || who.special >= 0) {
    auto gear = p.realm.tables.gearFor(c.classId, std::min(c.level, who.level + 5));
    std::erase_if(gear, [&](auto* g) {  // nothing that is worse than what the finder wears
      auto worn = c.worn.find(u8(g->slot));
      auto* now = worn == c.worn.end() ? nullptr : p.realm.tables.item(worn->second.id);
      return now && now->worth > g->worth;
    });
    auto isMissing = [&](auto* g) { return !c.worn.contains(u8(g->slot)); };
    if (std::ranges::any_of(gear, isMissing)) std::erase_if(gear, [&](auto* g) { return !isMissing(g); });
    if (!gear.empty()) {
      auto* found = gear[size_t(roll(0, i32(gear.size()) - 1))];
      return layDown(p, {.id = found->id, .durability = found->durability, .level = u8(roll(0, 2)), .luck = u8(roll(0, 4) == 0)},
                     0, b.x, b.z);
    }
  }
  if (turn == 2) return layDown(p, {.id = kSalves[std::min(who.level / 10, 3)], .durability = 2}, 0, b.x, b.z);
  layDown(p, {.id = CURRENCY_TYPE::ZEN}, 10 + 8 * who.level + roll(0, 4 * who.level), b.x, b.z);
}

// ---- beasts
void heal(const Inhabitant& home, RealmBeast& b) {
  b.life = b.mostLife = lifeOf(home);
  b.x = home.x, b.z = home.z, b.foe = 0;
}
void strike(Peer& p, const Inhabitant& who, i32 force) {  // percent
  if (isAway(p)) return;
  Blow blow = rollBlow(strengthOf(who) * force / (100 + armourOf(p)));
  const u32 me = p.account->unitIndex();
  const i32 shield = std::min(blow.damage / 3, p.character->powers[kShield]);
  changePower(p, kShield, -shield);
  changePower(p, kLife, shield - blow.damage);
  const i32 life = p.character->powers[kLife];
  blow.damage -= shield;
  showBlow(p, me, blow, u8(life * 100 / most(*p.character, kLife)), shield);
  if (life > 0) return;
  tellWorld(p, OutPacket(DIE).AddUInt32(me).AddUInt32(0));
  const auto& name = p.realm.tables.nameOf(who.creature);
  tell(p, str(name, " has struck you down."));
  p.after(kPlayerIsBack, [](Peer& back) {
    auto& c = *back.character;
    const RealmCharacter home;
    c.world = home.world, c.x = home.x, c.z = home.z;
    restore(back);
    forgetView(back);
    back.send(OutPacket(RESPAWN).AddUInt16(c.world).AddFloat(c.x).AddFloat(c.z).AddFloat(180).AddInt64(1).AddUInt16(c.world));
  });
}
void strikeBack(Peer& p, u32 which) {
  auto& b = p.realm.state.beasts[which];
  const Inhabitant& who = p.realm.tables.inhabitants[which];
  const u32 me = p.account->unitIndex(), it = kFirstInhabitant + which;
  if (b.life <= 0 || b.foe != me) return;
  f32 far = isAway(p) || isSafe(p) ? kGivesUp : distanceTo(p, b);
  if (far >= kGivesUp) {
    b.foe = 0;
    if (who.special >= 0) p.send(OutPacket(BOSS_BATTLE_INFO).AddBool(false));
    return;
  }
  if (far > kArmsLength) {
    const f32 left = kArmsLength * 0.8f / far;
    b.x += (p.character->x - b.x) * (1 - left), b.z += (p.character->z - b.z) * (1 - left);
    tellWorld(p, OutPacket(WALK).AddUInt32(it).AddUInt8(1).AddFloat(b.x).AddFloat(b.z));
    return p.after(std::max(far / who.speed, 0.3f), [which](Peer& later) { strikeBack(later, which); });
  }
  const bool isSpecial = who.special >= 0 && ++b.blows % 3 == 0;
  showAttack(p, it, isSpecial ? kSpecial : kBlow, isSpecial ? u16(who.special) : u16(0), me, {p.character->x, p.character->z}, 0);
  p.after(isSpecial ? 2 * kBlowLands : kBlowLands,
          [who = &who, isSpecial](Peer& later) { strike(later, *who, isSpecial ? 200 : 100); });
  p.after(kBetweenBlows, [which](Peer& later) { strikeBack(later, which); });
}
void showBossLife(Peer& p, const Inhabitant& who, const RealmBeast& b) {  // to whoever fights it
  OutPacket info(BOSS_BATTLE_INFO);
  info.AddBool(b.life > 0);
  if (b.life > 0) info.AddUInt16(who.creature).AddFloat(f32(b.life) / f32(b.mostLife)).AddUInt16(CURRENCY_TYPE::ZEN);
  p.send(b.life > 0 ? info.AddInt64(10 + 8 * who.level) : info);
}
void fall(Peer& p, u32 which) {
  auto& b = p.realm.state.beasts[which];
  const Inhabitant& who = p.realm.tables.inhabitants[which];
  b.foe = 0;
  tellWorld(p, OutPacket(DIE).AddUInt32(kFirstInhabitant + which).AddUInt32(p.account->unitIndex()));
  for (auto& peer : p.realm.peers) peer->inView.erase(which);
  leaveSomething(p, who, b);
  earnRibbon(p);
  gainExperience(p, experienceOf(who));
  countErrand(p, who.creature);
  const f64 away = std::max(kBeastIsBack / p.realm.pace, 4.0) * (who.special >= 0 ? 10 : 1);
  b.back = p.realm.now() + away;
  if (who.special >= 0) {
    showBossLife(p, who, b);
    p.realm.sendAll(OutPacket(MONSTER_KILL_NOTIFICATION).AddString(p.character->name).AddUInt16(who.creature).AddUInt16(0));
  }
  p.after(away, [which](Peer& later) { heal(later.realm.tables.inhabitants[which], later.realm.state.beasts[which]); });
}
void hit(Peer& p, u32 which, i32 force, const SkillFacts* skill) {
  auto& b = p.realm.state.beasts[which];
  if (isAway(p) || b.life <= 0) return;
  const Inhabitant& who = p.realm.tables.inhabitants[which];
  const u32 unit = kFirstInhabitant + which, me = p.account->unitIndex();
  const Blow blow = rollBlow(strengthOf(p) * force / 100);
  b.life = std::max(b.life - blow.damage, 0);
  showBlow(p, unit, blow, b.percent());
  if (skill && blow.damage)
    tellWorld(p, OutPacket(ATTACK).AddUInt32(me).AddUInt8(kHitEffect).AddUInt16(skill->id).AddUInt32(unit).AddBool(true));
  if (skill && skill->element && b.life > 0) {
    const i32 more = blow.damage / 5;
    b.life = std::max(b.life - more, 1);
    tellWorld(p, OutPacket(ELEMENTAL_DAMAGE).AddUInt32(unit).AddUInt8(skill->element).AddInt32(more).AddUInt8(more ? 0 : 1));
  }
  if (b.life <= 0) return fall(p, which);
  if (who.special >= 0) showBossLife(p, who, b);
  if (std::exchange(b.foe, me) != me) strikeBack(p, which);
}

// ---- players
void help(Peer& p, const SkillFacts& skill) {
  constexpr u16 kMend = 26;
  if (skill.id == kMend) changePower(p, kLife, most(*p.character, kLife) / 3);
  if (!skill.buff) return;
  const u32 me = p.account->unitIndex();
  tellWorld(p, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(me).AddUInt16(skill.buff).AddBool(false));
  OutPacket own(BUFF_UPDATE);
  own.AddUInt16(skill.buff).AddBool(false).AddFloat(10).AddFloat(0).AddFloat(0).AddInt64(i64(kBuffLasts)).AddInt32(0);
  p.send(own);
  p.after(kBuffLasts, [me, buff = skill.buff](Peer& later) {
    tellWorld(later, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(me).AddUInt16(buff).AddBool(true));
    later.send(OutPacket(BUFF_UPDATE).AddUInt16(buff).AddBool(true));
  });
}
void stepThroughLight(Peer& p, f32 direction, f32 reach) {  // as far ahead as one can stand
  constexpr f32 kDegrees = std::numbers::pi_v<f32> / 180;
  auto& c = *p.character;
  const Vec2 ahead{std::sin(direction * kDegrees), std::cos(direction * kDegrees)};
  while (reach > 0 && !p.realm.ground(c.world).IsWalkZone(c.x + ahead.x * reach, c.z + ahead.y * reach)) --reach;
  c.x += ahead.x * reach, c.z += ahead.y * reach;
  p.after(0.6, [direction](Peer& there) {
    auto& c = *there.character;
    const u32 me = there.account->unitIndex();
    for (auto& other : std::vector(there.realm.peers))
      if (other.get() != &there && other->character && other->character->world == c.world)
        other->send(OutPacket(POSITION).AddUInt32(me).AddFloat(c.x).AddFloat(c.z).AddFloat(direction));
    showPlayer(there, there);  // its own client waits for that
    tellWorld(there, OutPacket(EFFECT).AddUInt32(me).AddUInt16(kArrival));
  });
}
std::vector<u32> aimedAt(Peer& p, u32 target, const SkillFacts* skill, Vec2 at) {  // the inhabitants that it hits
  constexpr u16 kLightning = 76, kToll = 215;                                      // they jump on to the next two
  constexpr f32 kJump = 5;
  auto& all = p.realm.tables.inhabitants;
  auto& beasts = p.realm.state.beasts;
  std::vector<u32> found;
  auto take = [&](Vec2 middle, f32 width, size_t most) {
    for (u32 i = 0; i < all.size() && found.size() < most; ++i)
      if (all[i].speed > 0 && beasts[i].life > 0 && std::hypot(beasts[i].x - middle.x, beasts[i].z - middle.y) <= width &&
          std::ranges::find(found, i) == found.end())
        found.push_back(i);
  };
  const u32 first = target - kFirstInhabitant;
  if (first < all.size() && all[first].speed > 0) found.push_back(first);
  if (skill && skill->width() > 0) take(at, skill->width(), all.size());
  if (!skill || found.empty() || (skill->id != kLightning && skill->id != kToll)) return found;
  take({beasts[first].x, beasts[first].z}, kJump, 3);
  OutPacket chain(CHAIN_EFFECT);
  chain.AddUInt32(p.account->unitIndex()).AddUInt16(skill->id);
  for (u32 i : found) chain.AddUInt32(kFirstInhabitant + i);
  if (found.size() > 1) tellWorld(p, chain);
  return found;
}
void joinIn(Peer& p, const std::vector<u32>& foes) {  // the raven, the pet and the party of whoever strikes
  constexpr u16 kRaven = 13 * 512 + 5;
  constexpr u8 kPetsAtWork = 3;
  auto& c = *p.character;
  const u32 me = p.account->unitIndex();
  if (wears(c, 1, kRaven)) {
    OutPacket raven(DARK_RAVEN_ATTACK);
    raven.AddUInt32(me);
    for (u32 i : foes) raven.AddUInt32(kFirstInhabitant + i);
    tellWorld(p, raven);
    for (u32 i : foes) hit(p, i, 30, nullptr);
  }
  auto& foe = p.realm.state.beasts[foes[0]];
  for (u32 unit : p.party)
    if (neighbourName(unit) && foe.life > 0) {
      showAttack(p, unit, kBlow, 0, kFirstInhabitant + foes[0], {foe.x, foe.z}, 0);
      hit(p, foes[0], 20, nullptr);
    }
  if (!c.pets.empty() && c.pets.begin()->first < kPetsAtWork)
    tellWorld(p, OutPacket(PET_ATTACK).AddUInt8(c.pets.begin()->first).AddUInt32(me).AddUInt32(kFirstInhabitant + foes[0]));
}
void attack(Peer& p, InPacket& in) {
  in.GetUInt32();
  const u32 target = in.GetUInt32();
  const bool isSkill = in.GetBool();
  const u16 id = in.GetUInt16();
  const Vec2 at{in.GetFloat(), in.GetFloat()};
  const f32 direction = in.GetFloat();
  if (isAway(p)) return;
  auto& c = *p.character;
  const SkillFacts* skill = isSkill ? p.realm.tables.skill(id) : nullptr;
  if (isSkill && (!skill || !knows(c, *skill) || c.powers[kMana] < skill->mana || c.powers[kStamina] < skill->stamina)) return;
  if (skill) {
    changePower(p, kMana, -skill->mana), changePower(p, kStamina, -skill->stamina);
    c.ready[id] = p.realm.now() + skill->cooldown / 1000.0;
  }
  showAttack(p, p.account->unitIndex(), skill ? kSkill : kBlow, skill ? id : u16(0), target, at, direction);
  if (id == kStep && skill) return stepThroughLight(p, direction, f32(skill->reach));
  if (skill && !skill->damage) return help(p, *skill);
  p.after(kBlowLands, [=](Peer& later) {
    if (isAway(later)) return;
    const auto foes = aimedAt(later, target, skill, at);
    for (u32 i : foes) hit(later, i, skill ? 100 + skill->damage / 2 : 100, skill);
    if (!foes.empty()) joinIn(later, foes);
  });
}

void sendSkills(Peer& p) {
  OutPacket list(SKILLS), binds(SKILL_BIND);
  auto& c = *p.character;
  size_t next = 0;
  const bool fresh = c.binds == decltype(c.binds){};
  if (fresh) c.binds.fill(kNoSkill);
  for (auto& s : skillsOf(p.realm.tables, c)) {
    list.AddUInt16(s.id).AddBool(s.learned).AddUInt8(s.rank).AddBool(s.learned).AddInt32(0).AddUInt8(s.weapon).AddUInt8(0);
    if (fresh && s.learned && next < c.binds.size()) c.binds[next++] = s.id;
  }
  for (u16 skill : c.binds) binds.AddUInt16(skill);
  p.send(list);
  p.send(binds);
  for (auto& [skill, at] : c.ready)
    if (at > p.realm.now()) p.send(OutPacket(SKILL_CD).AddUInt16(skill).AddFloat(f32(at - p.realm.now())));
}
void bindSkills(Peer& p, InPacket& in) {
  if (!p.character) return;
  for (u16& skill : p.character->binds) skill = in.GetUInt16();
}
void leap(Peer& p, InPacket& in) {  // a skill took the player there
  in.GetUInt32();
  if (p.character) p.character->x = in.GetFloat(), p.character->z = in.GetFloat();
}
}  // namespace

void drink(Peer& p, u16 item) {  // a part of the whole, more of the stronger ones
  struct Salve {
    u16 first, count;
    std::array<u8, 2> helps;
  };
  constexpr Salve salves[] = {{7168, 4, {kLife, kLife}},    {7172, 3, {kMana, kMana}}, {7203, 3, {kShield, kShield}},
                              {7206, 3, {kLife, kShield}},  {7238, 1, {kLife, kLife}}, {7239, 1, {kMana, kMana}},
                              {7301, 1, {kShield, kShield}}};
  for (auto& s : salves) {
    if (item < s.first || item >= s.first + s.count) continue;
    const i32 part = s.count == 1 ? 2 : 5 - (item - s.first);
    changePower(p, s.helps[0], most(*p.character, s.helps[0]) / part);
    if (s.helps[1] != s.helps[0]) changePower(p, s.helps[1], most(*p.character, s.helps[1]) / part);
  }
}
std::vector<RealmSkill> skillsOf(const RealmTables& tables, const RealmCharacter& c) {
  std::vector<RealmSkill> all;
  for (auto& s : tables.skills) {
    if (s.kind == SkillFacts::kPassive || !s.isOf(c.classId)) continue;
    const bool learned = knows(c, s);
    all.push_back({s.id, learned, learned ? rankOf(c, s.id) : u8(0), s.weapon()});
  }
  return all;
}
void greetFighter(Peer& p) {
  auto& c = *p.character;
  const bool first = c.powers == decltype(c.powers){};
  for (u8 power = 0; power < 4; ++power) {
    if (first) c.powers[power] = most(c, power);
    sendPower(p, power);
  }
  sendSkills(p);
  p.send(OutPacket(EXPERIENCE).AddInt64(p.character->experience).AddInt64(experienceNeeded(*p.character)));
  for (auto& beast : p.realm.state.beasts)
    if (beast.foe == p.account->unitIndex()) beast.foe = 0;
  if (std::exchange(p.recovers, true)) return;
  p.after(2, recover);
}

void addFights(Realm& realm) {
  auto& all = realm.tables.inhabitants;
  realm.state.beasts.resize(all.size());
  for (size_t i = 0; i < all.size(); ++i) heal(all[i], realm.state.beasts[i]);
  realm.on(ATTACK, attack);
  realm.on(POSITION, leap);
  realm.on(SKILL_BIND, bindSkills);
}
