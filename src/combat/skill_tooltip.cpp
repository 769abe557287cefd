#include "combat/skill_tooltip.h"

#include "character/buffs.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/user_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_rules.h"
#include "combat/skill_traits.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/formula.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "items/item_kind.h"
#include "net/logger.h"

namespace {
class Lines {
 public:
  template <class... A>
  void Add(i32 textId, i32 color, const A&... values) {
    AddText(MyUtil::BuildString(textId, values...), color);
  }
  void AddText(sv text, i32 color) { EngineExtensions::AppendLineColor(_text, text, ItemColorType::GetColor(color)); }
  void AddPlain(sv text) { _text += text, _text += '\n'; }
  void AddEmpty() { _text += '\n'; }
  std::string Take() { return std::move(_text); }

 private:
  std::string _text;
};
constexpr i32 kValue = ItemColorType::OPTION, kMissing = ItemColorType::LOW_LEVEL, kHeading = ItemColorType::LEVEL;

i32 damageOf(const Skill& skill, const Database::SkillInfo& info, bool preview) {
  i32 damage = info.Damage;
  if (skill.AddValue >= 1) damage += i32(i64(info.Damage) * skill.AddValue / 100);
  if (preview) return damage;
  constexpr i32 kTreeFormulas = 3, kMoreDamage = 1;  // Damage of a skill that only strengthens another
  for (auto& entry : the<SkillTreeManager>().GetData()) {
    auto* bonus = DatabaseManager::GetSkillInfo(i32(entry.ID));
    if (entry.Level && bonus && bonus->Damage == kMoreDamage && bonus->BaseID == skill.Id)
      damage += FormulaManager::GetValueInt(kTreeFormulas, entry.FormulaID, entry.Level);
  }
  auto& tree = the<SkillTreeMajesticManager>();
  return damage + tree.GetDamage(skill.Id) + tree.GetAdditionalDamage(skill.Id);
}

void addValues(Lines& lines, const Skill& skill, const Database::SkillInfo& info, bool preview) {
  auto cost = [&](i32 base) { return base + i32(i64(skill.Level) * 5 * base / 100); };
  const i32 mana = cost(info.Mana), stamina = cost(info.Stamina);
  if (mana > 0 && stamina > 0) lines.Add(254, kValue, mana, stamina);
  else if (mana > 0) lines.Add(255, kValue, mana);
  else if (stamina > 0) lines.Add(256, kValue, stamina);
  if (i32 damage = damageOf(skill, info, preview); damage > 0) lines.Add(257, kValue, damage);
  if (info.ImprintValue > 0 && info.ElementalAttribute >= 1 && info.ElementalAttribute <= 6)
    lines.Add(1580, kValue, info.ImprintValue);
  const i32 reach = preview ? info.Distance : the<SkillManager>().GetSkillDistance(skill.Id);
  const f32 seconds = preview ? info.Cooldown : SkillRules::GetCooldown(info);
  if (reach > 0) lines.Add(258, kValue, reach);
  if (seconds > 0) lines.Add(259, kValue, formatted("{0:0.0}", seconds));
}

void addFormula(Lines& lines, const Skill& skill, i32 classId) {
  auto* formula = DatabaseManager::GetSkillFormula(skill.Id, classId);
  if (!formula) return;
  lines.AddEmpty();
  if (formula->Type <= 1) {
    lines.Add(formula->Type == 1 ? 1448 : 1447, kHeading);
    lines.AddEmpty();
  }
  lines.AddText(LanguageManager::GetText(LanguageFile::SkillFormulaToolTip, formula->TextID), kHeading);
  lines.AddEmpty();
}

// ---- what the player lacks
void addCharacterNeeds(Lines& lines, const Database::SkillInfo& info) {
  auto& me = the<CharacterManager>();
  if (info.RequiredLevel > 1 && me.GetLevel() < info.RequiredLevel) {
    lines.AddEmpty();
    lines.AddText(str(TextManager::GetText(252), info.RequiredLevel), kMissing);
    lines.Add(261, kMissing, info.RequiredLevel - me.GetLevel());
  } else if (std::ranges::any_of(info.RequiredStat, [](i32 need) { return need > 0; })) {
    lines.AddEmpty();
  }
  for (i32 stat = 0; i32 need : info.RequiredStat) {
    const i32 has = me.GetStat(stat);
    if (need > 0 && has < need) {
      lines.Add(260, kMissing, TextManager::GetText(100 + stat), need);
      lines.Add(261, kMissing, need - has);
    }
    ++stat;
  }
  const u8 step = me.BaseClass < info.RequiredClass.size() ? info.RequiredClass[me.BaseClass] : u8(0);
  if (!step || info.IsClassAllowed(me.BaseClass, me.ChangeUp)) return;
  if (i32 level = DatabaseManager::GetJobQuestLevel(me.BaseClass, step); level > 0) {
    lines.AddEmpty();
    lines.Add(2365, kMissing, level);
  }
}

void addMountNeeds(Lines& lines, u8 rule) {
  if (SkillRules::FitsMount(rule, UserManager::GetMountID())) return;
  if (rule <= 3) lines.Add(1459, kMissing, LanguageManager::GetText(LanguageFile::ItemName, 13 * 512 + 1 + rule));
  else lines.Add(rule == 4 ? 1462 : 1460, kMissing);
}

void addWeaponNeeds(Lines& lines, const Skill& skill) {
  constexpr u16 kBerserker = 81, kDarkness = 301, kSteadfast = 325;  // buffs
  const auto hands = WeaponsInHand::OfLocalPlayer();
  auto needsBuff = [&](u16 buff, i32 text) {
    if (!the<PlayerBuffs>().HasBuff(buff)) lines.Add(text, kMissing);
  };
  switch (u8 rule = skill.EquipmentRequirement) {
    case 3:
      if (skill.Id != SkillID::TwoHandedCut && skill.Id != SkillID::OneHandedCut) {
        if (!SkillRules::FitsWeapons(rule, skill.Id, hands)) lines.Add(1470, kMissing);
      } else if (hands.id == WeaponsInHand::kNone || hands.twoHand != (skill.Id == SkillID::TwoHandedCut)) {
        lines.Add(skill.Id == SkillID::TwoHandedCut ? 1923 : 1922, kMissing);
      }
      break;
    case 10:
      if (hands.right.kind != ItemKind2::STICK) lines.Add(1565, kMissing);
      if (skill.Id != SkillID::Fury) needsBuff(kBerserker, 1567);
      break;
    case 11:
      if (hands.left.kind != ItemKind2::BOOK) lines.Add(1566, kMissing);
      if (TraitsOf(skill.Id).Is(SkillTraits::SummonBook)) needsBuff(kDarkness, 1568);
      break;
    default: {
      static const std::map<u8, i32> texts{{2, 1463}, {4, 1464},  {5, 1465},  {6, 1900},  {7, 1466},  {8, 1467},
                                           {9, 1468}, {12, 2009}, {14, 1921}, {50, 1469}, {51, 1470}, {52, 1765}};
      auto text = texts.find(rule);
      if (text != texts.end() && !SkillRules::FitsWeapons(rule, skill.Id, hands)) lines.Add(text->second, kMissing);
    }
  }
  if (skill.Id == SkillID::LastStand) needsBuff(kSteadfast, 1573);
}
}  // namespace

std::string SkillToolTipManager::Build(const Skill& skill, bool name, bool description, i32 classId, bool preview) {
  auto* info = DatabaseManager::GetSkillInfo(i32(skill.Id));
  if (!info) return "";
  Lines lines;
  try {
    if (name) {
      lines.AddText(LanguageManager::GetText(LanguageFile::SkillName, skill.Id), kHeading);
      lines.AddEmpty();
    }
    if (description) {
      lines.AddPlain(LanguageManager::GetText(LanguageFile::SkillToolTip, skill.Id));
      lines.AddEmpty();
    }
    addValues(lines, skill, *info, preview);
    addFormula(lines, skill, classId);
    if (!preview) {
      addCharacterNeeds(lines, *info);
      addMountNeeds(lines, skill.MountRequirement);
      addWeaponNeeds(lines, skill);
    }
  } catch (const std::exception&) {  // what there is by then is shown
    Logger::LogException("SkillToolTipManager.Build", true, str("skill ", skill.Id));
  }
  return lines.Take();
}
