#include "combat/skill_rules.h"

#include "character/buffs.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "engine/core/lookup.h"
#include "items/wardrobe.h"
#include "units/equipment_data.h"
#include "units/world_unit.h"

static bool hasBuff(u16 id) { return the<PlayerBuffs>().HasBuff(id); }

WeaponsInHand WeaponsInHand::OfLocalPlayer() {
  WeaponsInHand w;
  auto* worn = WardrobeManager::Instance();
  auto hand = [&](i32 slot) {
    auto* info = DatabaseManager::GetItemInfo(worn->GetItem(slot).get());
    return info ? Hand{info->Kind2, info->Kind3} : Hand{};
  };
  w.right = hand(EquipmentType::WEAPON_01), w.left = hand(EquipmentType::WEAPON_02);
  w.id = worn->GetItemID(EquipmentType::WEAPON_01);
  auto* info = DatabaseManager::GetItemInfo(i32(w.id));
  w.twoHand = info && info->TwoHand;
  return w;
}
bool WeaponsInHand::HasAmmunition() const {
  if (left.kind == ItemKind2::QUIVER) return true;
  return right.kind == ItemKind2::BOW        ? left.kind == ItemKind2::ARROW
         : right.kind == ItemKind2::CROSSBOW ? left.kind == ItemKind2::BOLT
                                             : true;
}

bool SkillRules::FitsMount(u8 rule, u16 mount) {
  constexpr auto steed = [](u16 index) { return Item::Get(13, index); };
  constexpr u8 kWolf = 46;  // ItemKind2
  switch (rule) {
    case 1: return mount == steed(2);
    case 2: return mount == steed(3);
    case 3: return mount == steed(4);
    case 4: {
      auto* info = DatabaseManager::GetItemInfo(i32(mount));
      return isAnyOf(mount, {steed(37), steed(46), steed(47)}) || (info && info->Kind2 == kWolf);
    }
    case 5: return mount == WeaponsInHand::kNone;
  }
  return true;
}

bool SkillRules::FitsWeapons(u8 rule, u16 skill, const WeaponsInHand& w) {
  constexpr u8 kSword = 2;
  constexpr u16 kBerserker = 81, kDarkness = 301;  // buffs
  switch (rule) {
    case 2: return w.id < Item::Get(4, 0);
    case 3: return w.right.kind == kSword;
    case 4: return w.right.kind == ItemKind2::SPEAR;
    case 5: return isAnyOf(w.right.kind, {ItemKind2::BOW, ItemKind2::CROSSBOW});
    case 6: return w.right.kind == ItemKind2::STAFF;
    case 7: return w.Has(ItemKind2::FIST);
    case 8: return w.left.kind == ItemKind2::SHIELD;
    case 9: return w.Has(ItemKind2::RUNIC_MACE);
    case 10: return w.right.kind == ItemKind2::STICK && (skill == SkillID::Fury || hasBuff(kBerserker));
    case 11: return w.left.kind == ItemKind2::BOOK && (!TraitsOf(skill).Is(SkillTraits::SummonBook) || hasBuff(kDarkness));
    case 12: return w.Has(ItemKind2::BLADE);
    case 14: return w.Has(ItemKind2::ORB);
    case 50: return w.right.kind3 == ItemKind3::ARCHANGEL_LIT || w.left.kind3 == ItemKind3::ARCHANGEL_LIT;
    case 51: return w.Has(kSword);
    case 52: return w.right.kind == ItemKind2::MAGIC_GUN;
  }
  return true;
}

bool SkillRules::FitsCondition(u16 skill, const WeaponsInHand& w) {
  constexpr u16 kStrongBelief = 325, kIllusionAvatar = 409;
  switch (skill) {
    case SkillID::LastStand: return hasBuff(kStrongBelief);
    case SkillID::TwoHandedCut: return w.right.kind && w.twoHand;
    case SkillID::OneHandedCut: return w.right.kind && !w.twoHand;
    case SkillID::Illusion: return !hasBuff(kIllusionAvatar);
  }
  return true;
}

bool SkillRules::IsMarkedFor(u16 skill, const WorldUnit& target) {
  const u16 mark = TraitsOf(skill).mark;
  return !mark || target.HasBuff(mark);
}

f32 SkillRules::GetCooldown(const Database::SkillInfo& skill) {
  if (skill.Cooldown <= 0 || the<SkillTreeMajesticManager>().HasCooldownRemoved(skill.ID)) return 0;
  const SkillTraits& traits = TraitsOf(skill.ID);
  if (!traits.HasBonus()) return skill.Cooldown;
  auto& tree = the<SkillTreeManager>();
  const auto [entry, effect, value] = traits.bonus;
  const f32 seconds = effect == SkillTraits::Cooldown        ? value
                      : effect == SkillTraits::FasterByValue ? skill.Cooldown - tree.GetValue(entry)
                      : effect == SkillTraits::FasterByLevel ? skill.Cooldown - f32(tree.GetLevel(entry))
                                                             : skill.Cooldown;
  return std::max(seconds, 0.f);
}
