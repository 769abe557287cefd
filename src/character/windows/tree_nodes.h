// The nodes of a page of a skill tree, in their grid: of the player's own trees, and of a character that can be bought.
#pragma once
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/windows/tree_slot.h"
#include "engine/template/template.h"

using TreeNodes = std::vector<Ref<UISkillTreeSlot>>;

struct MasterTreeNodes {
  static constexpr i32 kPages = 3, kColumns = 4, kRows = 9;
  using IsOpen = std::function<bool(const SkillTreeData&)>;  // else a node is dimmed

  void Make(Template&, SceneObject& parent, Vec2 pitch);
  void Show(const SkillTreeManager&, u8 page, const IsOpen&);
  UISkillTreeSlot* At(u8 page, u8 position) const;

  TreeNodes slots;  // row by row
};

struct GrandTreeNodes {  // five columns of skills and two at the side; on the last page stats stand there
  enum Type : u8 { kSkill, kStat };
  static constexpr i32 kColumns = 7, kSideColumns = 2, kRows = 10, kStatRows = 4;
  using IsOpen = std::function<bool(Type, u8 page, u8 position)>;

  void Make(Template&, SceneObject& parent, Vec2 pitch);
  void MakeStats(Template&, SceneObject& parent, Vec2 pitch);
  void Show(const SkillTreeMajesticManager&, u8 classId, u8 page, const IsOpen&);
  UISkillTreeSlot* Stat(i32 column, i32 row) const;

  TreeNodes slots, stats;  // column by column
};
