#include "items/option_text.h"

#include "data/formula.h"
#include "items/item.h"

using File = LanguageFile;

static i32 kindOfDamage(u8 kind) {  // as a general text
  switch (kind) {
    case ItemKind2::BOOK: return 1549;
    case ItemKind2::STAFF:
    case ItemKind2::STICK:
    case ItemKind2::WIZARD_PENDANT:
    case ItemKind2::RUNIC_MACE:
    case ItemKind2::MAGIC_GUN:
    case ItemKind2::MAGIC_BOOK:
    case ItemKind2::ORB: return 1548;
    default: return 1547;
  }
}
std::string OptionText::Excellent(const Item& item, const Database::ItemInfo& info, i32 bit) {
  const i32 family = info.ExcellentType(), level = info.Level;
  auto* row = DatabaseManager::GetItemExcellent(family, bit + 1);
  if (!row) return {};
  const i32 value = row->Value2 + row->Value1 * (row->Type == 5 ? item.level : 1);
  const std::string damage = TextManager::GetText(kindOfDamage(info.Kind2));
  const f32 hundredth = f32(level) / 100;
  auto text = [&](const auto&... v) { return Get(File::ItemExcellentToolTip, row->UniqueId, v...); };
  const bool grows = family == 6 || family == 8 || family == 10;  // with the level of the item's kind
  if (family == 1 && (bit == 3 || bit == 4)) return text(damage, value);
  if (family == 7 && bit == 3) return text(damage, level * 2 / 7);
  if (family == 7 && bit == 4) return text(damage, value, hundredth);
  if (family == 8 && bit == 0) return text(value, hundredth);
  if (family == 10 && bit == 0) return text(FormulaManager::GetValueInt(1, 9, level));
  if (grows && bit == 3) return text(level * 3 / 10);
  if (grows && bit >= 4) return text(level * 11 / 10);
  if (family == 6 && bit == 0) return text(level * 2 / 7);
  return text(value);
}

std::string OptionText::Harmony(const Database::ItemHarmonyEnhanced& row, i32 grade) {
  enum ValueType { kNumber = 1, kPercent };
  const std::string& name = LanguageManager::GetText(File::ItemHarmonyEnhancedToolTip, row.UniqueId);
  if (name.empty() || row.ValueType < kNumber || row.ValueType > kPercent) return name;
  return formatted(row.ValueType == kPercent ? "{0} +{1}%" : "{0} +{1}", name, row.GetValue(grade));
}

std::string OptionText::Earring(const Item& item, const Database::ItemEarring& earring, const Database::OptionValue& o) {
  i32 value = DatabaseManager::GetItemEarringOptionValue(o.Value, earring.Group);
  if (value == -1) return {};
  if (o.Option >= 28 && o.Option <= 31) value = FormulaManager::GetValueInt(9, value, item.level);
  return Get(File::ItemEarringOption, o.Option, value);
}

std::string OptionText::Guardian(const Item& item, const Database::ItemGuardianOptionValue& row) {
  return Get(File::ItemGuardianOption, row.Id, FormulaManager::GetValue(8, row.FormulaId, item.level));
}
std::string OptionText::GuardianElite(const Item& item, const Database::ItemGuardianEliteOptionValue& row, size_t part) {
  return Get(File::ItemGuardianEliteOption, row.Id[part], FormulaManager::GetValue(8, row.FormulaId[part], item.level));
}
