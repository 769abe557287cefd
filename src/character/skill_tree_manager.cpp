#include "character/skill_tree_manager.h"

#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/tree_tooltip.h"
#include "data/database.h"
#include "data/formula.h"
#include "net/packet_receiver.h"

namespace {
constexpr i32 kColumns = 4, kSlotsOnPage = 36, kComplete = 10, kMasterStep = 3, kFormulas = 3;

i32 rowOf(i32 position) {  // on its page; the first one has no row above
  const i32 k = (position - 1) % kSlotsOnPage;
  return k < kColumns ? 0 : k / kColumns;
}
}  // namespace

SkillTreeManager::SkillTreeManager() {
  SceneLoader::OnLoadScene().on(this, [this](i32) {
    _points = 0;
    _data.clear();
  });
}

void SkillTreeManager::HandleData(InPacket& p) {
  _points = p.GetInt32();
  OnQuestStatus.raise(p);
  OnUpdatePoints.raise(_points);
}
void SkillTreeManager::HandleList(InPacket& p) {
  _data = p.GetList([](InPacket& e) {
    SkillTreeData d;
    d.Position = e.GetUInt8(), d.Section = e.GetUInt8();
    d.Points = e.GetUInt8(), d.MaxLevel = e.GetUInt8();
    d.LinkFlag = e.GetUInt8();
    d.RequiredID1 = e.GetUInt16(), d.RequiredID2 = e.GetUInt16(), d.ID = e.GetUInt16();
    d.FormulaID = e.GetUInt16();
    d.Level = e.GetUInt8();
    return d;
  });
  OnUpdateData.raise();
}

// ---- what there is ------------------------------------------------------------------------------------------------
const SkillTreeData* SkillTreeManager::GetData(i32 section, i32 position) const {
  auto found = std::ranges::find_if(_data, [=](auto& d) { return d.Section == section && d.Position == position; });
  return found == _data.end() ? nullptr : &*found;
}
const SkillTreeData* SkillTreeManager::GetData(i32 skill) const {
  auto found = std::ranges::find(_data, skill, &SkillTreeData::ID);
  return found == _data.end() ? nullptr : &*found;
}
bool SkillTreeManager::HasSkill(i32 skill, i32 level) const {
  auto* d = GetData(skill);
  return d && d->Level >= level;
}
i32 SkillTreeManager::GetLevel(i32 skill) const {
  auto* d = GetData(skill);
  return d ? d->Level : 0;
}
f32 SkillTreeManager::GetValue(i32 skill) const {
  auto* d = GetData(skill);
  return d && d->Level ? FormulaManager::GetValue(kFormulas, d->FormulaID, d->Level) : 0;
}
i32 SkillTreeManager::AddedPoints() const {
  i32 sum = 0;
  for (auto& d : _data) sum += d.Level;
  return sum;
}
void SkillTreeManager::UpdateLevel(u8 section, u8 position, u8 level) {
  auto* d = const_cast<SkillTreeData*>(GetData(section, position));
  if (!d) return;
  d->Level = level;
  OnUpdateLevel.raise(section, position, level);
}

// ---- what may take points -----------------------------------------------------------------------------------------
bool SkillTreeManager::IsSkillComplete(i32 skill) const {
  auto* d = GetData(skill);
  return !d || d->Level >= kComplete;
}
bool SkillTreeManager::IsRowComplete(i32 section, i32 row) const {
  return std::ranges::any_of(_data,
                             [=](auto& d) { return d.Section == section && rowOf(d.Position) == row && d.Level >= kComplete; });
}
bool SkillTreeManager::IsSlotEnabled(u8 section, u8 position) const {
  if (!the<CharacterManager>().IsChangeUP(kMasterStep)) return false;
  auto* d = GetData(section, position);
  auto* skill = d ? DatabaseManager::GetSkillInfo(d->ID) : nullptr;
  if (!skill || TreeToolTip::MissingBase(*skill)) return false;
  const i32 row = rowOf(position);
  if (row == 0) return true;
  auto met = [&](i32 required) { return required == 0 || IsSkillComplete(required); };
  return IsRowComplete(section, row - 1) && met(d->RequiredID1) && met(d->RequiredID2);
}

// ---- what it says -------------------------------------------------------------------------------------------------
std::string SkillTreeManager::BuildToolTip(const SkillTreeData& d, i32 added, bool preview) const {
  constexpr sv kHere = "SkillTreeManager.BuildInternalData";
  auto* skill = DatabaseManager::GetSkillInfo(d.ID);
  if (!skill) return {};
  if (added == 0) added = d.Points;
  const bool full = d.Level >= d.MaxLevel;

  TreeToolTip tip;
  tip.Title(d.ID, d.Level, d.MaxLevel, ItemColorType::GetColor(ItemColorType::LEVEL));
  tip.Step(kHere, {}, [&] { tip.Values(d.ID, d.FormulaID, d.Level, full ? -1 : d.Level + added); });
  if (preview) return tip.Take();
  tip.Step(kHere, {}, [&] {
    if (!full) tip.PartText(872, {}, d.Points);
  });
  tip.Step(kHere, {}, [&] {
    if (auto* base = TreeToolTip::MissingBase(*skill)) tip.Requirement(1553, TreeToolTip::SkillName(base->ID));
    bool lacksSkill = false;
    for (i32 required : {d.RequiredID1, d.RequiredID2}) {
      if (required == 0 || IsSkillComplete(required)) continue;
      tip.Requirement(2682, TreeToolTip::SkillName(required));
      lacksSkill = true;
    }
    const i32 row = rowOf(d.Position);
    if (!lacksSkill && row > 0 && !IsRowComplete(d.Section, row - 1)) tip.Requirement(2683, row);
  });
  return tip.Take();
}

PACKETS(Always, {SKILL_TREE_DATA, to<&SkillTreeManager::HandleData>}, {SKILL_TREE_LIST, to<&SkillTreeManager::HandleList>})
