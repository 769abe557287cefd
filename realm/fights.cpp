// Fighting, as plain as it can be: a blow takes a moment to land, whoever is hit strikes back, and comes back some time after its
// death. Life is what the levels make of it.
#include <random>

#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
enum Power : u8 { kLife, kMana, kShield, kStamina };
constexpr u16 kNoSkill = 0xFFFF;
constexpr f64 kBlowLands = 0.35, kBetweenBlows = 1.7, kBeastIsBack = 7, kPlayerIsBack = 5, kBuffLasts = 12;  // seconds
constexpr f32 kGivesUp = 12, kArmsLength = 1.6f;                                                             // tiles

struct Craft {  // what a class can do
  u8 classId;
  u16 skill;
  i32 level, mana, stamina;
  i32 force;      // percent of a plain blow; 0: it helps the player
  f32 width;      // tiles around the aim; 0: hits one
  u16 buff = 0;   // for the player
  u8 weapon = 0;  // rule of the client
};
constexpr Craft kCrafts[] = {
    {0, 4, 1, 12, 0, 150, 0},         {0, 6, 20, 30, 0, 0, 0},           {0, 10, 60, 60, 0, 190, 5},
    {0, 15, 80, 90, 0, 0, 0},         {1, 18, 1, 20, 10, 0, 0, 4},       {1, 19, 10, 10, 4, 160, 0},
    {1, 20, 20, 11, 4, 170, 0},       {1, 22, 40, 12, 5, 190, 0},        {1, 41, 60, 26, 10, 160, 3},
    {1, 42, 100, 64, 20, 230, 3},     {1, 43, 120, 30, 12, 260, 0},      {1, 48, 90, 80, 30, 0, 0, 8},
    {2, 24, 10, 14, 6, 150, 0, 0, 5}, {2, 26, 8, 30, 0, 0, 0},           {2, 27, 30, 45, 0, 0, 0, 2},
    {2, 28, 40, 50, 0, 0, 0, 1},      {2, 52, 90, 22, 10, 220, 0, 0, 5}, {3, 55, 60, 28, 8, 180, 0},
    {3, 56, 120, 36, 14, 210, 3},     {4, 60, 10, 14, 6, 150, 0},        {5, 214, 30, 40, 0, 170, 0},
    {5, 215, 70, 50, 0, 200, 0},      {6, 260, 20, 14, 8, 160, 0},       {7, 271, 20, 16, 8, 160, 0},
    {8, 282, 30, 34, 0, 170, 0},      {9, 22, 40, 12, 5, 190, 0},        {10, 2001, 20, 18, 8, 160, 0},
    {11, 241, 30, 30, 0, 170, 2},     {12, 26, 8, 30, 0, 0, 0},          {12, 245, 60, 46, 0, 190, 3},
    {13, 20, 20, 11, 4, 170, 0},      {13, 2029, 60, 30, 20, 220, 0},
};

i32 roll(i32 low, i32 high) {
  static std::minstd_rand chance(11);
  return low + i32(chance() % u32(std::max(high - low + 1, 1)));
}
i32 most(const RealmCharacter& c, u8 power) {
  const i32 all[] = {80 + 9 * c.level + 2 * c.stats[2], 40 + c.level + 2 * c.stats[3], 20 + 3 * c.level, 80 + c.level};
  return all[power];
}
void sendPower(Peer& p, u8 power) {
  p.send(OutPacket(CHARACTER_POWERS).AddUInt8(power).AddInt32(p.character->powers[power]).AddInt32(most(*p.character, power)));
}
void changePower(Peer& p, u8 power, i32 by) {
  i32& value = p.character->powers[power];
  if (i32 next = std::clamp(value + by, 0, most(*p.character, power)); next != std::exchange(value, next)) sendPower(p, power);
}
void recover(Peer& p) {
  if (p.character && p.character->powers[kLife] > 0)
    for (u8 power = 0; power < 4; ++power) changePower(p, power, std::max(most(*p.character, power) / 25, 1));
  p.after(2, recover);
}
bool isAway(const Peer& p) { return !p.character || p.character->world != 0 || p.character->powers[kLife] <= 0; }
f32 distanceTo(const Peer& p, const RealmBeast& b) { return std::hypot(p.character->x - b.x, p.character->z - b.z); }

