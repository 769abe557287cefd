// A pet's cell: locked while the player has none of its type, with marks for what one should know of it.
#pragma once
#include "items/windows/item_slot.h"

struct UIFyrlSlot : Component {
  Need<UIItemSlot> _slot;
  Need<CanvasGroup> _canvasGroup;
  Need<SceneObject> _locked, _readyToEvolveImage, _bonusImage;

  UIItemSlot* Slot() const { return _slot.get(); }
  void SetLocked(bool);
  void ShowEquipped(const Item*, bool isLocked,
                    Text& words);  // one that goes along, and what it does; locked: there is none of its type
  void SetReadyToEvolve(bool on) { _readyToEvolveImage->setActive(on); }
  void SetBonus(bool on) { _bonusImage->setActive(on); }
  void UpdateData();
  void onCreate() override;
};

struct UIFyrlItem : Component {  // a cell with a lock and nothing else, for templates
  Need<UIItemSlot> Slot;
  Need<SceneObject> Lock;
  bool IsLocked = false;
  void SetLocked(bool locked) { Lock->setActive(IsLocked = locked); }
  void onCreate() override { SetLocked(IsLocked); }
};
