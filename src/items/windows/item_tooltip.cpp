#include "items/windows/item_tooltip.h"

#include "ui/tooltip.h"

COMPONENT(UIItemToolTip, PointerTarget)

void ShowItemToolTip(SceneObject* parent, const ItemToolTipData& data) {
  auto* tips = UIToolTipManager::Instance();
  if (!tips || tips->CurrentParent() == parent) return;
  tips->CreateToolTip(parent, false);
  tips->SetText(trimmed(ItemToolTipManager::Build(data)));
}
void UpdateItemToolTip(const SceneObject* parent, const ItemToolTipData& data) {
  auto* tips = UIToolTipManager::Instance();
  if (tips && tips->CurrentParent() == parent) tips->Rewrite(trimmed(ItemToolTipManager::Build(data)));
}

void UIItemToolTip::onPointerEnter(PointerEvent&) {
  if (Shown) ShowItemToolTip(object, {.Item = &*Shown, .AddName = true});
}
void UIItemToolTip::onPointerExit(PointerEvent&) {
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
}