// ---- damage
struct Blow {
  i32 damage;
  u32 flags;
};
Blow rollBlow(i32 strength) {
  enum : u32 { kExcellent = 2, kCritical = 3 };
  i32 luck = roll(0, 99), damage = strength * roll(80, 120) / 100;
  if (luck < 8) return {0, 0};
  if (luck < 14) return {damage * 2, kExcellent};
  return luck < 28 ? Blow{damage * 3 / 2, kCritical} : Blow{damage, 0};
}
void showBlow(Peer& p, u32 unit, Blow b, u8 percent, i32 shield = 0) {
  tellWorld(p, OutPacket(DAMAGE).AddUInt32(unit).AddInt32(b.damage).AddInt32(shield).AddUInt32(b.flags));
  tellWorld(p, OutPacket(HP).AddUInt32(unit).AddUInt8(percent));
}
void showAttack(Peer& p, u32 source, u16 skill, u32 target, f32 x, f32 z, f32 direction, bool special = false) {
  tellWorld(p, OutPacket(ATTACK)
                   .AddUInt32(source)
                   .AddUInt8(special ? 2 : skill != 0)
                   .AddUInt16(skill)
                   .AddUInt32(target)
                   .AddFloat(x)
                   .AddFloat(z)
                   .AddFloat(direction)
                   .AddInt32(0));
}

i64 experienceNeeded(const RealmCharacter& c) { return i64(c.level) * 90 + 200; }
void gainExperience(Peer& p, i64 amount) {
  auto& c = *p.character;
  c.experience += amount;
  while (c.experience >= experienceNeeded(c)) {
    c.experience -= experienceNeeded(c);
    ++c.level;
    tellWorld(p, OutPacket(VIEWPORT_LEVEL).AddUInt32(p.account->unitIndex()).AddInt32(c.level));
  }
  p.send(OutPacket(ADD_EXPERIENCE).AddInt64(amount).AddInt64(c.experience).AddInt64(experienceNeeded(c)));
}

// ---- beasts
void heal(const Inhabitant& home, RealmBeast& b) {
  b.life = b.mostLife = 60 + 35 * home.level;
  b.x = home.x, b.z = home.z, b.foe = 0;
}
void strikeBack(Peer& p, u32 which) {
  auto& b = p.realm.state.beasts[which];
  const u32 me = p.account->unitIndex(), it = kFirstInhabitant + which;
  if (b.life <= 0 || b.foe != me) return;
  f32 far = isAway(p) ? kGivesUp : distanceTo(p, b);
  if (far >= kGivesUp) {
    b.foe = 0;
    return;
  }
  if (far > kArmsLength) {
    const f32 left = kArmsLength * 0.8f / far;
    b.x += (p.character->x - b.x) * (1 - left), b.z += (p.character->z - b.z) * (1 - left);
    tellWorld(p, OutPacket(WALK).AddUInt32(it).AddUInt8(1).AddFloat(b.x).AddFloat(b.z));
    return p.after(std::max(far / inhabitants()[which].speed, 0.3f), [which](Peer& later) { strikeBack(later, which); });
  }
  const bool special = inhabitants()[which].level > 12 && roll(0, 3) == 0;  // strong ones know more than one blow
  showAttack(p, it, special ? u16(roll(0, 1)) : u16(0), me, p.character->x, p.character->z, 0, special);
  p.after(kBlowLands, [which, me](Peer& later) {
    if (isAway(later)) return;
    const i32 strength = 6 + 3 * inhabitants()[which].level;
    Blow blow = rollBlow(strength);
    const i32 shield = std::min(blow.damage / 3, later.character->powers[kShield]);
    changePower(later, kShield, -shield);
    changePower(later, kLife, shield - blow.damage);
    const i32 life = later.character->powers[kLife];
    blow.damage -= shield;
    showBlow(later, me, blow, u8(life * 100 / most(*later.character, kLife)), shield);
    if (life > 0) return;
    tellWorld(later, OutPacket(DIE).AddUInt32(me));
    later.after(kPlayerIsBack, [](Peer& back) {
      auto& c = *back.character;
      const RealmCharacter home;
      c.world = home.world, c.x = home.x, c.z = home.z;
      for (u8 power = 0; power < 4; ++power) c.powers[power] = most(c, power);
      back.send(OutPacket(RESPAWN).AddUInt16(c.world).AddFloat(c.x).AddFloat(c.z).AddFloat(180).AddInt64(1).AddUInt16(c.world));
    });
  });
  p.after(kBetweenBlows, [which](Peer& later) { strikeBack(later, which); });
}
void hit(Peer& p, u32 which, i32 force) {
  auto& b = p.realm.state.beasts[which];
  if (isAway(p) || b.life <= 0) return;
  const Inhabitant& who = inhabitants()[which];
  const Blow blow = rollBlow((30 + 2 * p.character->level) * force / 100);
  b.life = std::max(b.life - blow.damage, 0);
  const u32 unit = kFirstInhabitant + which;
  showBlow(p, unit, blow, b.percent());
  if (b.life > 0) {
    if (std::exchange(b.foe, p.account->unitIndex()) != p.account->unitIndex()) strikeBack(p, which);
    return;
  }
  b.foe = 0;
  tellWorld(p, OutPacket(DIE).AddUInt32(unit));
  gainExperience(p, 25 + 15 * who.level);
  p.after(kBeastIsBack, [which](Peer& later) {
    heal(inhabitants()[which], later.realm.state.beasts[which]);
    for (auto& peer : std::vector(later.realm.peers))
      if (peer->character && peer->character->world == 0) showInhabitant(*peer, which);
  });
}

