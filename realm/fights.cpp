// Fighting, as plain as it can be: a blow takes a moment to land, whoever is hit strikes back, and comes back some time after its
// death.
#include "realm/fights.h"
#include "items/item_kind.h"
#include "map/tile_grid.h"
#include "realm/arena.h"
#include "realm/effects.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr u16 kNoSkill = 0xFFFF, kStep = 6;
constexpr f64 kBeastIsBack = 9, kBuffLasts = 12;  // seconds
constexpr f32 kGivesUp = 12, kArmsLength = 1.6f;  // tiles

bool isSafe(Peer& p) { return p.realm.ground(0).Get(p.character->x, p.character->z) & TileType::Safe; }
f32 distanceTo(const Peer& p, const RealmBeast& b) { return std::hypot(p.character->x - b.x, p.character->z - b.z); }
bool wears(const RealmCharacter& c, u8 slot, u16 item) { return c.worn.contains(slot) && c.worn.at(slot).id == item; }

bool owns(const RealmCharacter& c, const ItemFacts& gear) {
  auto isIt = [&](auto& at) { return at.second.id == gear.id; };
  return std::ranges::any_of(c.worn, isIt) || std::ranges::any_of(c.bag, isIt);
}
const ItemFacts* findGear(const Peer& p, const Inhabitant& who, i32 kill) {  // none: there is nothing to wear this time
  constexpr i32 kOftenWhileMissing = 3, kElse = 10;                          // one beast in so many
  auto& c = *p.character;
  auto gear = p.realm.tables.gearFor(c.classId, std::min(c.level, who.level + 5));
  auto worthNow = [&](auto* g) {  // of what the finder wears there
    auto worn = c.worn.find(u8(g->slot));
    auto* now = worn == c.worn.end() ? nullptr : p.realm.tables.item(worn->second.id);
    return now ? now->worth : 0;
  };
  std::erase_if(gear, [&](auto* g) { return worthNow(g) > g->worth || (g->level <= 1 && owns(c, *g)); });
  auto keep = [&](auto isWanted) {  // false: there are none
    const bool found = std::ranges::any_of(gear, isWanted);
    if (found) std::erase_if(gear, [&](auto* g) { return !isWanted(g); });
    return found;
  };
  const bool misses = keep([&](auto* g) { return !c.worn.contains(u8(g->slot)) && !owns(c, *g); });
  keep([&](auto* g) { return g->worth > worthNow(g) && !owns(c, *g); });
  const bool isTime = who.special >= 0 || kill % (misses ? kOftenWhileMissing : kElse) == 0;
  return isTime && !gear.empty() ? gear[size_t(roll(0, i32(gear.size()) - 1))] : nullptr;
}
void leaveSomething(Peer& p, const Inhabitant& who, const RealmBeast& b) {
  constexpr u16 kSalves[] = {7169, 7170, 7171, 7238};
  const i32 kill = p.character->kills++;
  if (auto* gear = findGear(p, who, kill)) {
    RealmItem item = p.realm.tables.fresh(gear->id, 1, u8(roll(0, 2)));
    item.luck = roll(0, 4) == 0;
    item.quality = u8(std::max(roll(-6, 4), 0));
    return layDown(p, item, 0, b.x, b.z);
  }
  if (kill % 5 == 4) return layDown(p, {.id = kSalves[std::min(who.level / 10, 3)], .durability = 2}, 0, b.x, b.z);
  layDown(p, {.id = CURRENCY_TYPE::ZEN}, 10 + 8 * who.level + roll(0, 4 * who.level), b.x, b.z);
}

