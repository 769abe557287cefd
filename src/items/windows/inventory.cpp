// The bag, as it stands in its own window and beside others: the hosting window decides what a right click does.
#include "items/inventory.h"
#include "character/user_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/ui/text.h"
#include "items/wardrobe.h"
#include "items/windows/storage_panel.h"
#include "ui/window.h"

namespace {
struct UIInventory : UIStoragePanel {
  UIInventory() : UIStoragePanel(StorageType::Inventory) {}

  void HandleRightClick(UIItemSlot& cell) override {
    auto moveTo = [&](u8 storage, i32 slot) {
      UserManager::StorageItemMove(StorageType::Inventory, cell.RealSlot, storage, slot);
    };
    auto* window = object->above<UIWindow>();
    switch (window ? window->_windowId : WindowId::None) {
      case WindowId::Inventory:
      case WindowId::Equipment:
      case WindowId::Character:
        if (cell.GetItem()->HasChainedId(ItemChainedFlag::USABLE)) return UserManager::ItemUse(cell.RealSlot);
        return moveTo(StorageType::Wardrobe, WardrobeManager::Instance()->GetEquipSlot(cell.GetItem()));
      case WindowId::Warehouse: return moveTo(StorageType::Warehouse, WarehouseManager::Instance()->GetFreeSlot());
      case WindowId::Trade: return moveTo(StorageType::Trade01, TradeManager::Instance()->GetFreeSlot());
      case WindowId::Vendor: return UserManager::ItemSell(cell.RealSlot);
      default: return;
    }
  }
};
COMPONENT(UIInventory, UIStoragePanel)

// ---- money --------------------------------------------------------------------------------------------------------
std::string amountOf(i64 value, i64 most) {
  std::string text = CurrencyConverter::ConvertToString(value);
  return most > 0 ? text + " / " + CurrencyConverter::ConvertToString(most) : text;
}

struct UIInventoryCurrencyItem : Component {
  Need<Text> _nameText, _amountText;
  Need<Image> _iconImage, _backgroundImage;
  Color _backgroundColor;

  void Show(const InventoryManager::CurrencyData& c) {
    _itemId = c.ID;
    _iconImage->setSprite(Item(c.ID).GetIcon());
    _amountText->set(amountOf(c.amount, c.max_amount));
    for (auto* text : {_nameText.get(), _amountText.get()})
      text->setColor(c.amount > 0 ? Color() : ItemColorType::GetColor(ItemColorType::DISABLED));
    HandleLanguageChanged();
  }
  void SetBackgroundColor(bool apply) { _backgroundImage->setColor(apply ? _backgroundColor : Color{1, 1, 1, 0}); }
  void onCreate() override { the<LanguageManager>().OnChangeLanguage.on(this, &UIInventoryCurrencyItem::HandleLanguageChanged); }
  void HandleLanguageChanged() {
    if (_itemId != Item::kNone) _nameText->set(LanguageManager::GetText(LanguageFile::ItemName, _itemId));
  }

 private:
  u16 _itemId = Item::kNone;
};
COMPONENT(UIInventoryCurrencyItem, Component, _nameText, _amountText, _iconImage, _backgroundImage, _backgroundColor)

struct UIInventoryCurrency : Component {
  Need<Text> _zenCurrency;
  Need<SceneObject> _currenciesPanel, _currenciesContent;
  Need<UIPool> _rows;

  void onCreate() override {
    auto& bag = *InventoryManager::Instance();
    bag.OnCurrencyList.on(this, &UIInventoryCurrency::CreateCurrencyList);
    bag.OnUpdateCurrency.on(this, [this](const InventoryManager::CurrencyData& c) { Show(c); });
    CreateCurrencyList();
  }
  void onDisable() override { _currenciesPanel->setActive(false); }
  void OnClickCurrencies() { _currenciesPanel->setActive(!_currenciesPanel->active()); }

 private:
  void CreateCurrencyList() {
    _rows->AddAll(_currenciesContent.get());
    _currenciesList.clear();
    for (auto& c : InventoryManager::Instance()->GetCurrencies()) {
      auto* row = _rows->Get<UIInventoryCurrencyItem>(_currenciesContent.get());
      if (!row) break;
      row->SetBackgroundColor(_currenciesList.size() % 2);
      _currenciesList[c.ID] = row;
      Show(c);
    }
  }
  void Show(const InventoryManager::CurrencyData& c) {
    if (c.ID == CURRENCY_TYPE::ZEN) _zenCurrency->set(amountOf(c.amount, c.max_amount));
    if (auto& row = _currenciesList[c.ID]) row->Show(c);
  }
  std::map<u16, Ref<UIInventoryCurrencyItem>> _currenciesList;
};
COMPONENT(UIInventoryCurrency, Component, _zenCurrency, _currenciesPanel, _currenciesContent, _rows, OnClickCurrencies)
}  // namespace
