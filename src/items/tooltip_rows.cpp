// Rows of a tooltip by their text, with the values each of them shows.
#include "character/character_manager.h"
#include "character/skill_tree_manager.h"
#include "data/formula.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "items/tooltip_builder.h"
#include "items/wardrobe.h"
#include "units/equipment_data.h"

using Colors = ItemColorType;

namespace {
enum Stat { kStrength, kAgility, kVitality, kEnergy, kLeadership };
constexpr i32 kMostResistance = 255;

struct Row {
  ItemToolTip& tip;
  const std::string& text;
  const Color color;
  const Item& item = tip.item;
  const Database::ItemInfo& info = tip.info;
  const CharacterManager& me = the<CharacterManager>();

  template <class... A>
  void Show(bool when, TextColor c, const A&... values) {
    if (when) tip.Add(formatted(text, values...), c);
  }
  template <class V>
  void ShowPositive(V value, TextColor c) {
    Show(value > 0, c, value);
  }
  Color IfExcellent(bool also = true) const { return also && item.IsExcellent() ? Colors::GetColor(Colors::OPTION) : Color(); }
  i32 Missing(i32 stat) const { return item.required_stat[size_t(stat)] - me.GetStat(stat); }

  void Raven(i32 id) {
    const i32 level = item.PetLevel, lead = me.GetTotalStat(kLeadership);
    auto learned = [](i32 skill) { return the<SkillTreeManager>().GetValue(skill); };
    switch (id) {
      case 30: {
        const auto weapon = WardrobeManager::Instance()->GetItem(EquipmentType::WEAPON_01);
        const bool hasScepter = weapon && weapon->GetKind() == ItemKind2::SCEPTER;
        const i32 more = level * 15 + i32(learned(526)) + (hasScepter ? i32(learned(529)) : 0);
        const i32 least = more + lead / 8 + 180, most = more + lead / 4 + 200;
        return Show(least > 0 && most > 0, color, least, most);
      }
      case 31: return ShowPositive(level + lead / 15 + 1000, color);
      case 32: return ShowPositive(level * 4 / 5 + lead / 50 + i32(learned(536)) + 20, color);
      case 33: return ShowPositive(learned(530) + f32(lead / 100 + level / 10 + 4), color);
      case 34: return ShowPositive(learned(534) + f32(lead / 200 + level / 20 + 3), color);
      case 35: return ShowPositive(learned(538) + f32(lead / 300 + level / 30 + 2), color);
      case 36: return ShowPositive(learned(539) + f32(lead / 400 + level / 40 + 1), color);
    }
  }

  void StrengthOrEnergy(bool missing) {
    const i32 strength = Missing(kStrength), energy = Missing(kEnergy);
    const bool lacksBoth = strength > 0 && energy > 0;
    if (missing) return Show(lacksBoth, Colors::LOW_LEVEL, strength, energy);
    Show(true, lacksBoth ? Colors::LOW_LEVEL : Colors::COMMON, item.required_stat[kStrength], item.required_stat[kEnergy]);
  }

  void Wings(i32 id) {
    const i32 level = item.level;
    switch (id) {
      case 26:
      case 27:
        if (auto* w = DatabaseManager::GetItemWingValues(item.Id))
          Show(true, Color(), id == 26 ? level * w->DamageAdd + w->Damage : level * w->AbsorbAdd + w->Absorb);
        return;
      case 1042:
      case 1043:
      case 1044: return ShowPositive(item.IsWingType(u8(id - 1041)) ? FormulaManager::GetValueInt(5, 0, level) : 0, Color());
      case 1046: return ShowPositive(item.Id == 6412 ? level * 5 + 100 : item.Id == 6624 ? 300 : 0, Color());
      case 1047: return Show(true, Color(), 140);
      case 1055:
        return ShowPositive(
            FormulaManager::GetValueInt(11, 0, level) + (level >= 10 ? FormulaManager::GetValueInt(11, 1, level) : 0), Color());
    }
  }

  void Places() {
    if (item.PandoraPickaxeMaps.empty()) return;
    Show(true, color);
    tip.Blank();
    for (u16 map : item.PandoraPickaxeMaps) tip.Add(LanguageManager::GetText(LanguageFile::WorldName, map));
  }

