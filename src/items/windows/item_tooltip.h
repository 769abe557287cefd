// The tooltip of an item beside the element that shows it.
#pragma once
#include "engine/ui/pointer.h"
#include "items/tooltip.h"

void ShowItemToolTip(SceneObject* parent, const ItemToolTipData&);
void UpdateItemToolTip(const SceneObject* parent, const ItemToolTipData&);  // where it is shown already: the item has changed

struct UIItemToolTip : PointerTarget {  // for elements that are no item cells: while the pointer is over them
  std::optional<Item> Shown;
  u32 handles() const override { return Enter; }
  void onPointerEnter(PointerEvent&) override;
  void onPointerExit(PointerEvent&) override;
};
