/*
 * Looks up colours and icons by their table numbers and sets them on canvas elements, with small
 * helpers for materials, groups and scroll views. The functions keep no state of their own.
 */
#include "ui/extensions.h"

#include "data/database.h"
#include "data/engine_extensions.h"

void EngineExtensions::SetColorId(Graphic& g, i32 color) { g.setColor(DatabaseManager::GetColor(color)); }
void EngineExtensions::SetDisabled(Graphic& g, f32 alpha) {
  constexpr i32 kGrey = 10;
  g.setColor(DatabaseManager::GetColor(kGrey).withAlpha(alpha));
}
void EngineExtensions::SetItemIcon(Image& image, i32 item) {
  if (auto* known = DatabaseManager::GetItemInfo(item)) image.setSprite(known->Icon);
}
void EngineExtensions::SetSkillIcon(Image& image, i32 skill) {
  if (auto* known = DatabaseManager::GetSkillInfo(skill)) image.setSprite(known->Icon);
}
void EngineExtensions::SetFloat(Image& image, u32 property, f32 value) {
  if (image.material && image.material->has(property)) image.material->set(property, value);
}
void EngineExtensions::SetState(CanvasGroup* group, bool enabled, bool fades, f32 alpha, f32 disabledAlpha) {
  if (!group) return;
  group->setInteractable(enabled);
  group->setBlocksHits(enabled);
  // Only a disabled group with fades on gets disabledAlpha; with fades off it stops reacting but
  // looks the same.
  group->setAlpha(fades && !enabled ? disabledAlpha : alpha);
}
void MyUtil::InitScrollRect(ScrollView& view, bool clearContent) {
  if (clearContent && view.content) EngineExtensions::DestroyChilds(view.content.get());
  view.setPosition({0, 1});
}
