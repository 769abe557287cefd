#include "character/skill_tree_majestic_manager.h"

#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/skill_tree_manager.h"
#include "character/tree_tooltip.h"
#include "data/database.h"
#include "data/formula.h"
#include "net/packet_receiver.h"

using Row = Database::SkillTreeMajesticInfo;

namespace {
constexpr i32 kNone = -1, kComplete = 10, kMajesticStep = 4, kFormulas = 3;
enum Type : u8 { kSkill, kStat };

i32 myClass() { return the<CharacterManager>().BaseClass; }
const Row* rowAt(i32 section, i32 id) { return DatabaseManager::GetSkillTreeMajesticInfo(myClass(), section, id); }
i32 valueOf(const Row& r, i32 level) { return FormulaManager::GetValueInt(kFormulas, r.FormulaID, level); }
}  // namespace

SkillTreeMajesticManager::SkillTreeMajesticManager() {
  SceneLoader::OnLoadScene().on(this, [this](i32) {
    _points = 0;
    _data.clear();
  });
}

void SkillTreeMajesticManager::HandleData(InPacket& p) {
  _points = p.GetInt32();
  OnQuestStatus.raise(p);
  OnUpdatePoints.raise(_points);
}
void SkillTreeMajesticManager::HandleList(InPacket& p) {
  _data.clear();
  while (!p.IsEmpty()) {
    const u8 type = p.GetUInt8(), section = p.GetUInt8(), position = p.GetUInt8();
    AddData(type, section, position, p.GetUInt8(), false);
  }
  OnUpdateData.raise();
}

// ---- the slots that hold points -----------------------------------------------------------------------------------
const SkillTreeMajesticData* SkillTreeMajesticManager::GetData(i32 type, i32 section, i32 position) const {
  auto found =
      std::ranges::find_if(_data, [=](auto& d) { return d.Type == type && d.Section == section && d.Position == position; });
  return found == _data.end() ? nullptr : &*found;
}
i32 SkillTreeMajesticManager::GetLevel(i32 type, i32 section, i32 position) const {
  auto* d = GetData(type, section, position);
  return d ? d->Level : 0;
}
void SkillTreeMajesticManager::AddData(u8 type, u8 section, u8 position, u8 level, bool notify) {
  if (auto* d = const_cast<SkillTreeMajesticData*>(GetData(type, section, position))) d->Level = level;
  else _data.push_back({type, position, section, level});
  if (notify) OnAddData.raise(type, section, position, level);
}
void SkillTreeMajesticManager::ResetData() {
  _data.clear();
  OnUpdateData.raise();
}

// ---- what may take points -----------------------------------------------------------------------------------------
bool SkillTreeMajesticManager::HasSkill(i32 section, i32 skill, i32 level) const {
  auto* r = DatabaseManager::GetSkillTreeMajesticInfoBySkill(myClass(), section, skill);
  auto* d = r ? GetData(kSkill, section, r->ID) : nullptr;
  return d && d->Level >= level;
}
bool SkillTreeMajesticManager::IsSkillComplete(i32 section, i32 skill, i32 level) const {
  return !DatabaseManager::GetSkillTreeMajesticInfoBySkill(myClass(), section, skill) || HasSkill(section, skill, level);
}
bool SkillTreeMajesticManager::IsLinkedComplete(i32 section, i32 id) const {
  auto* slot = rowAt(section, id);
  if (!slot) return false;
  const bool chosen = slot->Rank == 3 && GetData(kSkill, section, id);  // an option taken at a fork stays open
  return std::ranges::all_of(DatabaseManager::GetSkillTreeMajesticList(myClass()), [&](const Row& r) {
    if (r.Section != section || r.ID == id || (chosen && r.SkillID == kNone)) return true;
    return std::ranges::count(r.LinkSlot, id) == 0 || GetLevel(kSkill, section, r.ID) >= kComplete;
  });
}
bool SkillTreeMajesticManager::IsEnabled(i32 section, i32 position) const {
  auto* r = rowAt(section, position);
  if (!r || !the<CharacterManager>().IsChangeUP(kMajesticStep)) return false;
  if (r->SkillID != kNone) {
    auto* skill = DatabaseManager::GetSkillInfo(r->SkillID);
    if (!skill || (skill->BaseID != 0 && !TreeToolTip::IsLearned(skill->BaseID))) return false;
    const i32 master = r->ParentSkill[0];
    if (master != kNone && master != skill->BaseID && !the<SkillTreeManager>().HasSkill(master, r->ParentPoints[0])) return false;
  }
  for (size_t k : {1, 2})
    if (r->ParentSkill[k] != kNone && !IsSkillComplete(section, r->ParentSkill[k], r->ParentPoints[k])) return false;
  return IsLinkedComplete(section, position);
}
bool SkillTreeMajesticManager::IsStatSlotEnabled(i32 section, i32 position) const {
  auto* r = DatabaseManager::GetSkillTreeMajesticStat(myClass(), section, position);
  if (!r || !DatabaseManager::GetSkillInfo(r->SkillID) || !the<CharacterManager>().IsChangeUP(kMajesticStep)) return false;
  const size_t step = size_t(r->GetWorkingStep(GetLevel(kStat, section, position)));
  return step >= r->ConditionPoints.size() || GetTypePoints(r->Section) >= r->ConditionPoints[step];
}
i32 SkillTreeMajesticManager::GetTypePoints(i32 type) const {
  i32 sum = 0;
  for (auto& d : _data) {
    auto* r = d.Type == kSkill ? rowAt(d.Section, d.Position) : nullptr;
    if (r && r->UIGroup == 0 && r->Rank >= 1 && r->Rank <= 4 && (r->Rank - 1) / 2 == type) sum += d.Level;
  }
  return sum;
}

