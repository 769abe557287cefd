/*
 * Draws one node of a skill tree: icon, rank picture, level badge and the stitches to the nodes
 * that follow. Each Show() takes another kind of record, keeps its Section and Position, fills the
 * pictures, and calls ClearLinks() before any Link(). That order matters, since stitches come from
 * the fixed pool _links, in which an inactive one counts as free. The pointer handlers put up and
 * take down a tooltip tied to the node's own object.
 */
#include "character/windows/tree_slot.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "character/skill_tree_manager.h"
#include "data/item_color.h"
#include "ui/extensions.h"
#include "ui/tooltip.h"

COMPONENT(UISkillTreeSlot, PointerTarget, _view, _filled, _chosen, _canvasGroup, _icon, _ring, _rankImage, _badge, _levelText,
          _button, _lockImage, _forkIcon, _links, RankSprite, _emptyBadge, _levelBadge, _fullBadge, _emptyText, _levelTextColor,
          _pitch)

namespace {
constexpr i32 kFork = -1, kComplete = 10, kRows = 10;
constexpr f32 kGap = 5;  // between a node and the stitches that lead to it

// Where the link of a master skill leads, by its number.
constexpr Vec2 kMasterLinks[] = {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {0, 2}, {-1, 1}, {1, 1}};

Color frameOf(const Database::SkillTreeMajesticInfo& r) {
  constexpr u32 yellow = 0xFFEB04FF, magenta = 0xFF00FFFF, cyan = 0x00FFFFFF, orange = 0xFF9900FF, red = 0xFF0000FF;
  // Rank goes before group: a record of Rank 2 in UIGroup 3 is yellow, not red.
  if (r.Rank == 1 || r.Rank == 2) return colorOf(yellow);
  return colorOf(r.UIGroup == 1 ? cyan : r.UIGroup == 2 ? orange : r.UIGroup == 3 ? red : magenta);
}
}  // namespace

bool IsForkTaken(const Database::SkillTreeMajesticInfo& r, const UISkillTreeSlot::HasPoints& hasPoints) {
  return r.SkillID == kFork && std::ranges::any_of(r.LinkSlot, hasPoints);
}

void UISkillTreeSlot::SetEnabled(bool on) {
  if (on) _icon->setColor({});
  else EngineExtensions::SetDisabled(*_icon, 1);
  _canvasGroup->setAlpha(on ? 1 : 0.5f);
  if (_lockImage) _lockImage->setActive(!on);
}

