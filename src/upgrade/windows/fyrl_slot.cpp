#include "upgrade/windows/fyrl_slot.h"

#include "data/database.h"
#include "ui/extensions.h"

COMPONENT(UIFyrlSlot, Component, _slot, _canvasGroup, _locked, _readyToEvolveImage, _bonusImage)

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
void UIFyrlSlot::UpdateData() {
  auto& item = _slot->GetItem();
  auto* row = item ? DatabaseManager::GetFyrlInfo(item->Id) : nullptr;
  SetReadyToEvolve(row && row->EvolutionId != -1 && item->level >= row->Rank);
  SetBonus(row && item->GetRemainTimer(ItemTimer::FYRL_BONUS) > 0);
}
