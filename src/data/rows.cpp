// What the rows of the tables know to answer themselves.
#include "data/database.h"
#include "data/language.h"
#include "engine/render/sprite.h"

using namespace Database;

static bool allows(const std::vector<u8>& steps, u8 classId, u8 changeUp) {
  return classId < steps.size() && steps[classId] != 0 && changeUp >= steps[classId];
}

// ---- items --------------------------------------------------------------------------------------------------------
bool ItemInfo::IsStackable() const { return DatabaseManager::GetItemStack(ID); }
bool ItemInfo::IsClassAllowed(u8 classId, u8 changeUp) const { return allows(RequiredClass, classId, changeUp); }
u8 ItemInfo::GetRequiredClass(u8 classId) const { return classId < RequiredClass.size() ? RequiredClass[classId] : 0; }
Sprite* ItemInfo::GetElementalIcon(i32 variant) const {
  return variant >= 0 && size_t(variant) < IconMap.size() ? IconMap[size_t(variant)].get() : nullptr;
}

u8 ItemInfo::ExcellentType() const {
  switch (Kind2) {
    case 24:
    case 26:
    case 27: return 2;
    case 25: return 3;
    case 28: return 4;
    case 62: return 5;
  }
  if (Kind1 == 15) return 6;
  if (Kind1 == 14 || Kind3 == 8) return 7;
  if (Kind1 == 18) return 8;
  if (Kind1 == 27) return 10;
  if (Kind2 == 80) return 9;
  return Kind1 == 1 || Kind1 == 2 ? 1 : Kind1 == 3 || Kind1 == 4 ? 0 : 255;
}
bool ItemInfo::IsExcellent() const { return (Kind3 == 1 || Kind3 == 2 || Kind3 == 3 || Kind3 == 7) && Kind1 != 6; }
bool ItemInfo::IsMasteryBrenn() const {
  return (Kind1 == 14 || ((Kind1 == 15 || Kind1 == 18) && Kind2 == 15)) && GetRequiredClass(1) != 0;
}
u8 ItemInfo::MasteryEquipmentType() const { return Kind1 == 14 ? 2 : Kind1 == 15 || Kind1 == 18 || Kind1 == 27 ? 1 : 0; }

// ---- skills -------------------------------------------------------------------------------------------------------
bool SkillInfo::IsClassAllowed(u8 classId, u8 changeUp) const { return allows(RequiredClass, classId, changeUp); }

static i32 lastReached(const std::array<i32, 3>& steps, i32 value) {
  for (i32 k = 2; k > 0; --k)
    if (value >= steps[size_t(k)]) return k;
  return 0;
}
i32 SkillTreeMajesticStatInfo::GetCurrentStep(i32 level) const { return lastReached(MaxPoints, level); }
i32 SkillTreeMajesticStatInfo::GetWorkingStep(i32 level) const {
  const i32 step = GetCurrentStep(level);
  return level >= MaxPoints[size_t(step)] ? step + 1 : step;
}
i32 SkillTreeMajesticStatInfo::GetRealStep(i32 points) const { return lastReached(ConditionPoints, points); }
i32 SkillTreeMajesticStatInfo::GetFormula(i32 level) const {
  for (size_t k = 0; k < FormulaID.size(); ++k)
    if (level >= StartPoints[k] && level <= EndPoints[k]) return FormulaID[k];
  return 0;
}

// ---- texts --------------------------------------------------------------------------------------------------------
bool JobQuest::IsClassAllowed(u8 classId) const { return classId < RequiredClass.size() && RequiredClass[classId] != 0; }
const std::string& JobQuest::Name() const { return LanguageManager::GetText(LanguageFile::JobQuestText, NameTextId); }
const std::string& JobQuest::Description() const {
  return LanguageManager::GetText(LanguageFile::JobQuestText, DescriptionTextId);
}
const std::string& EventInfo::Title() const { return LanguageManager::GetText(LanguageFile::Text, TitleId); }
const std::string& EventInfo::Description() const { return LanguageManager::GetText(LanguageFile::Text, DescriptionId); }
const std::string& EventInfo::Info() const { return LanguageManager::GetText(LanguageFile::Text, InfoId); }