void UISkillTreeSlot::ShowSkill(i32 skill, i32 level, i32 most, i32 rank) {
  auto* info = DatabaseManager::GetSkillInfo(skill);
  if (info) _icon->setSprite(info->Icon);
  else _icon->setSprite(AssetManager::LoadSpriteFromBundle(AssetBundleID::ICON, "Icons/", "ERROR"));
  // rank counts from 1, so rank 1 takes RankSprite[0]. Rank 0, or one past the list, hides the
  // picture instead of leaving that of the skill shown before.
  const bool ranked = rank > 0 && size_t(rank) <= RankSprite.size();
  _rankImage->object->setActive(ranked);
  if (ranked) _rankImage->setSprite(Sprite::find(RankSprite[size_t(rank) - 1]));
  _levelText->set(str(level));
  _levelText->setColor(level == 0 ? _emptyText : _levelTextColor);
  _badge->setColor(level == 0 ? _emptyBadge : level < most ? _levelBadge : _fullBadge);
  _filled->setActive(level > 0);
}
void UISkillTreeSlot::Show(const SkillTreeData& d) {
  Section = d.Section, Position = d.Position;
  auto* skill = DatabaseManager::GetSkillInfo(d.ID);
  ShowSkill(d.ID, d.Level, d.MaxLevel, skill ? skill->Level : 0);
  ClearLinks();
  // Number 0 gives zero steps, which Link() drops, and a number past the table is not looked up.
  // Number 5 is {-1, 1}: one column back and one row down.
  if (d.LinkFlag < std::size(kMasterLinks)) Link(kMasterLinks[d.LinkFlag], d.Level);
}
void UISkillTreeSlot::Show(const Database::SkillTreeMajesticInfo& r, i32 level, const HasPoints& hasPoints) {
  Section = r.Section, Position = r.ID;
  if (r.SkillID == kFork) {
    _icon->setSprite(_forkIcon);
    _filled->setActive(false);
    _rankImage->object->setActive(false);
  } else {
    auto* skill = DatabaseManager::GetSkillInfo(r.SkillID);
    ShowSkill(r.SkillID, level, r.MaxPoints, skill ? skill->Level : 0);
  }
  // Set both ways, because the same slot may have shown a fork before.
  _badge->object->setActive(r.SkillID != kFork);
  _ring->setColor(frameOf(r));
  ClearLinks();
  for (size_t k = 0; k < r.LinkSlot.size(); ++k) {
    auto* next = r.LinkLine[k] != 0 && r.LinkSlot[k] >= 0
                     ? DatabaseManager::GetSkillTreeMajesticInfo(r.Class, r.Section, r.LinkSlot[k])
                     : nullptr;
    if (!next || IsForkTaken(*next, hasPoints)) continue;
    // An ID holds the column in its tens and the row in its ones: from 12 to 23 is {1, 1}, a slant
    // that only UIGroup 3 draws, and from 12 to 14 is {0, 2}, which is straight.
    const Vec2 steps{f32(next->ID / kRows - r.ID / kRows), f32(next->ID % kRows - r.ID % kRows)};
    const bool slanted = std::abs(steps.x) == 1 && std::abs(steps.y) == 1 && r.UIGroup == 3;
    if (steps.x == 0 || steps.y == 0 || slanted) Link(steps, level);
  }
}
void UISkillTreeSlot::Show(const Database::SkillTreeMajesticStatInfo& r, i32 level) {
  Section = r.Section, Position = r.ID;
  // At level 0 no step is asked for; rank 0 then hides the rank picture.
  ShowSkill(r.SkillID, level, r.MaxPoints.back(), level > 0 ? r.GetCurrentStep(level) : 0);
  _ring->setColor(colorOf(r.Section == 1 ? 0xFF00FFFF : 0xFFEB04FF));
  ClearLinks();
}

// ---- stitches -----------------------------------------------------------------------------------------------------
void UISkillTreeSlot::ClearLinks() {
  for (auto& link : _links) link->object->setActive(false);
}
void UISkillTreeSlot::Link(Vec2 steps, i32 level) {
  auto free = std::ranges::find_if(_links, [](auto& link) { return !link->object->active(); });
  // With the pool used up the link is left out. Zero steps must stop here, as the length below
  // would be 0 and is divided by.
  if (free == _links.end() || steps == Vec2()) return;
  const Vec2 way{steps.x * _pitch.x, -steps.y * _pitch.y};
  // Both ends stay clear of the nodes. With a node 60 wide and a pitch of 100, one step right has
  // length 100 and edge 30 + 5 = 35, so the stitch sits 35 out and is 100 - 70 = 30 wide.
  const f32 length = std::hypot(way.x, way.y), edge = Rect::of(object)->extent().x / 2 + kGap;
  Image& link = **free;
  auto* place = Rect::of(link.object);
  place->setAt({way.x / length * edge, way.y / length * edge});
  place->setWidth(length - 2 * edge);
  link.object->setLocalRotation(euler(0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<f32>));
  link.setColor(ItemColorType::GetColor(level < kComplete ? ItemColorType::DISABLED : ItemColorType::LEVEL));
  link.object->setActive(true);
}

// ---- tooltip ------------------------------------------------------------------------------------------------------
void UISkillTreeSlot::onPointerEnter(PointerEvent& e) {
  auto* tips = UIToolTipManager::Instance();
  if (!tips || !ToolTip || e.pointer >= Pointers::kFingers || tips->CurrentParent() == object) return;  // a touch chooses it
  tips->CreateToolTip(object, false);
  // Kept in a local, because the view passed on below points into it.
  const std::string all = ToolTip();
  tips->SetText(sv(all).substr(0, all.find('\n')));  // its name; the panel beside the tree tells the rest
}
void UISkillTreeSlot::onPointerExit(PointerEvent&) { onDisable(); }
void UISkillTreeSlot::onDisable() {
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
}
