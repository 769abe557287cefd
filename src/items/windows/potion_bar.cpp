#include "items/windows/potion_bar.h"

#include "character/windows/potion_cell.h"
#include "data/database.h"
#include "data/settings.h"
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "ui/world_events.h"

COMPONENT(UIPotion, UIWindow, _potionSideEvent, BarRect, ListRect, Slot, ListWindow, ScrollRect, CloseList)
COMPONENT(UIPotionSlot, UIScrollComponent, _slot, _nameText, IsList, UseTime, OnClickAssign)

namespace {
struct SV_Potion_Model : UIScrollViewItem {
  u16 ID = Item::kNone;
  i32 Amount = 0;
};
}  // namespace

// ---- the bar ------------------------------------------------------------------------------------------------------
void UIPotion::InitInstance() {
  for (size_t key = 0; key < Slot.size(); ++key) {
    Slot[key]->m_ID = i32(key);
    Slot[key]->m_SlotGroup = StorageType::Potion;
  }
  auto& me = the<CharacterManager>();
  _potionSideEvent->OnEventRaised.on(this, &UIPotion::HandleSide);
  me.OnInitPotionBind.on(this, &UIPotion::HandleInitPotionBind);
  me.UpdatePotionBindEvent.on(this, [this] {
    for (auto& cell : Slot) cell->UpdateItemAmount(false);
  });
  the<WorldEvents>().OnSafeZone.on(this, &UIPotion::HandleUpdateSafeZone);
  HandleInitPotionBind();
  if (SettingsManager::GetInt(SettingId::PotionBindPosition) != 0) HandleSide(false);
}
void UIPotion::HandleInitPotionBind() {
  _isFilling = true;
  for (auto& cell : Slot) {
    UpdatePotionBindSlot(cell->m_ID, *cell);
    cell->UpdateItemAmount(false);
  }
  _isFilling = false;
}
void UIPotion::HandleSide(bool right) {
  const f32 bar = right ? 1 : 0, list = right ? 0 : 1;
  auto& canvases = the<Canvases>();
  if (auto* place = canvases.hudPlace(canvases.hud.at(right ? "potionsR" : "potionsL"))) {
    BarRect->setAnchor(place->anchor);
    BarRect->setPivot(place->pivot);
    BarRect->setAt(place->at);
  }
  ListRect->setAnchor({{list, 0.5f}, {list, 0.5f}});
  ListRect->setPivot({bar, 0.5f});
  ListRect->setAt({0, 0});
}
void UIPotion::HandleUpdateSafeZone(bool isSafe, u16 map) {
  constexpr u16 kEmberGate = 11, kSinkingRing = 18;  // one fights there all the same
  Toggle(!isSafe || map == kEmberGate || map == kSinkingRing);
}

void UIPotion::OnClick(UIItemSlot& cell) {
  if (cell.IsAssigned() && UISlotBase::DraggingSlot() != &cell) the<CharacterManager>().UseBindItem(cell.m_ID);
}
void UIPotion::OnClickEmpty(UIItemSlot& cell) {
  CurrentSlot = cell.m_ID;
  OpenList();
}
void UIPotion::Unbind(UIItemSlot& cell) {
  if (!_isFilling) the<CharacterManager>().SetBindPotion(cell.m_ID, Item::kNone);
}

// ---- what can be bound --------------------------------------------------------------------------------------------
void UIPotion::OpenList() {
  if (ListWindow->active()) return;
  ListWindow->setActive(true);
  std::vector<ScrollItem> carried;
  for (u16 id : DatabaseManager::GetItemBind()) {
    auto row = std::make_shared<SV_Potion_Model>();
    row->ID = id, row->Amount = InventoryManager::Instance()->GetItemAmount(id);
    if (row->Amount > 0) carried.push_back(std::move(row));
  }
  ScrollRect->SetItems(std::move(carried));
}
void UIPotion::OnClickAssign(UIItemSlot& chosen) {
  if (chosen.IsAssigned() && CurrentSlot != -1) the<CharacterManager>().SetBindPotion(CurrentSlot, chosen.GetItem()->Id);
  CloseList();
}
void UIPotion::CloseList() {
  CurrentSlot = -1;
  ScrollRect->RemoveItems();
  ListWindow->setActive(false);
}

// ---- a cell, or a row ---------------------------------------------------------------------------------------------
void UIPotionSlot::onCreate() {
  if (IsList) return;
  _slot->onLeftClick.on(this, [this](Ref<UIItemSlot>) {
    auto* bar = UIPotion::Instance();
    if (bar) _slot->IsAssigned() ? bar->OnClick(*_slot) : bar->OnClickEmpty(*_slot);
  });
  _slot->onUnassign.on(this, [this](Ref<UIItemSlot>) {
    if (auto* bar = UIPotion::Instance()) bar->Unbind(*_slot);
  });
}
void UIPotionSlot::onDisable() {
  IsClicking = false;
  stopRoutines();
}
void UIPotionSlot::onPointerDown(PointerEvent&) {
  if (IsList || !_slot->IsAssigned() || IsClicking) return;
  IsClicking = true;
  stopRoutines();
  start(UseC());
}
Routine UIPotionSlot::UseC() {
  for (co_await seconds(UseTime); IsClicking; co_await nextFrame())
    if (auto* bar = UIPotion::Instance()) bar->OnClick(*_slot);
}
void UIPotionSlot::UpdateView(UIScrollViewItem& model) {
  auto& row = static_cast<SV_Potion_Model&>(model);
  auto item = std::make_shared<Item>(row.ID);
  item->durability = row.Amount;
  if (_slot->Assign(std::move(item)) && _nameText) _nameText->set(_slot->GetItemName());
}
void UIPotionSlot::OnClickAssign() {
  if (auto* bar = UIPotion::Instance()) bar->OnClickAssign(*_slot);
}