// ---- players
const Craft* craftOf(const RealmCharacter& c, u16 skill) {
  for (auto& craft : kCrafts)
    if (craft.skill == skill && craft.classId == c.classId >> 4 && c.level >= craft.level) return &craft;
  return nullptr;
}
void help(Peer& p, const Craft& craft) {
  constexpr u16 kMend = 26;
  if (craft.skill == kMend) changePower(p, kLife, most(*p.character, kLife) / 3);
  if (!craft.buff) return;
  const u32 me = p.account->unitIndex();
  tellWorld(p, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(me).AddUInt16(craft.buff).AddBool(false));
  p.after(kBuffLasts, [me, buff = craft.buff](Peer& later) {
    tellWorld(later, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(me).AddUInt16(buff).AddBool(true));
  });
}
void attack(Peer& p, InPacket& in) {
  in.GetUInt32();
  const u32 target = in.GetUInt32();
  const bool isSkill = in.GetBool();
  const u16 skill = in.GetUInt16();
  const f32 x = in.GetFloat(), z = in.GetFloat(), direction = in.GetFloat();
  if (isAway(p)) return;
  const Craft* craft = isSkill ? craftOf(*p.character, skill) : nullptr;
  if (isSkill && (!craft || p.character->powers[kMana] < craft->mana || p.character->powers[kStamina] < craft->stamina)) return;
  if (craft) changePower(p, kMana, -craft->mana), changePower(p, kStamina, -craft->stamina);
  showAttack(p, p.account->unitIndex(), skill, target, x, z, direction);
  if (craft && !craft->force) return help(p, *craft);

  const i32 force = craft ? craft->force : 100;
  const f32 width = craft ? craft->width : 0;
  p.after(kBlowLands, [=](Peer& later) {
    auto& beasts = later.realm.state.beasts;
    for (u32 i = 0; i < beasts.size(); ++i) {
      const bool meant = target == kFirstInhabitant + i || (width > 0 && std::hypot(beasts[i].x - x, beasts[i].z - z) <= width);
      if (meant && inhabitants()[i].speed > 0) hit(later, i, force);
    }
  });
}

void sendSkills(Peer& p) {
  OutPacket list(SKILLS), binds(SKILL_BIND);
  auto& c = *p.character;
  size_t next = 0;
  const bool fresh = c.binds == decltype(c.binds){};
  if (fresh) c.binds.fill(kNoSkill);
  for (auto& s : skillsOf(c)) {
    list.AddUInt16(s.id).AddBool(s.learned).AddUInt8(s.rank).AddBool(s.learned).AddInt32(0).AddUInt8(s.weapon).AddUInt8(0);
    if (fresh && s.learned && next < c.binds.size()) c.binds[next++] = s.id;
  }
  for (u16 skill : c.binds) binds.AddUInt16(skill);
  p.send(list);
  p.send(binds);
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

std::vector<RealmSkill> skillsOf(const RealmCharacter& c) {
  std::vector<RealmSkill> all;
  for (auto& craft : kCrafts) {
    if (craft.classId != c.classId >> 4) continue;
    const bool learned = c.level >= craft.level && (!isTaught(craft.skill) || c.ranks.contains(craft.skill));
    all.push_back({craft.skill, learned, learned ? rankOf(c, craft.skill) : u8(0), craft.weapon});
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
  realm.state.beasts.resize(inhabitants().size());
  for (size_t i = 0; i < inhabitants().size(); ++i) heal(inhabitants()[i], realm.state.beasts[i]);
  realm.on(ATTACK, attack);
  realm.on(POSITION, leap);
  realm.on(SKILL_BIND, bindSkills);
}
