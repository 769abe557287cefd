// What fights are made of, in the valley and in arenas alike.
#pragma once
#include "realm/world.h"

struct Blow {
  i32 damage;
  u32 flags;
};
Blow rollBlow(i32 strength);
i32 lifeOf(const Inhabitant&);
void heal(const Inhabitant&, RealmBeast&);  // it is whole, and at home
i32 strengthOf(const Inhabitant&);
i32 strengthOf(const Peer&);

// Around its foe, so that those who fight don't stand in one another: the free place nearest to where it comes from.
Vec2 placeBeside(Vec2 foe, Vec2 from, f32 far, const std::vector<Vec2>& taken);

enum AttackKind : u8 { kBlow, kSkill, kSpecial, kHitEffect };
void showAttack(Peer& near, u32 source, AttackKind, u16 skill, u32 target, Vec2 at, f32 direction);
void showBlow(Peer& near, u32 unit, Blow, u8 percent, i32 shield = 0);

bool isAway(const Peer&);  // or dead: nobody can strike it
void fellPlayer(Peer&, sv by);
void strikePlayer(Peer&, sv by, i32 strength);                        // it may fall, and comes back
constexpr u16 kArrival = 19;                                          // an effect
constexpr f64 kPlayerIsBack = 5, kBetweenBlows = 1.7, kLands = 0.35;  // seconds

enum Power : u8 { kLife, kMana, kShield, kStamina };
i32 most(const RealmCharacter&, u8 power);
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
