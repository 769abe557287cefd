#include "upgrade/windows/fyrl_slot.h"

#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "items/tooltip.h"
#include "ui/extensions.h"

COMPONENT(UIFyrlSlot, Component, _slot, _canvasGroup, _locked, _readyToEvolveImage, _bonusImage)
COMPONENT(UIFyrlItem, Component, Slot, Lock, IsLocked, SetLocked)

void UIFyrlSlot::onCreate() {
  auto update = [this](Ref<UIItemSlot>) { UpdateData(); };
  _slot->onAssign.on(this, update);
  _slot->onUnassign.on(this, update);
  UpdateData();
}
void UIFyrlSlot::SetLocked(bool locked) {
  EngineExtensions::SetState(_canvasGroup.get(), !locked);
  _locked->setActive(locked);
}
void UIFyrlSlot::ShowEquipped(const Item* item, bool isLocked, Text& words) {
  SetLocked(isLocked);
  words.set(item ? ItemToolTipManager::Build({.Item = item, .AddName = true, .AddFlags = false}) : TextManager::GetText(1860));
  words.setColor(item ? Color() : ItemColorType::GetColor(ItemColorType::DISABLED));
}
void UIFyrlSlot::UpdateData() {
  auto& item = _slot->GetItem();
  auto* row = item ? DatabaseManager::GetFyrlInfo(item->Id) : nullptr;
  SetReadyToEvolve(row && row->EvolutionId != -1 && item->level >= row->Rank);
  SetBonus(row && item->GetRemainTimer(ItemTimer::FYRL_BONUS) > 0);
}
