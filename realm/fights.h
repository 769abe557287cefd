// What fights are made of, in the valley and in arenas alike.
#pragma once
#include "realm/world.h"

struct Blow {
  i32 damage;
  u32 flags;
};
constexpr i32 kMisses = 8, kExcellents = 6, kCriticals = 14, kWeakest = 80, kHardest = 120;  // percent: of blows, and of strength
Blow rollBlow(i32 strength, i32 misses = kMisses, i32 criticals = kCriticals);
i32 lifeOf(const Inhabitant&);
void heal(const Inhabitant&, RealmBeast&);  // it is whole, and at home
i32 strengthOf(const Inhabitant&);
f32 strengthOf(const Peer&);  // its trade and its weapon count; its sheet shows the same
struct HitRate {
  static constexpr f32 kSurest = 600, kPasses = 2;  // percent of what is beyond need make blows critical
  f32 value, usual;                                 // usual: of somebody without practice
  f32 Beyond() const { return std::max(value - kSurest, 0.f) * kPasses / 100; }
  i32 Misses() const { return i32(std::round(kMisses * usual / std::max(value, usual))); }
};
HitRate hitRateOf(const Peer&);
i32 armourOf(const Peer&);                        // as its sheet has it, too
bool isMagician(const RealmTables&, u8 classId);  // lives on energy

// Around its foe, so that those who fight don't stand in one another: the free place nearest to where it comes from.
Vec2 placeBeside(Vec2 foe, Vec2 from, f32 far, const std::vector<Vec2>& taken);

enum AttackKind : u8 { kBlow, kSkill, kSpecial, kHitEffect };
void showAttack(Peer& near, u32 source, AttackKind, u16 skill, u32 target, Vec2 at, f32 direction);
void showBlow(Peer& near, u32 unit, Blow, u8 percent, i32 shield = 0);

bool isAway(const Peer&);  // or dead: nobody can strike it
void fellPlayer(Peer&, sv by);
bool strikePlayer(Peer&, i32 strength);                               // true: it must fall
constexpr u16 kArrival = 19;                                          // an effect
constexpr f64 kPlayerIsBack = 5, kBetweenBlows = 1.7, kLands = 0.35;  // seconds

enum Power : u8 { kLife, kMana, kShield, kStamina };
i32 most(const RealmCharacter&, u8 power);
i32 recoveryOf(const RealmCharacter&, u8 power);  // every two seconds
u8 percentOf(const Peer&, u8 power);
void changePower(Peer&, u8 power, i32 by);  // its party sees life and mana
void showPowers(Peer&);
void restore(Peer&);  // all of them
void recover(Peer&);  // little by little, for as long as it is there

i64 gainExperience(Peer&, i64 amount);  // levels, too; how much came of it
i64 experienceOf(const Inhabitant&);    // for defeating it
i64 experienceNeeded(const RealmCharacter&);

struct Foe {  // that a player can strike
  u32 unit;
  const Inhabitant* who;
  RealmBeast* body;
};