// ---- beasts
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
    std::vector<Vec2> taken;
    for (auto& other : p.realm.state.beasts)
      if (&other != &b && other.foe == me && other.life > 0) taken.push_back({other.x, other.z});
    const Vec2 to = placeBeside({p.character->x, p.character->z}, {b.x, b.z}, kArmsLength * 0.8f, taken);
    b.x = to.x, b.z = to.y;
    tellWorld(p, OutPacket(WALK).AddUInt32(it).AddUInt8(1).AddFloat(b.x).AddFloat(b.z));
    return p.after(std::max(far / who.speed, 0.3f), [which](Peer& later) { strikeBack(later, which); });
  }
  const bool isSpecial = who.special >= 0 && ++b.blows % 3 == 0;
  showAttack(p, it, isSpecial ? kSpecial : kBlow, isSpecial ? u16(who.special) : u16(0), me, {p.character->x, p.character->z}, 0);
  p.after(isSpecial ? 2 * kLands : kLands, [who = &who, isSpecial](Peer& later) {
    if (strikePlayer(later, strengthOf(*who) * (isSpecial ? 2 : 1))) fellPlayer(later, creatureName(later, who->creature));
  });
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
}
// ---- whoever a player can strike
std::vector<Foe> foesOf(Peer& p) {
  if (p.arena) return p.arena->Foes();
  std::vector<Foe> all;
  auto& people = p.realm.tables.inhabitants;
  for (u32 i = 0; i < people.size(); ++i)
    if (auto& b = p.realm.state.beasts[i]; people[i].speed > 0 && b.life > 0)
      all.push_back({kFirstInhabitant + i, &people[i], &b});
  return all;
}
void hit(Peer& p, const Foe& foe, i32 force, const SkillFacts* skill) {
  auto& b = *foe.body;
  if (isAway(p) || b.life <= 0) return;
  const u32 me = p.account->unitIndex();
  const HitRate rate = hitRateOf(p);
  const Blow blow = rollBlow(i32(strengthOf(p) * f32(force) / 100), rate.Misses(), kCriticals + i32(rate.Beyond()));
  if (p.arena && p.arena->IsPushed(foe.unit)) return;  // nothing hurts it
  b.life = std::max(b.life - blow.damage, 0);
  showBlow(p, foe.unit, blow, b.percent());
  if (skill && blow.damage)
    tellWorld(p, OutPacket(ATTACK).AddUInt32(me).AddUInt8(kHitEffect).AddUInt16(skill->id).AddUInt32(foe.unit).AddBool(true));
  if (skill && skill->element && b.life > 0) {
    const i32 more = blow.damage / 5;
    b.life = std::max(b.life - more, 1);
    tellWorld(p, OutPacket(ELEMENTAL_DAMAGE).AddUInt32(foe.unit).AddUInt8(skill->element).AddInt32(more).AddUInt8(more ? 0 : 1));
  }
  if (p.arena) return b.life > 0 ? void() : p.arena->Fell(foe.unit, me);
  const u32 which = foe.unit - kFirstInhabitant;
  if (b.life <= 0) return fall(p, which);
  if (foe.who->special >= 0) showBossLife(p, *foe.who, b);
  if (std::exchange(b.foe, me) != me) strikeBack(p, which);
}

