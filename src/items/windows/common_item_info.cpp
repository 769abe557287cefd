#include "items/windows/common_item_info.h"

#include "engine/ui/text.h"
#include "items/inventory.h"
#include "items/tooltip.h"
#include "ui/tooltip.h"

COMPONENT(UICommonItemInfo, Component, _window, _itemInfoEvent, _slot, _nameText, _informationToolTip, _buttonsParent,
          _buttonsParentLeft, _buttons, _buttonsLeft)

namespace {
struct ItemInfoPlace {  // the<ItemInfoPlace>(): all these windows stand in one place, where one is enough
  Ref<UIWindow> open;
};

struct UIItemInfoSimple : UICommonItemInfo {};
COMPONENT(UIItemInfoSimple, UICommonItemInfo)

struct UIWarehouseItemInfo : UICommonItemInfo {
  void onCreate() override {
    UICommonItemInfo::onCreate();
    Follow(*WarehouseManager::Instance(), StorageType::Warehouse);
  }
};
COMPONENT(UIWarehouseItemInfo, UICommonItemInfo)
}  // namespace

void UICommonItemInfo::onCreate() { _itemInfoEvent->OnEventRaised.on(this, &UICommonItemInfo::HandleDisplay); }
void UICommonItemInfo::Follow(StorageManager& storage, u8 group) {
  auto ours = [this, group](auto handle) {
    return [this, group, handle](i32 slot, auto&&... value) {
      if (_slot->m_SlotGroup == group && Shows(slot)) (this->*handle)(slot, value...);
    };
  };
  storage.OnItemUpdate.on(this, ours(&UICommonItemInfo::HandleUpdateItem));
  storage.OnItemRemove.on(this, ours(&UICommonItemInfo::HandleRemoveItem));
  storage.OnItemBusy.on(this, ours(&UICommonItemInfo::HandleItemBusy));
  storage.OnItemPrice.on(this, ours(&UICommonItemInfo::HandleItemPrice));
}

void UICommonItemInfo::HandleDisplay(Ref<UIItemSlot> picked) {
  _picked = picked ? picked->object : nullptr;
  if (!picked) return _window->Hide();
  picked->SetNew(false);  // the player looks at it
  DisableButtons();
  if (auto copy = picked->GetItemCopy()) _slot->Assign(std::move(copy));
  else _slot->Unassign();
  _slot->m_SlotGroup = picked->m_SlotGroup;
  _slot->IsSomebodyElses = picked->IsSomebodyElses;
  _slot->m_ID = picked->m_ID;
  _slot->RealSlot = picked->RealSlot;
  _slot->Slot = picked->Slot;
  Display(*picked);
  BuildTooltip();
  auto& open = the<ItemInfoPlace>().open;
  if (open && open != _window.get()) open->Hide();
  open = _window.get();
  _window->Show();
  if (auto* tips = UIToolTipManager::Instance()) tips->Replace(picked->object, _window->object);
}
void UICommonItemInfo::onLateFrame() {
  if (_window->IsOpen() && (!_picked || !_picked.get()->activeInHierarchy())) _window->Hide();
}

// ---- what the item's slot tells -----------------------------------------------------------------------------------
void UICommonItemInfo::HandleUpdateItem(i32, const SharedItem& item) {
  if (_slot->GetItem()->Id == item->Id) {
    _slot->Refresh(*item);
  } else {
    _slot->Assign(std::make_shared<Item>(item->CreateCopy()));
    _slot->SetBusy(item->IsBusy);
  }
  DisableButtons();
  Display(*_slot);
  BuildTooltip();
}
void UICommonItemInfo::HandleRemoveItem(i32) {
  _slot->Unassign();
  _window->Hide();
}
void UICommonItemInfo::HandleItemBusy(i32, bool busy) { _slot->SetBusy(busy); }
void UICommonItemInfo::HandleItemPrice(i32, i64 price) { _slot->GetItem()->Price = price; }

// ---- parts --------------------------------------------------------------------------------------------------------
void UICommonItemInfo::DisableButtons() {
  for (auto* all : {&_buttons, &_buttonsLeft})
    for (auto& b : *all) b->setActive(false);
  _buttonsParent->setActive(false);
  if (_buttonsParentLeft) _buttonsParentLeft->setActive(false);
}
void UICommonItemInfo::Enable(std::vector<Ref<SceneObject>>& buttons, i32 index) {
  if (index < 0 || index >= i32(buttons.size())) return;
  auto& button = buttons[size_t(index)];
  button->parent()->setActive(true);
  button->setActive(true);
}
void UICommonItemInfo::BuildTooltip() {
  ItemToolTipManager::Build(_informationToolTip.get(), {.Item = _slot->GetItem().get(), .StorageType = _slot->ToolTipGroup()});
  _nameText->set(_slot->GetItemName());
}
