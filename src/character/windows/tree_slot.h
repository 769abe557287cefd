// A node of a skill tree: its skill, its level, and stitches to the nodes that follow.
#pragma once
#include "data/database.h"
#include "engine/ui/control.h"

struct SkillTreeData;

struct UISkillTreeSlot : PointerTarget {
  Need<SceneObject> _view, _filled, _chosen;  // filled: while it has points
  Need<CanvasGroup> _canvasGroup;
  Need<Image> _icon, _ring, _rankImage, _badge;
  Need<Text> _levelText;
  Need<Button> _button;
  Ref<SceneObject> _lockImage;
  Ref<Sprite> _forkIcon;
  std::vector<Ref<Image>> _links;
  std::vector<std::string> RankSprite;  // by the skill's level in the table
  Color _emptyBadge, _levelBadge, _fullBadge, _emptyText, _levelTextColor;
  Vec2 _pitch;  // from a node to its neighbours

  u8 Section = 0, Position = 0;
  std::function<std::string()> ToolTip;

  void SetVisible(bool on) { _view->setActive(on); }
  void SetChosen(bool on) { _chosen->setActive(on); }
  void SetEnabled(bool);
  void Show(const SkillTreeData&);
  // hasPoints tells of another slot of the page: forks whose choice has been made are passed over.
  using HasPoints = std::function<bool(i32 slot)>;
  void Show(const Database::SkillTreeMajesticInfo&, i32 level, const HasPoints& hasPoints);
  void Show(const Database::SkillTreeMajesticStatInfo&, i32 level);

  u32 handles() const override { return Enter; }
  void onPointerEnter(PointerEvent&) override;
  void onPointerExit(PointerEvent&) override;
  void onDisable() override;

 private:
  void ShowSkill(i32 skill, i32 level, i32 most, i32 rank);
  void Link(Vec2 steps, i32 level);  // columns and rows
  void ClearLinks();
};

bool IsForkTaken(const Database::SkillTreeMajesticInfo&, const UISkillTreeSlot::HasPoints&);