// ---- players
Peer* playerOf(Peer& near, u32 unit) {  // none: nobody plays it here
  auto plays = [&](auto& p) { return p->account && p->character && p->account->unitIndex() == unit; };
  const auto found = std::ranges::find_if(near.realm.peers, plays);
  return found == near.realm.peers.end() || (*found)->character->world != near.character->world ? nullptr : found->get();
}
void refresh(Peer& p, u32 neighbour) {
  tellWorld(p, OutPacket(HP).AddUInt32(neighbour).AddUInt8(100));
  if (auto slot = std::ranges::find(p.party, neighbour); slot != p.party.end())
    p.send(OutPacket(PARTY_UPDATE).AddUInt8(u8(slot - p.party.begin())).AddUInt8(100).AddUInt8(100));
}
void showEffect(Peer& near, u32 unit, u16 effect) {  // on whom no client plays
  tellWorld(near, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(unit).AddUInt16(effect).AddBool(false));
  near.after(kBuffLasts, [=](Peer& later) {
    tellWorld(later, OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(unit).AddUInt16(effect).AddBool(true));
  });
}
void help(Peer& p, const SkillFacts& skill, u32 target) {
  constexpr u16 kMend = 26;
  constexpr u8 kFriend = 3;  // SkillFacts::target
  const bool isForOther = skill.target == kFriend && (neighbour(target) || playerOf(p, target));
  const u32 whom = isForOther ? target : p.account->unitIndex();
  Peer* player = playerOf(p, whom);  // none: a neighbour
  if (skill.id == kMend && player) changePower(*player, kLife, most(*player->character, kLife) / 3);
  if (skill.id == kMend && !player) refresh(p, whom);
  if (!skill.buff) return;
  if (player) giveEffect(*player, Effect(skill.buff), skill.buff == kHoldTheFord ? 30 : 10, kBuffLasts);
  else showEffect(p, whom, skill.buff);
}
void weaken(Peer& p, const std::vector<Foe>& foes, u16 effect) {
  constexpr u16 kSleep = 72;
  for (auto& foe : foes) {
    showEffect(p, foe.unit, effect);
    if (effect == kSleep) foe.body->foe = 0;  // until somebody wakes it
  }
}
void stepThroughLight(Peer& p, f32 direction, f32 reach) {  // as far ahead as one can stand
  constexpr f32 kDegrees = std::numbers::pi_v<f32> / 180;
  auto& c = *p.character;
  const Vec2 ahead{std::sin(direction * kDegrees), std::cos(direction * kDegrees)};
  while (reach > 0 && !p.realm.ground(c.world).IsWalkZone(c.x + ahead.x * reach, c.z + ahead.y * reach)) --reach;
  c.x += ahead.x * reach, c.z += ahead.y * reach;
  p.after(0.6, [direction](Peer& there) {
    if (!there.character) return;
    auto& c = *there.character;
    const u32 me = there.account->unitIndex();
    tellOthers(there, OutPacket(POSITION).AddUInt32(me).AddFloat(c.x).AddFloat(c.z).AddFloat(direction));
    showPlayer(there, there);  // its own client waits for that
    tellWorld(there, OutPacket(EFFECT).AddUInt32(me).AddUInt16(kArrival));
  });
}
std::vector<Foe> aimedAt(Peer& p, u32 target, const SkillFacts* skill, Vec2 at) {  // whom it hits
  constexpr u16 kLightning = 76, kToll = 215;                                      // they jump on to the next two
  constexpr f32 kJump = 5;
  const auto all = foesOf(p);
  std::vector<Foe> found;
  auto take = [&](Vec2 middle, f32 width, size_t most) {
    for (auto& foe : all)
      if (found.size() < most && std::hypot(foe.body->x - middle.x, foe.body->z - middle.y) <= width &&
          std::ranges::find(found, foe.unit, &Foe::unit) == found.end())
        found.push_back(foe);
  };
  const auto first = std::ranges::find(all, target, &Foe::unit);
  if (first != all.end()) found.push_back(*first);
  if (skill && skill->width() > 0) take(at, skill->width(), all.size());
  if (!skill || found.empty() || (skill->id != kLightning && skill->id != kToll)) return found;
  take({found[0].body->x, found[0].body->z}, kJump, 3);
  OutPacket chain(CHAIN_EFFECT);
  chain.AddUInt32(p.account->unitIndex()).AddUInt16(skill->id);
  for (auto& foe : found) chain.AddUInt32(foe.unit);
  if (found.size() > 1) tellWorld(p, chain);
  return found;
}
void joinIn(Peer& p, const std::vector<Foe>& foes) {  // the raven, the pet and the party of whoever strikes
  constexpr u16 kRaven = 13 * 512 + 5;
  constexpr u8 kPetsAtWork = 3;
  auto& c = *p.character;
  const u32 me = p.account->unitIndex();
  if (wears(c, 1, kRaven)) {
    OutPacket raven(DARK_RAVEN_ATTACK);
    raven.AddUInt32(me);
    for (auto& foe : foes) raven.AddUInt32(foe.unit);
    tellWorld(p, raven);
    for (auto& foe : foes) hit(p, foe, 28 + c.stats[kLeadership] / 10, nullptr);
  }
  for (u32 unit : p.party)
    if (auto& foe = *foes[0].body; !p.arena && neighbourName(unit) && foe.life > 0) {
      showAttack(p, unit, kBlow, 0, foes[0].unit, {foe.x, foe.z}, 0);
      hit(p, foes[0], 20, nullptr);
    }
  if (!c.pets.empty() && c.pets.begin()->first < kPetsAtWork && foes[0].body->life > 0)
    tellWorld(p, OutPacket(PET_ATTACK).AddUInt8(c.pets.begin()->first).AddUInt32(me).AddUInt32(foes[0].unit));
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
  if (skill && !skill->damage)
    return skill->kind == SkillFacts::kAttack ? weaken(p, aimedAt(p, target, skill, at), skill->buff) : help(p, *skill, target);
  const i32 force = skill ? (100 + skill->damage / 2) * (100 + kGainOfRank * rankOf(c, id)) / 100 : 100;
  p.after(kLands, [=](Peer& later) {
    if (isAway(later)) return;
    const auto foes = aimedAt(later, target, skill, at);
    for (auto& foe : foes) hit(later, foe, force, skill);
    if (!foes.empty()) joinIn(later, foes);
  });
}

