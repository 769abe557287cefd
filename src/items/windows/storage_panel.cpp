#include "items/windows/storage_panel.h"

#include "character/user_manager.h"
#include "items/storage.h"
#include "ui/popup.h"

COMPONENT(UIExpansionBag, PointerTarget, _toggle, _canvasGroup, _numberText, _freeSlotText, _activeImage, _notActiveImage, _plus,
          _lock, OnToggle, OnClickBuy)
COMPONENT(UIStoragePanel, UISharedInventory, _slotsContainer, _bagsContainer, _slotPool, _bagPool)

// ---- a tab --------------------------------------------------------------------------------------------------------
namespace {
struct BagKind {
  u8 storage, group;  // group: of its tabs
  const ChannelName<IntEventChannelSO>& select;
  i32 title, question;  // when another page is bought
};
const BagKind& kindOfBag(u8 storage) {
  static const BagKind kinds[] = {
      {StorageType::Inventory, StorageType::ExpansionI, kInventoryBagSelect, 1338, 1339},
      {StorageType::Warehouse, StorageType::ExpansionW, kWarehouseBagSelect, 1340, 1341},
      {StorageType::Fyrl, StorageType::ExpansionF, kFyrlBagSelect, 1633, 1634},
  };
  for (auto& k : kinds)
    if (k.storage == storage) return k;
  throw std::logic_error(str("storage ", storage, " has no pages"));
}
}  // namespace

void UIExpansionBag::SetBag(u8 storage, i32 page) {
  _storage = storage;
  _id = page;
  _numberText->set(str(page + 1));
}
void UIExpansionBag::UpdateFreeSlot(i32 amount) {
  _freeSlotText->object->setActive(amount >= 0);
  _freeSlotText->set(str(amount));
}
void UIExpansionBag::SetCurrentState(i32 ownedPages) {
  _buy.Free();
  const bool owned = ownedPages >= _id, isNext = ownedPages + 1 == _id, canBuy = isNext && IsMine();
  _activeImage->setActive(owned);
  _notActiveImage->setActive(!owned);
  _toggle->setInteractable(owned);
  _plus->object->setActive(canBuy);
  _lock->object->setActive(!canBuy);
  _canvasGroup->setAlpha(owned || isNext ? 1 : 0.5f);
  _canvasGroup->interactable = owned || isNext;
}
void UIExpansionBag::OnToggle(bool on) {
  if (!on) return;
  OnChosen.raise(_id);
  if (IsMine()) kindOfBag(_storage).select->RaiseEvent(_id);
}
void UIExpansionBag::OnClickBuy() {
  if (!IsMine()) return;
  auto& kind = kindOfBag(_storage);
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = kind.title,
                        .Content = kind.question,
                        .Accept = 1342,
                        .Cancel = 1343,
                        .OnAccept =
                            [self = Ref(this)] {
                              if (self) self->_buy.Send(OutPacket(PacketCode::PURCHASE_EXPANSION).AddUInt8(self->_storage));
                            },
                        .Source = Ref(_notActiveImage.get())});  // which goes with the answer to an earlier one
}
void UIExpansionBag::onDrop(PointerEvent& e) {
  auto* source = e.dragged ? e.dragged->get<UIItemSlot>() : nullptr;
  if (IsMine() && source && source->IsAssigned() && !source->IsBusy() && !source->EmptiesWhenDropped())
    UserManager::MoveItemToExpansion(source->m_SlotGroup, source->RealSlot, _id, kindOfBag(_storage).group);
}

// ---- the panel ----------------------------------------------------------------------------------------------------
void UIStoragePanel::onCreate() {
  constexpr i32 kPages = 6;
  UISharedInventory::onCreate();
  auto& storage = Storage();
  storage.OnExpansionUpdate.on(this, &UIStoragePanel::HandleUpdateExpansions);
  storage.OnChangeExpansion.on(this, &UIStoragePanel::HandleChangeExpansion);

  for (i32 i = 0; i < storage.MaxItems; ++i) {
    auto* cell = _slotPool->Get<UIItemSlot>(_slotsContainer.get());
    if (!cell) break;
    AddCell(storage.InitialExpansionSlot + i, *cell);
  }
  for (i32 page = 0; page < kPages; ++page) {
    auto* bag = _bagPool->Get<UIExpansionBag>(_bagsContainer.get());
    if (!bag) break;
    bag->SetBag(_storage, page);
    bag->_toggle->join(_bagsContainer->get<ToggleGroup>());
    bag->_toggle->set(page == 0, false);
    _bags.push_back(bag);
  }
  AssignItems(storage, 0, _slots);
  HandleUpdateExpansions();
}
void UIStoragePanel::onEnable() {
  for (i32 page = 0; page < i32(_bags.size()); ++page) UpdateBag(page);
  for (auto& [number, cell] : _slots)  // the player may have looked at it in another panel
    if (cell->IsAssigned()) cell->SetNew(cell->GetItem()->IsNew);
}

void UIStoragePanel::UpdateBag(i32 page) {
  if (page >= 0 && page < i32(_bags.size())) _bags[size_t(page)]->UpdateFreeSlot(Storage().GetFreeSlotsInExpansion(page));
}
void UIStoragePanel::HandleUpdateItem(i32 slot, const SharedItem& item) {
  UpdateBag((slot - Storage().InitialExpansionSlot) / Storage().MaxItems);
  UISharedInventory::HandleUpdateItem(slot, item);
}
void UIStoragePanel::HandleRemoveItem(i32 slot) {
  UpdateBag((slot - Storage().InitialExpansionSlot) / Storage().MaxItems);
  UISharedInventory::HandleRemoveItem(slot);
}
void UIStoragePanel::HandleUpdateExpansions() {
  for (auto& bag : _bags) bag->SetCurrentState(Storage().GetExpansions());
}
void UIStoragePanel::HandleChangeExpansion() {
  auto on = std::find_if(_bags.begin(), _bags.end(), [](auto& bag) { return bag->IsOn(); });
  if (on != _bags.end()) AssignItems(Storage(), i32(on - _bags.begin()), _slots);
}
