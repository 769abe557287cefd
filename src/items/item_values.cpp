// What an item is worth to the local player's character. Divisions are those of whole numbers.
#include "character/character_manager.h"
#include "data/database.h"
#include "data/formula.h"
#include "engine/core/lookup.h"
#include "items/item.h"

using enum ItemOptionType;

namespace {
enum Stat { kStrength, kAgility, kVitality, kEnergy, kLeadership };
constexpr u16 kWingsteed = Item::Get(13, 3), kHorse = Item::Get(13, 4), kTransformingRing = Item::Get(13, 10);
constexpr u16 kLeftAlone = Item::Get(14, 113), kManaRing = Item::Get(13, 24), kStaminaPendant = Item::Get(13, 28);
constexpr i32 kHighLevel = 219;  // table levels above it have another scale

i32 bonusOfHighLevels(i32 level) { return level >= 10 ? (level - 9) * (level - 8) / 2 : 0; }

// Which damage wings raise stands in two bits of their excellent byte.
struct WingOption {
  std::initializer_list<u16> ids;
  struct Choice {
    u8 bit;
    ItemOptionType type;
  };
  std::initializer_list<Choice> choices;
  ItemOptionType otherwise;
};
constexpr u8 k4 = 16, k5 = 32;
const WingOption kWingOptions[] = {
    {{6144, 6149, 6193, 6299, 6318, 6413}, {{k5, PHYSICAL_DAMAGE}}, HP_RECOVERY},
    {{6145, 6185}, {{k5, HP_RECOVERY}}, WIZARDRY_DAMAGE},
    {{6146, 6147, 6317, 6686}, {{k5, HP_RECOVERY}}, PHYSICAL_DAMAGE},
    {{6148, 6300}, {{k5, WIZARDRY_DAMAGE}}, HP_RECOVERY},
    {{6150}, {{k5, PHYSICAL_DAMAGE}, {k4, HP_RECOVERY}}, WIZARDRY_DAMAGE},
    {{6171, 6181, 6296, 6302, 6304, 6558, 6611, 6613, 6633, 6634}, {{k4, WIZARDRY_DAMAGE}, {k5, DEFENSE}}, HP_RECOVERY},
    {{6180, 6182, 6184, 6194, 6320, 6322, 6414, 6559, 6560, 6562, 6564, 6565, 6616, 6618},
     {{k4, PHYSICAL_DAMAGE}, {k5, DEFENSE}},
     HP_RECOVERY},
    {{6183, 6561}, {{k4, PHYSICAL_DAMAGE}, {k5, WIZARDRY_DAMAGE}}, HP_RECOVERY},
    {{6186}, {{k5, WIZARDRY_DAMAGE}, {k4, HP_RECOVERY}}, CURSE_DAMAGE},
    {{6187, 6563}, {{k4, WIZARDRY_DAMAGE}, {k5, CURSE_DAMAGE}}, HP_RECOVERY},
    {{6406, 6407, 6409}, {{k4, PHYSICAL_DAMAGE}}, HP_RECOVERY},
    {{6408}, {{k4, WIZARDRY_DAMAGE}}, CURSE_DAMAGE},
    {{6410}, {}, HP_RECOVERY},
    {{6412}, {{k5, WIZARDRY_DAMAGE}, {k4, PHYSICAL_DAMAGE}}, HP_RECOVERY},
};

std::optional<ItemOptionType> optionOf(const Database::ItemInfo& row) {
  switch (u8 kind = row.Kind2) {
    case ItemKind2::STAFF:
    case ItemKind2::STICK:
    case ItemKind2::RUNIC_MACE:
    case ItemKind2::MAGIC_GUN:
    case ItemKind2::MAGIC_BOOK:
    case ItemKind2::ORB: return WIZARDRY_DAMAGE;
    case ItemKind2::BOOK: return CURSE_DAMAGE;
    case ItemKind2::SHIELD: return DEFENSE_SUCCESS_RATE;
    case ItemKind2::BLADE:
    case ItemKind2::QUIVER:
    case ItemKind2::SHORT_SWORD: return PHYSICAL_DAMAGE;
    default:
      if (kind >= 1 && kind <= ItemKind2::BOLT) return PHYSICAL_DAMAGE;
      if (kind >= ItemKind2::HELM && kind <= ItemKind2::BOOTS) return DEFENSE;
  }
  if (row.Kind1 != ItemKind1::PENDANT && row.Kind1 != ItemKind1::RING) return {};
  return row.ID == kManaRing ? MAX_MANA : row.ID == kStaminaPendant ? MAX_STAMINA : HP_RECOVERY;
}

struct Conversion {
  Item& item;
  const Database::ItemInfo& row;
  const i32 level = item.level;
  const bool isExcellent = item.IsExcellent(), isAncient = item.ancient != 0, isBetter = isExcellent || isAncient;
  const i32 tableLevel = row.Level + 30;

  void CalculateDurability() {
    if (!row.Durability || row.IsStackable() || row.Kind2 == ItemKind2::PENTAGRAM) return;
    item.max_durability = Item::GreatestDurability(row.Durability, level, isExcellent, isAncient);
  }