// ---- what it gives to a skill -------------------------------------------------------------------------------------
// The page of a skill is the one where it is developed itself; what else has points there works on it.
template <class F>
static void forPageOf(i32 skill, const std::vector<SkillTreeMajesticData>& data, F f) {
  auto* own = DatabaseManager::GetSkillTreeMajesticInfo(myClass(), skill);
  if (!own) return;
  for (auto& d : data)
    if (d.Type == kSkill && d.Section == own->Section && d.Position != own->Position)
      if (auto* r = rowAt(d.Section, d.Position)) f(*r, d.Level);
}
static i32 sumOnPage(i32 skill, const std::vector<SkillTreeMajesticData>& data, std::initializer_list<i32> givers) {
  i32 sum = 0;
  forPageOf(skill, data, [&](const Row& r, i32 level) {
    if (std::ranges::count(givers, r.SkillID) > 0) sum += valueOf(r, level);
  });
  return sum;
}
i32 SkillTreeMajesticManager::GetDistance(i32 skill) const { return sumOnPage(skill, _data, {1154, 1009}); }
i32 SkillTreeMajesticManager::GetAttackSpeed(i32 skill) const { return sumOnPage(skill, _data, {1008}); }
i32 SkillTreeMajesticManager::GetAdditionalDamage(i32 skill) const { return sumOnPage(skill, _data, {1001}); }
bool SkillTreeMajesticManager::HasCooldownRemoved(i32 skill) const {
  bool removed = false;
  forPageOf(skill, _data, [&](const Row& r, i32) { removed |= r.SkillID == 1019; });
  return removed;
}
i32 SkillTreeMajesticManager::GetDamage(i32 skill) const {
  i32 sum = 0;
  for (auto& d : _data) {
    auto* r = d.Type == kSkill ? rowAt(d.Section, d.Position) : nullptr;
    auto* info = r ? DatabaseManager::GetSkillInfo(r->SkillID) : nullptr;
    if (info && info->BaseID == skill && info->Damage == 1) sum += valueOf(*r, d.Level);
  }
  return sum;
}

// ---- what it says -------------------------------------------------------------------------------------------------
static constexpr u32 kTitle = 0xFFFF96FF;

