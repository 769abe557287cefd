#include "character/windows/tree_nodes.h"

#include "engine/core/log.h"

namespace {
Ref<UISkillTreeSlot> makeSlot(Template& source, SceneObject& parent, Vec2 cell, Vec2 pitch) {  // cell: column and row
  SceneObject* o = source.make(&parent);
  o->name += str(cell.x, "-", cell.y);
  auto* slot = o->get<UISkillTreeSlot>();
  slot->_pitch = pitch;
  slot->SetVisible(false);
  Rect::of(o)->setAt({(cell.x + 0.5f) * pitch.x, -(cell.y + 0.5f) * pitch.y});
  return slot;
}
}  // namespace

void MasterTreeNodes::Make(Template& source, SceneObject& parent, Vec2 pitch) {
  for (i32 row = 0; row < kRows; ++row)
    for (i32 column = 0; column < kColumns; ++column) slots.push_back(makeSlot(source, parent, {f32(column), f32(row)}, pitch));
}
void MasterTreeNodes::Show(const SkillTreeManager& tree, u8 page, const IsOpen& isOpen) {
  for (i32 i = 0; i < i32(slots.size()); ++i) {
    auto& slot = *slots[size_t(i)];
    auto* entry = tree.GetData(page, u8(page * kColumns * kRows + i + 1));
    slot.SetVisible(entry);
    if (!entry) continue;
    slot.Show(*entry);
    slot.SetEnabled(isOpen(*entry));
  }
}
UISkillTreeSlot* MasterTreeNodes::At(u8 page, u8 position) const {
  for (auto& slot : slots)
    if (slot->Section == page && slot->Position == position) return slot.get();
  return nullptr;
}

void GrandTreeNodes::Make(Template& source, SceneObject& parent, Vec2 pitch) {
  for (i32 column = 0; column < kColumns; ++column)
    for (i32 row = 0; row < kRows; ++row) slots.push_back(makeSlot(source, parent, {f32(column), f32(row)}, pitch));
}
void GrandTreeNodes::MakeStats(Template& source, SceneObject& parent, Vec2 pitch) {
  for (i32 column = 0; column < kSideColumns; ++column)
    for (i32 row = 0; row < kStatRows; ++row) stats.push_back(makeSlot(source, parent, {f32(column), f32(row)}, pitch));
}
void GrandTreeNodes::Show(const SkillTreeMajesticManager& tree, u8 classId, u8 page, const IsOpen& isOpen) {
  const bool last = page + 1 >= DatabaseManager::GetSkillTreeMajesticSections(classId);
  auto hasPoints = [&](i32 id) { return tree.GetData(kSkill, page, id) != nullptr; };
  for (i32 i = 0; i < i32(slots.size()); ++i) {
    auto& slot = *slots[size_t(i)];
    const bool side = i / kRows >= kColumns - kSideColumns;
    auto* row = side && last ? nullptr : DatabaseManager::GetSkillTreeMajesticInfo(classId, page, i);
    const bool open = row && isOpen(kSkill, page, row->ID);
    slot.SetVisible(row && !(open && IsForkTaken(*row, hasPoints)));
    if (!row) continue;
    slot.Show(*row, tree.GetLevel(kSkill, page, row->ID), hasPoints);
    slot.SetEnabled(open);
  }
  for (auto& slot : stats) slot->SetVisible(false);
  for (auto& row : DatabaseManager::GetSkillTreeMajesticStatList(classId))
    if (auto* slot = last ? Stat(row.Section, row.ID) : nullptr) {
      slot->SetVisible(true);
      slot->Show(row, tree.GetLevel(kStat, row.Section, row.ID));
      slot->SetEnabled(isOpen(kStat, row.Section, row.ID));
    }
}
UISkillTreeSlot* GrandTreeNodes::Stat(i32 column, i32 row) const {
  const bool exists = column >= 0 && column < kSideColumns && row >= 0 && row < kStatRows;
  return exists ? stats[size_t(column * kStatRows + row)].get() : nullptr;
}
