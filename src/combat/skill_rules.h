// What the player has to hold and to ride for a skill. The server names a rule of each kind for every skill.
#pragma once
#include "engine/core/types.h"

struct WorldUnit;
namespace Database {
struct SkillInfo;
}

struct WeaponsInHand {
  static constexpr u16 kNone = 0xFFFF;
  struct Hand {
    u8 kind = 0, kind3 = 0;  // ItemKind2, ItemKind3; 0: empty
  };
  u16 id = kNone;  // of the right one
  bool twoHand = false;
  Hand right, left;

  static WeaponsInHand OfLocalPlayer();
  bool Has(u8 kind) const { return right.kind == kind || left.kind == kind; }
  bool HasAmmunition() const;  // also when none is needed
};

namespace SkillRules {
bool FitsMount(u8 rule, u16 mount);                          // an item; 0xFFFF: on foot
bool FitsWeapons(u8 rule, u16 skill, const WeaponsInHand&);  // arrows and bolts aside
bool FitsCondition(u16 skill, const WeaponsInHand&);         // what single skills ask for besides
bool IsMarkedFor(u16 skill, const WorldUnit& target);        // three finish what a buff has begun
f32 GetCooldown(const Database::SkillInfo&);                 // seconds, with what the player has learned
constexpr bool NeedsAmmunition(u8 rule) { return rule == 5; }
}  // namespace SkillRules