static std::string describeSkill(const SkillTreeMajesticManager& tree, const Row& r, i32 level, i32 added, bool preview) {
  constexpr sv kHere = "SkillTreeMajesticManager.BuildInternalData";
  TreeToolTip tip;
  if (r.SkillID == kNone) {
    tip.Line(TextManager::GetText(769));
    return tip.Take();
  }
  auto* skill = DatabaseManager::GetSkillInfo(r.SkillID);
  if (!skill) return {};
  const bool full = level >= r.MaxPoints;
  tip.Title(r.SkillID, level, r.MaxPoints, colorOf(kTitle));
  tip.Step(kHere, TreeToolTip::ValueText(r.SkillID),
           [&] { tip.Values(r.SkillID, r.FormulaID, level, full ? -1 : level + (added > 0 ? added : r.RequiredPoints)); });
  if (preview) return tip.Take();
  tip.Step(kHere, "Text id : 872", [&] {
    if (!full) tip.PartText(872, {}, r.RequiredPoints);
  });
  tip.Step(kHere, "Text id : 1553 / 1554", [&] {
    if (auto* base = TreeToolTip::MissingBase(*skill)) tip.Requirement(1553, TreeToolTip::SkillName(base->ID));
    bool lacksParent = false;
    for (size_t k = 0; k < r.ParentSkill.size(); ++k) {
      const i32 parent = r.ParentSkill[k], points = r.ParentPoints[k];
      if (!DatabaseManager::GetSkillInfo(parent) || (k == 0 && parent == skill->BaseID)) continue;
      if (k == 0 ? the<SkillTreeManager>().HasSkill(parent, points) : tree.HasSkill(r.Section, parent, points)) continue;
      tip.Requirement(1554, TreeToolTip::SkillName(parent), points);
      lacksParent = true;
    }
    if (!lacksParent && !tree.IsLinkedComplete(r.Section, r.ID)) tip.Requirement(2684);
  });
  return tip.Take();
}

static std::string describeStat(const SkillTreeMajesticManager& tree, const Database::SkillTreeMajesticStatInfo& r, i32 level,
                                i32 added, bool preview) {
  if (!DatabaseManager::GetSkillInfo(r.SkillID)) return {};
  const i32 points = tree.GetTypePoints(r.Section);
  const size_t reached = size_t(r.GetCurrentStep(level)), working = size_t(r.GetWorkingStep(level));
  const bool full = working >= r.MaxPoints.size();
  const size_t open = !preview ? size_t(r.GetRealStep(points)) : full ? reached : working;  // the points are the player's own
  const i32 next = added > 0 ? level + added : full ? level : level + r.RequiredPoints[working];

  TreeToolTip tip;
  tip.Title(r.SkillID, level, r.MaxPoints[open], colorOf(kTitle));
  tip.Line(TreeToolTip::Filled(TextManager::GetText(1560), i32(reached) + 1));
  const bool hasValue = !TreeToolTip::ValueText(r.SkillID).empty();
  if (level > 0) {
    tip.Heading(765);
    if (hasValue) tip.Part(TreeToolTip::Value(r.SkillID, r.GetFormula(level), level));
  }
  if (!full && level < r.MaxPoints[working]) {
    tip.Heading(766);
    if (hasValue) tip.Part(TreeToolTip::Value(r.SkillID, r.GetFormula(next), next));
  }
  if (preview) return tip.Take();
  if (level < r.MaxPoints[reached]) tip.PartText(872, {}, r.RequiredPoints[reached]);
  if (full) return tip.Take();
  if (const i32 missing = r.ConditionPoints[working] - points; missing > 0) {
    tip.Requirement(1557);
    tip.Line(TreeToolTip::Filled(TextManager::GetText(r.Section != 0 ? 1561 : 1558), missing),
             ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  }
  tip.PartText(1559, {}, i32(open) + 1, r.MaxPoints[open]);
  return tip.Take();
}

std::string SkillTreeMajesticManager::BuildToolTip(u8 classId, u8 type, u8 section, u8 position, i32 level, i32 added,
                                                   bool preview) const {
  if (type != kSkill) {
    auto* r = DatabaseManager::GetSkillTreeMajesticStat(classId, section, position);
    return r ? describeStat(*this, *r, level, added, preview) : "";
  }
  auto* r = DatabaseManager::GetSkillTreeMajesticInfo(classId, section, position);
  return r ? describeSkill(*this, *r, level, added, preview) : "";
}

PACKETS(Always, {MAJESTIC_SKILL_TREE_DATA, to<&SkillTreeMajesticManager::HandleData>},
        {MAJESTIC_SKILL_TREE_LIST, to<&SkillTreeMajesticManager::HandleList>})
