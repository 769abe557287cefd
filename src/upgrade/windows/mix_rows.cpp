#include "upgrade/windows/mix_rows.h"

#include "data/database.h"
#include "data/item_color.h"
#include "items/inventory.h"
#include "net/packet.h"
#include "ui/extensions.h"

COMPONENT(UIMixMaterialItem, Component, _slot, _selectableFrame, _unassignButton, _itemInfoEvent, _materialSlotSelectEvent,
          OnClickUnassign)
COMPONENT(UIMixResultItem, Component, _slot, _itemInfoEvent)

std::vector<MixMaterials> MixMaterials::Read(InPacket& p, bool canBeSelectable) {
  u8 place = 0;
  return p.GetList(p.GetUInt8(), [&](InPacket& e) {
    MixMaterials m{place++, canBeSelectable && e.GetBool(), {}, 0};
    if (m.Selectable) return m;
    m.Item = std::make_shared<::Item>(e.GetUInt16());
    m.Amount = e.GetInt32();
    return m;
  });
}
std::vector<MixResult> MixResult::Read(InPacket& p, bool seedsOfAnyLevel) {
  return p.GetList(p.GetUInt8(), [=](InPacket& e) {
    constexpr u8 kAnySeed = 255;
    MixResult r{std::make_shared<::Item>(e.GetUInt16()), e.GetUInt16()};
    if (auto* info = r.Item->GetItemInfo()) r.Item->durability = info->IsStackable() ? r.Amount : info->Durability;
    if (seedsOfAnyLevel && DatabaseManager::GetItemSocketSeed(r.Item->Id)) r.Item->level = kAnySeed;
    r.Item->Convert();
    return r;
  });
}

void UIMixMaterialItem::onCreate() {
  constexpr i32 kOpenPlace = 3;  // in the palette
  EngineExtensions::SetColorId(*_selectableFrame, kOpenPlace);
  _slot->onLeftClick.on(this, &UIMixMaterialItem::HandleClick);
}
void UIMixMaterialItem::HandleClick(Ref<UIItemSlot> slot) {
  if (slot->IsAssigned()) _itemInfoEvent->RaiseEvent(slot);
  else if (_selectable) _materialSlotSelectEvent->RaiseEvent({_mixSlotId, false, this});
}
void UIMixMaterialItem::OnClickUnassign() {
  Clear();
  _materialSlotSelectEvent->RaiseEvent({_mixSlotId, true, this});
}
void UIMixMaterialItem::SetData(const MixMaterials& m) {
  SetData(m.Item, m.Amount, m.Selectable);
  _mixSlotId = m.SlotId;
}
void UIMixMaterialItem::SetData(SharedItem item, i32 amount, bool selectable) {
  _amount = amount, _selectable = selectable;
  _slot->Unassign();
  if (!selectable && item) _slot->Assign(item);
  Chosen = {};
  SuccessRate = 0, IsValid = false;
  ShowChoice();
}
void UIMixMaterialItem::Assign(SharedItem item, u8 storage, u8 slot, u8 successRate) {
  Chosen = ChosenItem(storage, slot, item);
  if (!Chosen) return;
  Chosen.OnChange(this, &UIMixMaterialItem::FollowChosen);
  _slot->Assign(std::move(item));
  SuccessRate = successRate;
  ShowChoice();
}
void UIMixMaterialItem::FollowChosen() {
  if (auto now = Chosen.GetItem()) return _slot->Refresh(*now);
  if (_slot->IsAssigned()) OnClickUnassign();
}
void UIMixMaterialItem::ShowChoice() {
  const bool isChosen = _slot->IsAssigned();
  _unassignButton->setActive(_selectable && isChosen);
  _selectableFrame->object->setActive(_selectable && !isChosen);
}
void UIMixMaterialItem::UpdateAmount(i64 count) {
  constexpr i64 kMany = 999;
  IsValid = _slot->IsAssigned();
  if (!IsValid) return;
  _slot->UpdateItem();
  if (_selectable) return _slot->SetTextTarget("");
  const i64 owned = InventoryManager::Instance()->GetCurrencyAmount(_slot->GetItem()->Id), needed = count * _amount;
  IsValid = owned >= needed;
  const Color lack = ItemColorType::GetColor(ItemColorType::LOW_LEVEL);
  _slot->SetTextTarget(owned > kMany ? str("~ / ", needed) : str(owned, " / ", needed));
  _slot->SetTextTargetColor(IsValid ? Color() : lack);
  if (!IsValid) _slot->SetFrameColor(lack);
}

void UIMixResultItem::onCreate() {
  _slot->onLeftClick.on(this, [this](Ref<UIItemSlot> slot) {
    if (_clickable) _itemInfoEvent->RaiseEvent(slot);
  });
}
void UIMixResultItem::SetData(SharedItem item, bool clickable) {
  _clickable = clickable;
  item->RemoveChainedId(ItemChainedFlag::REPAIR);
  item->RepairPrice = 0;
  _slot->Assign(std::move(item));
}