  // ---- what it asks of the character
  i32 RequiredLevel() const {
    i32 needed = row.RequiredLevel;
    switch (row.Kind2) {
      case ItemKind2::WINGS_LVL1:
      case ItemKind2::CAPE:
      case ItemKind2::CLOAK:
      case ItemKind2::WINGS_LVL2_5:
      case ItemKind2::PENTAGRAM: return needed + 4 * level;
      case ItemKind2::WINGS_LVL2: return needed + 5 * level;
    }
    if (item.Id == kTransformingRing) return level < 3 ? 20 : 50;
    if (row.Kind1 == ItemKind1::RING || row.Kind1 == ItemKind1::PENDANT) return needed + 4 * level + (isBetter ? 20 : 0);
    if (item.Id == kHorse) return item.PetLevel * 2 + 218;
    return std::max(needed, 0);
  }
  i32 RequiredStat(i32 stat) const {
    const i32 r = row.RequiredStat[size_t(stat)], base = row.Level + (isBetter ? 25 : 0);
    if (stat == kLeadership) return item.Id == Item::kRaven ? item.PetLevel * 10 + 185 : std::max(r, 0);
    if (r <= 0) return 0;
    const f32 f = f32(r);
    if (stat == kEnergy) {
      if (row.Level > kHighLevel) return i32(std::floor(f * 0.035f * f32(level) + (isExcellent ? 2 * f : f)));
      if (row.Kind2 == ItemKind2::BOOK) return r * (base + level) * 3 / 100 + 20;
      return r * (base + 3 * level) * 4 / 100 + 20;
    }
    if (row.Level > kHighLevel) return i32(std::floor(f + 0.02f * f * f32(level) + (isExcellent ? 0.75f * f : 0)));
    return r * (base + 3 * level) * 3 / 100 + 20;
  }
  void CalculateRequiredStat() {
    item.required_level = RequiredLevel();
    for (i32 stat = 0; stat < 5; ++stat) item.required_stat[size_t(stat)] = RequiredStat(stat);
    const u8 kind = row.Kind1;
    bool isGear = kind == ItemKind1::WEAPON || kind == ItemKind1::ARMOR || kind == ItemKind1::MASTERY_WEAPON ||
                  kind == ItemKind1::MASTERY_ARMOR || kind == ItemKind1::MASTERY_BOOTS || kind == ItemKind1::MASTERY_ARM_GUARD;
    i32& strength = item.required_stat[kStrength];
    constexpr u8 kPossible = 255;  // on offer: it may turn out to have one
    if (strength >= 1 && isGear && row.Kind3 != ItemKind3::LUCKY && item.Option != kPossible) strength += 5 * item.Option;
  }

  // ---- what it gives
  i32 BetterBonus(i32 value) const {  // chaos weapons have their own
    if (!isBetter || row.Level <= 0) return 0;
    i32 chaos = item.Id == Item::Get(2, 6) ? 15 : item.Id == Item::Get(4, 6) ? 25 : item.Id == Item::Get(5, 7) ? 30 : 0;
    return chaos ? chaos : value * 25 / row.Level + 5;
  }
  i32 Damage(i32 value) const {
    if (value <= 0) return 0;
    value += BetterBonus(row.DamageMin) + (isAncient ? tableLevel / 40 + 5 : 0);
    value += (row.Kind2 == ItemKind2::PENTAGRAM ? 4 : 3) * level;
    return value + bonusOfHighLevels(level);
  }
  void CalculateDamage() { item.damage_min = Damage(row.DamageMin), item.damage_max = Damage(row.DamageMax); }

  void CalculatePower() {
    i32 p = row.Power;
    if (p <= 0) return;
    p += BetterBonus(p) + (isAncient ? tableLevel / 60 + 2 : 0);
    p = (p + 3 * level + bonusOfHighLevels(level)) / 2;
    if (row.Kind2 == ItemKind2::SCEPTER) item.PetPower = p;
    else (row.Kind2 == ItemKind2::BOOK ? item.CursePower : item.WizardryPower) = p + 2 * level;
  }

  void CalculateDefenseSuccessRate() {
    i32 r = row.DefenseSuccessRate;
    if (r <= 0) return;
    if (isBetter && row.Level > 0) r += r * 25 / row.Level + 5;
    item.defense_success_rate = r + 3 * level + bonusOfHighLevels(level);
  }

