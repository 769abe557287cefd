// The player's pets: the three that go along with a line each, and pages of all the others.
#include "character/user_manager.h"
#include "data/database.h"
#include "items/inventory.h"
#include "items/windows/storage_panel.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "upgrade/fyrl_manager.h"
#include "upgrade/windows/fyrl_slot.h"

namespace {
constexpr u16 kCurrencies[] = {Item::Get(14, 16), Item::Get(13, 240), Item::Get(13, 211)};

struct UIFyrl : UIStoragePanel {
  std::vector<Ref<UIFyrlSlot>> _mainSlots;
  std::vector<Ref<Text>> _mainInformationText;
  std::vector<Ref<UICurrency>> _currencies;

  UIFyrl() : UIStoragePanel(StorageType::Fyrl) {}

  void onCreate() override {
    for (i32 k = 0; k < i32(_mainSlots.size()); ++k) AddCell(k, *_mainSlots[size_t(k)]->Slot());
    UIStoragePanel::onCreate();
    for (size_t i = 0; i < _currencies.size() && i < std::size(kCurrencies); ++i) _currencies[i]->SetCurrency(kCurrencies[i]);
    InventoryManager::Instance()->OnUpdateItems.on(this, &UIFyrl::ShowCurrencies);
    for (i32 k = 0; k < FyrlManager::kEquipped; ++k)
      if (auto item = Storage().GetItem(k)) HandleUpdateItem(k, item);
    ShowCurrencies();
    ShowEquipped();
    FollowLanguage(this, [this] { ShowEquipped(); });
  }
  void HandleRightClick(UIItemSlot& cell) override {
    if (cell.RealSlot < FyrlManager::kEquipped) UserManager::StorageItemMove(_storage, cell.RealSlot, _storage);
    else UserManager::StorageItemMove(_storage, cell.RealSlot, _storage, FyrlManager::PlaceFor(cell.GetItem()->Id));
  }

 private:
  void HandleUpdateItem(i32 slot, const SharedItem& item) override {
    UIStoragePanel::HandleUpdateItem(slot, item);
    Changed(slot);
  }
  void HandleRemoveItem(i32 slot) override {
    UIStoragePanel::HandleRemoveItem(slot);
    Changed(slot);
  }
  void Changed(i32 slot) {
    if (auto* cell = GetRealItem(slot))
      if (auto* pet = cell->object->get<UIFyrlSlot>()) pet->UpdateData();
    ShowEquipped();
  }
  void ShowCurrencies() {
    for (auto& c : _currencies) c->SetValue(InventoryManager::Instance()->GetItemAmount(c->CurrencyId()));
  }
  void ShowEquipped() {
    auto& pets = *FyrlManager::Instance();
    for (i32 k = 0; k < i32(std::min(_mainSlots.size(), _mainInformationText.size())); ++k) {
      auto item = pets.GetItem(k);
      const u8 type = u8(FyrlManager::kEquipped - 1 - k);
      const bool isLocked = type != 0 && !item && !pets.HasFyrlType(type);
      _mainSlots[size_t(k)]->ShowEquipped(item.get(), isLocked, *_mainInformationText[size_t(k)]);
      _mainSlots[size_t(k)]->Slot()->SetBusy(isLocked || pets.IsBusy(k));
    }
  }
};
COMPONENT(UIFyrl, UIStoragePanel, _mainSlots, _mainInformationText, _currencies)
}  // namespace