struct Salve {  // gives a part of the whole, the stronger ones more
  u16 first, count;
  std::vector<u8> helps;
  i32 Gives(const RealmCharacter& c, u16 item, u8 power) const {
    return std::max(most(c, power) / (count == 1 ? 2 : 5 - (item - first)), 1);
  }
};
const Salve* salveOf(u16 item) {
  static const Salve all[] = {{7168, 4, {kLife}}, {7172, 3, {kMana}}, {7203, 3, {kShield}}, {7206, 3, {kLife, kShield}},
                              {7238, 1, {kLife}}, {7239, 1, {kMana}}, {7301, 1, {kShield}}};
  const auto s = std::ranges::find_if(all, [=](auto& one) { return item >= one.first && item < one.first + one.count; });
  return s == std::end(all) ? nullptr : s;
}

void sendSkills(Peer& p) {
  OutPacket list(SKILLS), binds(SKILL_BIND);
  auto& c = *p.character;
  size_t next = 0;
  const bool fresh = c.binds == decltype(c.binds){};
  if (fresh) c.binds.fill(kNoSkill);
  for (auto& s : skillsOf(p.realm.tables, c)) {
    addRank(list.AddUInt16(s.id).AddBool(s.learned).AddUInt8(s.rank), *p.realm.tables.skill(s.id), s.rank);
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

Vec2 placeBeside(Vec2 foe, Vec2 from, f32 far, const std::vector<Vec2>& taken) {
  constexpr f32 kTurn = 0.7f, kWide = 0.9f;  // radians; tiles that each of them needs
  constexpr i32 kPlaces = 9;
  const Vec2 way = from - foe;
  const f32 ahead = std::atan2(way.y, way.x);
  for (i32 i = 1; i <= kPlaces; ++i) {
    const f32 angle = ahead + f32(i / 2) * (i % 2 ? -kTurn : kTurn);
    const Vec2 place = foe + Vec2{std::cos(angle), std::sin(angle)} * far;
    if (std::ranges::none_of(taken, [&](Vec2 other) { return distance(other, place) < kWide; })) return place;
  }
  return foe + Vec2{std::cos(ahead), std::sin(ahead)} * far;
}
void heal(const Inhabitant& home, RealmBeast& b) {
  b.life = b.mostLife = lifeOf(home);
  b.x = home.x, b.z = home.z, b.foe = 0;
}

i32 draughtsThatHelp(const Peer& p, u16 item) {
  constexpr f64 kPause = 1;  // second
  auto& c = *p.character;
  const Salve* salve = salveOf(item);
  const auto last = c.drunk.find(item);
  if (!salve || (last != c.drunk.end() && p.realm.now() < last->second + kPause)) return 0;
  i32 most = 0;
  for (u8 power : salve->helps) {
    const i32 missing = ::most(c, power) - c.powers[power], gives = salve->Gives(c, item, power);
    most = std::max(most, (missing + gives - 1) / gives);
  }
  return most;
}
void drink(Peer& p, u16 item) {
  const Salve* salve = salveOf(item);
  if (!salve) return;
  p.character->drunk[item] = p.realm.now();
  for (u8 power : salve->helps) changePower(p, power, salve->Gives(*p.character, item, power));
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
void endFights(Peer& p) {
  for (auto& beast : p.realm.state.beasts)
    if (beast.foe == p.account->unitIndex()) beast.foe = 0;
}
void greetFighter(Peer& p) {
  auto& c = *p.character;
  if (c.powers == decltype(c.powers){}) restore(p);
  else showPowers(p);
  sendSkills(p);
  p.send(OutPacket(EXPERIENCE).AddInt64(p.character->experience).AddInt64(experienceNeeded(*p.character)));
  endFights(p);
  if (!std::exchange(p.recovers, true)) p.after(2, recover);
}

void addFights(Realm& realm) {
  auto& all = realm.tables.inhabitants;
  realm.state.beasts.resize(all.size());
  for (size_t i = 0; i < all.size(); ++i) heal(all[i], realm.state.beasts[i]);
  realm.on(ATTACK, attack);
  realm.on(POSITION, leap);
  realm.on(SKILL_BIND, bindSkills);
}
