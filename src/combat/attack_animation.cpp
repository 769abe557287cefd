// Which state of the skeleton "people" an attack plays.
#include "app/audio_manager.h"
#include "combat/attack_manager.h"
#include "engine/core/chance.h"
#include "engine/core/lookup.h"
#include "items/item.h"
#include "units/equipment_data.h"
#include "units/world_player.h"

namespace {
using K = ItemKind2;
constexpr u8 kMummer = 9;  // class that fights with a blade in each hand

struct Attacker {
  u8 right = 0, left = 0;  // ItemKind2 of what the hands hold
  u16 rightId = 0xFFFF;
  bool twoHand = false, hasWings = false, isMounted = false, isFlying = false, hasReaper = false;
  u8 baseClass = 255;
  i32 either(i32 onFoot, i32 mounted) const { return isMounted ? mounted : onFoot; }
};
i32 draw(i32 count) { return the<Chance>().below(count); }
i32 sometimesNext() { return draw(5) == 1; }  // a second way to do the same

struct Row {
  i32 onFoot, mounted;
  std::array<u16, 13> skills;
};
constexpr Row kAlways[] = {
    {121, 195, {6}},
    {124, 196, {10}},
    {122, 197, {12, 65}},
    {123, 198, {14}},
    {169, 249, {18}},
    {93, 251, {19}},
    {94, 252, {20}},
    {95, 253, {21}},
    {96, 254, {22}},
    {97, 255, {23}},
    {120, 194, {26, 27, 28, 30, 31, 32, 33, 34, 35, 36, 432, 2026, 2027}},
    {115, 200, {40}},
    {98, 201, {41, 55, 731, 732, 2012}},
    {99, 202, {42}},
    {113, 203, {43, 723, 1501}},
    {63, 88, {47, 49}},
    {111, 207, {48, 740, 1500, 1502, 1503, 2014, 2015, 2016, 2021, 2031}},
    {72, 85, {56, 2028, 2030}},
    {100, 209, {60, 61, 66, 78, 238, 737}},
    {210, 210, {62}},
    {101, 211, {63}},
    {116, 192, {64}},
    {170, 217, {77, 652}},
    {128, 218, {214}},
    {126, 219, {215}},
    {125, 220, {217, 218, 219, 221, 222, 289, 461, 661}},
    {132, 221, {223, 224, 225, 729, 730}},
    {143, 222, {230}},
    {135, 225, {233, 286, 287}},
    {171, 226, {234, 425, 426, 430, 2008, 2011, 2024}},
    {142, 227, {236}},
    {141, 228, {237, 2013}},
    {404, 405, {245}},
    {407, 408, {246}},
    {409, 410, {247}},
    {172, 258, {260}},
    {173, 259, {261}},
    {174, 260, {262}},
    {175, 229, {263}},
    {178, 231, {264}},
    {177, 261, {265}},
    {179, 234, {270, 739}},
    {145, 235, {271}},
    {146, 236, {272}},
    {150, 237, {273, 2032}},
    {147, 238, {274}},
    {153, 262, {275}},
    {144, 239, {276}},
    {148, 240, {277}},
    {151, 263, {278}},
    {149, 264, {279}},
    {164, 241, {282}},
    {165, 242, {283}},
    {167, 244, {284}},
    {168, 245, {285}},
    {182, 270, {292}},
    {186, 272, {293, 294, 2029}},
    {191, 273, {295}},
    {190, 271, {297}},
    {156, 246, {344}},
    {157, 247, {495, 642}},
    {162, 265, {631}},
    {163, 266, {651}},
    {152, 248, {700}},
    {352, 362, {2001}},
    {353, 363, {2002}},
    {357, 366, {2003}},
    {358, 367, {2004}},
    {360, 369, {2005}},
    {359, 368, {2006}},
};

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

i32 otherSkill(const Attacker& a) {
  constexpr u8 kHealers[] = {2, 12}, kCaller = 8;
  if (std::ranges::count(kHealers, a.baseClass)) return a.right == K::ORB ? a.either(397, 406) : a.either(120, 194);
  return a.baseClass == kCaller ? a.either(167, 244) : a.either(116, 192) + sometimesNext();
}
i32 rage(const Attacker& a) {
  i32 second = draw(3) == 1;
  if (auto* audio = AudioManager::Instance()) audio->Play("Attack/", second ? "Rage_Buff_2" : "Rage_Buff_1");
  return a.either(180, 232) + second;
}
i32 animationOf(const Attacker& a, u16 skill, bool variant) {
  if (!skill) return strike(a);
  for (auto& row : kAlways)
    if (std::ranges::count(row.skills, skill)) return a.either(row.onFoot, row.mounted);
  auto fromBook = [&](i32 onFoot, i32 mounted) {
    return a.left == K::MAGIC_BOOK ? a.either(onFoot, mounted) : a.either(116, 192) + sometimesNext();
  };
  switch (skill) {
    case 24:
    case 51:
    case 52:
    case 235:
    case 427:
    case 727: return a.right == K::BOW ? a.either(78 + 2 * a.hasWings, 90) : a.either(79 + 2 * a.hasWings, 91);
    case 46:
    case 2023: return a.right == K::CROSSBOW ? a.either(103 + 2 * a.hasWings, 205) : a.either(102 + 2 * a.hasWings, 204);
    case 76: return !a.right ? 213 : !a.left ? 214 : 216;
    case 232: return variant ? a.either(134, 224) : a.either(133, 223);
    case 241: return fromBook(394, 413);
    case 242: return fromBook(396, 414);
    case 243: return fromBook(411, 412);
    case 266:
    case 267:
    case 268:
    case 565: return rage(a);
    case 288: return a.hasReaper ? a.either(129, 267) + draw(3) : a.either(132, 221);
  }
  return otherSkill(a);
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
             .hasReaper = bool(unit->Reaper)};
  if (auto* player = unit->ToPlayer()) a.baseClass = player->BaseClass();
  return animationOf(a, skill, variant);
}