  void Build(i32 id) {
    const i32 level = item.level, myLevel = me.GetLevel();
    auto itemName = [](u16 i) { return LanguageManager::GetText(LanguageFile::ItemName, i); };
    switch (id) {
      case 0:
      case 1:
      case 50:
      case 357: return Show(info.DamageMin >= 1, IfExcellent(), item.damage_min, item.damage_max);
      case 2: return Show(info.IsStackable(), Color(), item.durability);
      case 3:
      case 358: return ShowPositive(item.defense, IfExcellent(item.defense_success_rate == 0));
      case 4:
      case 7: return;
      case 5:
      case 359: return ShowPositive(item.defense_success_rate, IfExcellent());
      case 6: return ShowPositive(info.AttackSpeed, Color());
      case 8: return Show(true, Color(), item.durability, item.max_durability);
      case 56: return Show(true, Color(), item.durability);
      case 94: return Show(true, color, item.durability);

      case 9:
        return Show(item.required_level >= 2, myLevel < item.required_level ? TextColor(Colors::LOW_LEVEL) : TextColor(Color()),
                    item.required_level);
      case 10: return ShowPositive(item.required_level - myLevel, Colors::LOW_LEVEL);
      case 11:
      case 12:
      case 13:
      case 14:
      case 15:
        return ShowPositive(item.required_stat[size_t(id - 11)], Missing(id - 11) < 1 ? Colors::COMMON : Colors::LOW_LEVEL);
      case 16:
      case 17:
      case 18:
      case 19:
      case 20:
        return Show(item.required_stat[size_t(id - 16)] >= 1 && Missing(id - 16) >= 1, Colors::LOW_LEVEL, Missing(id - 16));
      case 47:
      case 48: return StrengthOrEnergy(id == 48);

      case 21: return ShowPositive(item.PetPower, Colors::OPTION);
      case 22: return ShowPositive(item.WizardryPower, Colors::OPTION);
      case 23: return ShowPositive(item.CursePower, Colors::OPTION);
      case 24:
      case 25: return Show(true, Colors::OPTION);

      case 30:
      case 31:
      case 32:
      case 33:
      case 34:
      case 35:
      case 36: return Raven(id);
      case 71: return Show(true, Color(), item.PetExperience, item.PetMaxExperience);
      case 72: return Show(true, Color(), item.PetLevel);
      case 214: return Show(true, color, (item.PetLevel + 30) / 2);
      case 232: return Show(true, color, me.GetStat(kAgility) / 20 + item.PetLevel * 2 + 5);

      case 38:
        if (const i32 left = item.GetRemainTimer(ItemTimer::BROKEN); left >= 1) {
          Show(true, Color(), MyUtil::SecToString(left, false));
          tip.Blank();
        }
        return;
      case 158: return Show(true, color, MyUtil::SecToString(item.BuffDuration, true));
      case 198: return Show(true, color, item.RepairPrice, itemName(item.RepairCurrency));
      case 199: return Show(item.Experience > 0, color, CurrencyConverter::ConvertToString(item.Experience));
      case 200: return Show(item.Amount > 0, color, CurrencyConverter::ConvertToString(item.Amount));
      case 215: return Show(item.Amount > 0, color, CurrencyConverter::ConvertToString(item.Amount), itemName(item.Id));

      case 334: return Show(myLevel >= 2, Colors::OPTION, myLevel / 2);
      case 335: return Show(myLevel >= 12, Colors::OPTION, myLevel / 12, myLevel / 25);
      case 337:
      case 338:
      case 339:
      case 340:
      case 341:
      case 342:
      case 343: {
        const i32 resistance = info.Resistance[size_t(id - 337)];
        return Show(resistance != 0, Color(), std::min(resistance + level, kMostResistance));
      }
      case 434:
      case 435:
      case 436:
      case 437:
      case 438:
      case 439: return Show(true, color, level + (item.IsExcellent() ? 3 : 1));
      case 775: return Places();

      case 26:
      case 27:
      case 1042:
      case 1043:
      case 1044:
      case 1046:
      case 1047:
      case 1055: return Wings(id);
      default: tip.Add(MyUtil::Unescaped(text), color);
    }
  }
};
}  // namespace

void ItemToolTip::AddToolTip(i32 row, Color c) {
  const std::string& text = LanguageManager::GetText(LanguageFile::ItemToolTipText, row);
  if (text.empty()) return;
  try {
    Row{*this, text, c}.Build(row);
  } catch (...) { reportFault(str("row ", row, " of the tooltip of item ", item.Id)); }
}
