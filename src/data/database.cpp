#include "data/database.h"

#include <random>

#include "assets/build_settings.h"
#include "data/composite_format.h"
#include "data/language.h"
#include "engine/render/sprite.h"

using namespace Database;

const Tables& DatabaseManager::all() { return the<Tables>(); }

template <class Rows, class Fits>
static auto firstOf(const Rows& rows, Fits fits) {
  auto it = std::find_if(rows.begin(), rows.end(), fits);
  return it == rows.end() ? nullptr : &*it;
}
template <class R, class Fits>
static DatabaseManager::Rows<R> allOf(const Table<R>& rows, Fits fits) {
  DatabaseManager::Rows<R> found;
  for (auto& r : rows)
    if (fits(r)) found.push_back(&r);
  return found;
}

// ---- items --------------------------------------------------------------------------------------------------------
Sprite* DatabaseManager::GetItemSpriteByFilename(sv filename) {
  auto* found = firstOf(all().itemInfo, [&](auto& i) { return i.Filename == filename && i.Icon; });
  return found ? found->Icon.get() : nullptr;
}
bool DatabaseManager::IsNewModel(i32 item, bool male) {
  constexpr bool isTestBuild = Settings::Version >= Settings::TestVersionRange;
  return firstOf(all().itemNewModel.all(item), [=](auto& r) { return r.Male == male && (isTestBuild || !r.IsTest); });
}
sv DatabaseManager::GetItemArrow(i32 item) {
  auto* found = all().itemArrow.find(item);
  return found ? sv(*found) : "ArrowFire";
}
const ItemClassEquipment* DatabaseManager::GetItemClassEquipment(i32 item, i32 classId) {
  return firstOf(all().itemClassEquipment.all(item), [=](auto& r) { return r.Class == classId; });
}
sv DatabaseManager::GetEquipmentFile(i32 item, u8 slot) {
  auto* found = GetItemEquipment(item);
  return !found || slot > 1 ? sv() : slot == 0 ? sv(found->Right) : sv(found->Left);
}

// ---- options ------------------------------------------------------------------------------------------------------
const ItemHarmony* DatabaseManager::GetItemHarmony(i32 type, i32 id) {
  return firstOf(all().itemHarmony.all(type), [=](auto& r) { return r.Id == id; });
}
DatabaseManager::Rows<ItemHarmony> DatabaseManager::GetItemHarmony(i32 type, i32 itemLevel, i32 strengthNeed, i32 agilityNeed) {
  // Options that lower a need are of no use where there is none.
  i32 lowersStrength = type == 1 ? 3 : type == 2 ? 2 : -1, lowersAgility = type == 1 ? 4 : type == 2 ? 3 : -1;
  Rows<ItemHarmony> usable;
  for (auto& r : all().itemHarmony.all(type)) {
    if (r.MinLevel > itemLevel || (r.Id == lowersStrength && strengthNeed <= 0) || (r.Id == lowersAgility && agilityNeed <= 0))
      continue;
    usable.push_back(&r);
  }
  return usable;
}
const ItemHarmonyEnhanced* DatabaseManager::GetItemHarmonyEnhanced(i32 type, i32 id) {
  return firstOf(GetItemHarmonyEnhanced(type), [=](auto& r) { return r.Id == id; });
}
const ItemSocket* DatabaseManager::GetItemSocket(i32 type, i32 subType) {
  return firstOf(all().itemSocket, [=](auto& r) { return r.Type == type && r.SubType == subType; });
}
const ItemSocketSeed* DatabaseManager::GetItemSocketSeed(i32 type, i32 level) {
  return firstOf(all().itemSocketSeed, [=](auto& r) { return r.Type == type && r.Level == level; });
}
const ItemSocketSeed* DatabaseManager::GetItemSocketSeedNext(i32 item) {
  auto* seed = GetItemSocketSeed(item);
  return seed ? GetItemSocketSeed(seed->Type, seed->Level + 1) : nullptr;
}
DatabaseManager::Rows<ItemMasteryBonus> DatabaseManager::GetItemMasteryBonusList(i32 type) {
  return allOf(all().itemMasteryBonus, [=](auto& r) { return r.Type == type; });
}

