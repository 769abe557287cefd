// The bag, as it stands in its own window and beside others: the hosting window decides what a right click does.
#include "items/inventory.h"
#include "character/user_manager.h"
#include "items/wardrobe.h"
#include "items/windows/currency_list.h"
#include "items/windows/storage_panel.h"
#include "ui/window.h"
#include "upgrade/fyrl_manager.h"

namespace {
struct UIInventory : UIStoragePanel {
  UIInventory() : UIStoragePanel(StorageType::Inventory) {}

  void HandleDoubleClick(UIItemSlot& cell) override {
    if (Host() != WindowId::Vendor) HandleRightClick(cell);  // nothing is sold by tapping twice
  }
  void HandleRightClick(UIItemSlot& cell) override {
    auto moveTo = [&](u8 storage) { UserManager::StorageItemMove(StorageType::Inventory, cell.RealSlot, storage); };
    switch (Host()) {
      case WindowId::Inventory:
      case WindowId::Equipment:
      case WindowId::Character:
        if (cell.GetItem()->HasChainedId(ItemChainedFlag::USABLE)) return UserManager::ItemUse(cell.RealSlot);
        if (FyrlManager::TakeAlong(cell.RealSlot)) return;
        WardrobeManager::Instance()->PutOn(StorageType::Inventory, cell.RealSlot);
        return;
      case WindowId::Warehouse: return moveTo(StorageType::Warehouse);
      case WindowId::Trade: return moveTo(StorageType::Trade01);
      case WindowId::Vendor: return UserManager::ItemSell(cell.RealSlot);
      default: return;
    }
  }

 private:
  WindowId Host() const {
    auto* window = object->above<UIWindow>();
    return window ? window->_windowId : WindowId::None;
  }
};
COMPONENT(UIInventory, UIStoragePanel)

struct UIInventoryCurrency : UICurrencyList {
  void onCreate() override {
    auto& bag = *InventoryManager::Instance();
    bag.OnCurrencyList.on(this, [this, &bag] { Fill(bag.GetCurrencies()); });
    bag.OnUpdateCurrency.on(this, [this](const InventoryManager::CurrencyData& c) { Show(c); });
    Fill(bag.GetCurrencies());
  }
};
COMPONENT(UIInventoryCurrency, UICurrencyList)
}  // namespace
