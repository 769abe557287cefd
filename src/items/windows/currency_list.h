// What somebody owns of everything that the server counts: gold, and a list of the others that unfolds.
#pragma once
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "ui/pool.h"

struct UIInventoryCurrencyItem : Component {  // a row
  Need<Text> _nameText, _amountText;
  Need<Image> _iconImage, _backgroundImage;
  Color _backgroundColor;

  void Show(const InventoryManager::CurrencyData&);
  void SetBackgroundColor(bool apply) { _backgroundImage->setColor(apply ? _backgroundColor : Color{1, 1, 1, 0}); }
};

struct UICurrencyList : Component {
  Need<Text> _zenCurrency;
  Need<SceneObject> _currenciesPanel, _currenciesContent;
  Need<UIPool> _rows;

  void Fill(const std::vector<InventoryManager::CurrencyData>&);
  void Show(const InventoryManager::CurrencyData&);
  void OnClickCurrencies() { _currenciesPanel->setActive(!_currenciesPanel->active()); }
  void onDisable() override { _currenciesPanel->setActive(false); }

 private:
  std::map<u16, Ref<UIInventoryCurrencyItem>> _currenciesList;
};
