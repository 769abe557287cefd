// Which state of the skeleton "people" an attack plays.
#include "app/audio_manager.h"
#include "combat/attack_manager.h"
#include "combat/skill_traits.h"
#include "engine/core/chance.h"
#include "engine/core/lookup.h"
#include "items/item.h"
#include "units/equipment_data.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
using K = ItemKind2;
constexpr u8 kMummer = 9;  // class that fights with a blade in each hand

struct Attacker {
  u8 right = 0, left = 0;  // ItemKind2 of what the hands hold
  u16 rightId = 0xFFFF;
  bool twoHand = false, hasWings = false, isMounted = false, isFlying = false, hasReaper = false;
  u8 baseClass = 255;
  f32 loudness = 1;
  i32 either(i32 onFoot, i32 mounted) const { return isMounted ? mounted : onFoot; }
};
i32 draw(i32 count) { return the<Chance>().below(count); }
i32 sometimesNext() { return draw(5) == 1; }  // a second way to do the same

// ---- the basic attack, by what is held
i32 strikeWithTwoHands(const Attacker& a) {
  if (a.baseClass == kMummer) return 82;
  return isAnyOf(a.right, {1, 4, 5}) ? 69 + draw(3) : a.right == 2 ? 72 : 63;
}
i32 strikeWithOneHand(const Attacker& a) {
  if (isAnyOf(a.left, {0, K::ARROW, K::BOLT, K::BOOK, K::SHIELD})) return 65;
  constexpr i32 ways[] = {67, 66, 65, 65};  // a second blade joins in
  return ways[draw(4)];
}
i32 shoot(const Attacker& a) {  // with one gun, or with a second one in the left hand
  i32 last = a.isMounted ? 349 : a.isFlying ? 347 : 345;
  return a.left == K::MAGIC_GUN ? last - draw(2) : last;
}
i32 strikeWithSpear(const Attacker& a) {
  if (!a.twoHand) return 74;
  return isAnyOf(a.rightId, {Item::Get(3, 1), Item::Get(3, 2)}) ? 73 : 75 + draw(3);
}
i32 strike(const Attacker& a) {
  switch (a.right) {
    case 0: return a.either(63, 83);
    case K::SPEAR: return a.isMounted ? 85 : strikeWithSpear(a);
    case K::BOW: return a.either(78, 90);
    case K::CROSSBOW: return a.either(79, 91);
    case K::MAGIC_GUN: return shoot(a);
    default: break;
  }
  if (a.right > K::SCEPTER && !isAnyOf(a.right, {K::STAFF, K::STICK, K::BLADE})) return 63;
  if (a.isMounted) return a.baseClass == kMummer && !a.twoHand ? 92 : 83;
  return a.twoHand ? strikeWithTwoHands(a) : strikeWithOneHand(a);
}

i32 castByHand(const Attacker& a) { return a.either(116, 192) + sometimesNext(); }
i32 castAsClass(const Attacker& a) {
  constexpr u8 kHealers[] = {2, 12}, kCaller = 8;
  if (std::ranges::count(kHealers, a.baseClass)) return a.right == K::ORB ? a.either(397, 406) : a.either(120, 194);
  return a.baseClass == kCaller ? a.either(167, 244) : castByHand(a);
}
i32 rage(const Attacker& a) {
  i32 second = draw(3) == 1;
  AudioManager::PlayClip({.Path = "Attack/", .Asset = second ? "Rage_Buff_2" : "Rage_Buff_1", .Loudness = a.loudness});
  return second;
}
i32 animationOf(const Attacker& a, u16 skill, bool variant) {
  if (!skill) return strike(a);
  const SkillTraits::Motion& motion = TraitsOf(skill).motion;
  if (!motion.onFoot) return castAsClass(a);
  const i32 usual = a.either(motion.onFoot, motion.mounted), winged = a.hasWings && !a.isMounted ? 2 : 0;
  switch (motion.hands) {
    case SkillTraits::Any: return usual;
    case SkillTraits::Arrow: return usual + winged + (a.right != K::BOW);
    case SkillTraits::Arrows: return usual + winged + (a.right == K::CROSSBOW);
    case SkillTraits::Free: return usual + (!a.right ? 0 : !a.left ? 1 : 3);
    case SkillTraits::Learned: return usual + variant;
    case SkillTraits::Book: return a.left == K::MAGIC_BOOK ? usual : castByHand(a);
    case SkillTraits::Rage: return usual + rage(a);
    case SkillTraits::Reaper: return a.hasReaper ? a.either(129, 267) + draw(3) : usual;
  }
  return usual;
}
}  // namespace

i32 AttackManager::GetAttackAnimation(WorldUnit* unit, u16 skill, bool variant) {
  constexpr i32 kBareHands = 63;
  if (!unit) return kBareHands;
  Attacker a{.right = unit->GetEquipmentType(EquipmentType::WEAPON_01),
             .left = unit->GetEquipmentType(EquipmentType::WEAPON_02),
             .rightId = unit->GetEquipmentID(EquipmentType::WEAPON_01),
             .twoHand = unit->IsTwoHandWeapon(EquipmentType::WEAPON_01),
             .hasWings = unit->IsUsingWing(),
             .isMounted = unit->IsMount(),
             .isFlying = unit->IsFlying(),
             .hasReaper = bool(unit->Reaper),
             .loudness = ViewportManager::Loudness(unit->Position())};
  if (auto* player = unit->ToPlayer()) a.baseClass = player->BaseClass();
  return animationOf(a, skill, variant);
}