// ---- gems, earrings, guardians, wings -----------------------------------------------------------------------------
const ItemQuelt* DatabaseManager::GetItemQuelt(i32 item, i32 rank, i32 option) {
  return firstOf(all().itemQuelt, [=](auto& r) { return r.Item == item && r.Rank == rank && r.Option == option; });
}
DatabaseManager::Rows<ItemQuelt> DatabaseManager::GetItemQuelt(i32 item, i32 rank) {
  return allOf(all().itemQuelt, [=](auto& r) { return r.Item == item && r.Rank == rank; });
}
const ItemEarringBonus* DatabaseManager::GetItemEarringBonus(i32 link) {
  return firstOf(all().itemEarringBonus, [=](auto& r) { return r.Link1 == link || r.Link2 == link; });
}
const ItemGuardianOptionValue* DatabaseManager::GetItemGuardianOptionValue(i32 type, i32 id) {
  return firstOf(GetItemGuardianOptionValue(type), [=](auto& r) { return r.Id == id; });
}
DatabaseManager::Rows<ItemGuardianEliteOptionValue> DatabaseManager::GetItemGuardianEliteOptionValue(i32 type) {
  return allOf(all().itemGuardianElite, [=](auto& r) { return r.Type == type; });
}
DatabaseManager::Rows<ItemWingsElementalOptions> DatabaseManager::GetItemWingsElementalOptions(i32 type) {
  return allOf(all().itemWingsElementalOptions, [=](auto& r) { return r.Type == type; });
}

// ---- classes, skills, buffs ---------------------------------------------------------------------------------------
i32 DatabaseManager::GetCharacterNameTextId(i32 classId) {
  auto* found = GetCharacter(classId);
  return found ? found->Name : -1;
}
std::string DatabaseManager::GetCharacterName(i32 classId) {
  auto* found = GetCharacter(classId);
  return found ? TextManager::GetText(found->Name) : std::string();
}
const Buff* DatabaseManager::GetBuff(i32 id, bool isItem) {
  return isItem ? firstOf(all().buff, [=](auto& r) { return r.Item == id; }) : all().buff.find(id);
}
const SkillFormula* DatabaseManager::GetSkillFormula(i32 skill, i32 classId) {
  return firstOf(all().skillFormula.all(skill), [=](auto& r) { return r.Class == classId; });
}
const SkillTreeMajesticInfo* DatabaseManager::GetSkillTreeMajesticInfo(i32 classId, i32 section, i32 id) {
  return firstOf(GetSkillTreeMajesticList(classId), [=](auto& r) { return r.Section == section && r.ID == id; });
}
const SkillTreeMajesticInfo* DatabaseManager::GetSkillTreeMajesticInfo(i32 classId, i32 baseSkill) {
  return firstOf(GetSkillTreeMajesticList(classId), [=](auto& r) {
    auto* skill = GetSkillInfo(r.SkillID);
    return skill && skill->BaseID == baseSkill;
  });
}
const SkillTreeMajesticInfo* DatabaseManager::GetSkillTreeMajesticInfoBySkill(i32 classId, i32 section, i32 skill) {
  return firstOf(GetSkillTreeMajesticList(classId), [=](auto& r) { return r.Section == section && r.SkillID == skill; });
}
i32 DatabaseManager::GetSkillTreeMajesticSections(i32 classId) {
  i32 count = 0;
  for (auto& r : GetSkillTreeMajesticList(classId)) count = std::max(count, r.Section + 1);
  return count;
}
const SkillTreeMajesticStatInfo* DatabaseManager::GetSkillTreeMajesticStat(i32 classId, i32 section, i32 position) {
  return firstOf(GetSkillTreeMajesticStatList(classId), [=](auto& r) { return r.Section == section && r.ID == position; });
}
i32 DatabaseManager::GetJobQuestLevel(u8 classId, u8 changeUp) {
  auto* found = firstOf(all().jobQuest, [=](auto& r) { return r.ChangeUp == changeUp && r.IsClassAllowed(classId); });
  return found ? found->RequiredLevel : 0;
}

// ---- everything else ----------------------------------------------------------------------------------------------
sv DatabaseManager::GetFormulaData(i32 type, i32 id) {
  auto* found = all().formulaData.find(type, id);
  return found ? sv(*found) : sv();
}
std::string DatabaseManager::GetMapName(i32 map, u8 zone) {
  constexpr u8 kWholeMap = 255;
  const std::string& name = LanguageManager::GetText(LanguageFile::WorldName, map);
  if (zone == kWholeMap) return name + TextManager::GetText(2435);
  if (auto* known = all().mapZones.find(map, zone)) return TextManager::GetText(known->TextId);
  return zone == 0 ? name : formatted("{0} {1}", name, zone);
}
i32 DatabaseManager::GetRandomTip() {
  auto& tips = all().tips.rows();
  if (tips.empty()) return -1;
  std::random_device device;
  return tips[std::uniform_int_distribution<size_t>(0, tips.size() - 1)(device)];
}
std::string TipManager::GetRandomTip() {
  i32 id = DatabaseManager::GetRandomTip();
  return id == -1 ? std::string() : TextManager::GetText(id);
}

void DatabaseManager::Load() {
  auto& tables = the<Database::Tables>();
  Database::load(tables);
  Database::LoadIcons(tables);
}
