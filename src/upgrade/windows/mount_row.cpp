#include "upgrade/windows/mount_row.h"

#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/formula.h"
#include "data/item_color.h"
#include "data/my_util.h"

COMPONENT(UIGuardianMountItem, Component, _slot, _infoText, _selectSeedSphereEvent, HandleClick)

namespace {
void addOption(GuardianMount::Lines& lines, LanguageFile file, i32 id, i32 formula, const Item& item, u8 color) {
  constexpr i32 kMountFormulas = 8;
  const std::string& text = LanguageManager::GetText(file, id);
  if (text.empty()) return;
  lines.push_back(
      EngineExtensions::SetColorID(formatted(text, FormulaManager::GetValue(kMountFormulas, formula, item.level)), color));
}
}  // namespace

i32 GuardianMount::GetType(const Item& item) {
  auto* info = item.GetItemInfo();
  return info ? info->Level : -1;
}
void GuardianMount::AddChanges(Lines& lines, const Item& item) {
  const i32 most = item.GuardianMountOptionChangeCountMax;
  if (most <= 0 || !item.GetItemInfo()) return;
  lines.push_back(
      EngineExtensions::SetColorID(MyUtil::BuildString(1948, item.GuardianMountOptionChangeCount, most), ItemColorType::LEVEL));
}
void GuardianMount::AddOptions(Lines& lines, const Item& item) {
  for (u8 id : item.GuardianMountOptions)
    if (auto* row = DatabaseManager::GetItemGuardianOptionValue(GetType(item), id))
      addOption(lines, LanguageFile::ItemGuardianOption, row->Id, row->FormulaId, item, ItemColorType::EXCELLENT);
}
void GuardianMount::AddElite(Lines& lines, const Item& item) {
  if (item.GuardianMountEliteOption == kNoElite || !item.GetItemInfo()) return;
  lines.insert(lines.end(), {"", EngineExtensions::SetColorID(TextManager::GetText(1735), ItemColorType::LEVEL), ""});
  if (auto* row = DatabaseManager::GetItemGuardianEliteOptionValue(GetType(item), item.GuardianMountEliteOption))
    for (size_t i = 0; i < row->Id.size(); ++i)
      addOption(lines, LanguageFile::ItemGuardianEliteOption, row->Id[i], row->FormulaId[i], item, ItemColorType::SOCKET);
}
std::string GuardianMount::Join(const Lines& lines) {
  std::string all;
  for (auto& line : lines) all += (&line == &lines.front() ? "" : "\n") + line;
  return all;
}

std::string GuardianMount::Describe(const Item& item) {
  Lines lines{Item::GetName(item, false, false)};
  AddChanges(lines, item);
  AddOptions(lines, item);
  AddElite(lines, item);
  return Join(lines);
}

void UIGuardianMountItem::SetData(i32 slot, SharedItem item) {
  _mount = ChosenItem(StorageType::Inventory, slot);
  _infoText->set(GuardianMount::Describe(*item));
  _slot->Assign(std::move(item));
  _slot->m_ID = _slot->RealSlot = slot;
}