  i32 DefenseByFormula(i32 type) const {
    return FormulaManager::GetValueInt(type, 0, level) + (level >= 10 ? FormulaManager::GetValueInt(type, 1, level) : 0);
  }
  i32 Defense() const {
    const u8 kind = row.Kind2;
    i32 d = row.Defense;
    if (kind == ItemKind2::WINGS_LVL5) return DefenseByFormula(12);
    if (d < 1) return 0;
    if (kind == ItemKind2::WINGS_LVL4) return DefenseByFormula(6);
    if (kind == ItemKind2::SHIELD) {
      d += level;
      return isAncient ? d + d * 20 / tableLevel + 2 : d;
    }
    if (isBetter && row.Level != 0) d += row.Level / 5 + d * 12 / row.Level + 4;
    if (isAncient) d += tableLevel / 30 + d * 3 / tableLevel + 2;
    const bool isLight = kind == ItemKind2::WINGS_LVL2 || kind == ItemKind2::CAPE || kind == ItemKind2::CLOAK;
    return d + (isLight ? 2 : kind == ItemKind2::WINGS_LVL3 ? 4 : 3) * level + bonusOfHighLevels(level);
  }
  void CalculateDefense() { item.defense = Defense(); }

  void CalculateOptionValue() {
    const i32 value = item.Option;
    if (!value) return;
    auto add = [this](ItemOptionType type, i32 v) { item.OptionMap.emplace(type, v); };
    if (item.Id == kWingsteed) {
      if (value & 1) add(WINGSTEED_DEFENSE, 5);
      if (value & 2) add(WINGSTEED_STAMINA, 50);
      if (value & 4) add(ATTACK_SPEED, 5);
      return;
    }
    if (auto type = optionOf(row)) add(*type, value);
    for (auto& wings : kWingOptions) {
      if (!isAnyOf(item.Id, wings.ids)) continue;
      for (auto& choice : wings.choices) {
        if (!item.IsRandomOption && !(item.excellent & choice.bit)) continue;
        add(choice.type, value);
        if (!item.IsRandomOption) return;
      }
      return add(wings.otherwise, value);
    }
  }

  void Lower(Stat stat, i32 by) {
    i32& needed = item.required_stat[stat];
    needed = std::max(needed - by, 0);
  }
  void CalculateHarmonyOption() {
    if (!item.harmony) return;
    const u8 type = item.GetHarmonyType(), id = item.GetHarmonyID();
    auto* option = DatabaseManager::GetItemHarmony(type, id);
    if (!option || type < 1 || type > 2) return;
    const i32 strengthOption = type == 2 ? 2 : 3, value = option->Value[item.GetHarmonyLevel()];
    if (id == strengthOption) Lower(kStrength, value);
    if (id == strengthOption + 1) Lower(kAgility, value);
  }
  void CalculateHarmonyEnhancedBonus() {
    if (!item.HarmonyValid) return;
    Lower(kStrength, 10 * item.HarmonyBonus);
    Lower(kAgility, 10 * item.HarmonyBonus);
  }

  // Worn items do less. Pentagrams and what lies on a pile do not wear.
  void ApplyWear() {
    if (item.max_durability <= 0) return;
    const i32 tenths = i32(std::lround(item.GetDurabilityPercent(true) * 10));
    for (i32* v : {&item.damage_min, &item.damage_max, &item.defense, &item.defense_success_rate, &item.WizardryPower,
                   &item.CursePower, &item.PetPower})
      *v = *v * tenths / 10;
  }

  bool IsAvailable() const {
    auto& me = the<CharacterManager>();
    if (item.required_level > me.GetLevel() || !row.GetRequiredClass(me.BaseClass)) return false;
    auto isMet = [&](i32 stat) { return item.required_stat[size_t(stat)] <= me.GetStat(stat); };
    const bool either = row.IsMasteryBrenn() && (isMet(kStrength) || isMet(kEnergy));  // one of the two is enough
    for (i32 stat = 0; stat < 5; ++stat)
      if (!isMet(stat) && !(either && (stat == kStrength || stat == kEnergy))) return false;
    return true;
  }
};
}  // namespace

i32 Item::GreatestDurability(i32 ofItsKind, i32 level, bool isExcellent, bool isAncient) {
  i32 sum = ofItsKind + (isAncient ? 20 : 0) + (isExcellent ? 15 : 0);
  for (i32 step = 0; step < level; ++step) sum += step < 4 ? 1 : step < 9 ? 2 : std::min(step - 6, 8);
  return std::min(sum, 255);
}
void Item::Convert() {
  auto* row = GetItemInfo();
  if (!row) {
    Available = false;
    return;
  }
  if (Id == kLeftAlone) return;
  static_cast<ItemValues&>(*this) = {};
  if (auto* sets = ancient ? DatabaseManager::GetItemSetType(Id) : nullptr) {
    const u8 grade = GetAncientValue(), set = GetAncientID();
    ancient_stat_value = row->Attribute != 5 ? grade * 5 : grade == 1 ? 7 : grade == 2 ? 15 : 0;
    if (set >= 1 && set <= 3) AncientOptionID = sets->AncientId[set - 1];
  } else {
    ancient = 0;
  }
  Conversion c{*this, *row};
  c.CalculateDurability();
  c.CalculateRequiredStat();
  c.CalculateDamage();
  c.CalculatePower();
  c.CalculateDefenseSuccessRate();
  c.CalculateDefense();
  c.CalculateOptionValue();
  c.CalculateHarmonyOption();
  c.CalculateHarmonyEnhancedBonus();
  c.ApplyWear();
  Available = c.IsAvailable();
}
