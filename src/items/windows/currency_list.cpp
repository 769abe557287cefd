#include "items/windows/currency_list.h"

#include "data/item_color.h"
#include "data/language.h"
#include "data/my_util.h"

COMPONENT(UIInventoryCurrencyItem, Component, _nameText, _amountText, _iconImage, _backgroundImage, _backgroundColor)
COMPONENT(UICurrencyList, Component, _zenCurrency, _currenciesPanel, _currenciesContent, _rows, OnClickCurrencies)

static std::string amountOf(const InventoryManager::CurrencyData& c) {
  std::string text = CurrencyConverter::ConvertToString(c.amount);
  return c.max_amount > 0 ? text + " / " + CurrencyConverter::ConvertToString(c.max_amount) : text;
}

void UIInventoryCurrencyItem::Show(const InventoryManager::CurrencyData& c) {
  _nameText->write([id = c.ID] { return LanguageManager::GetText(LanguageFile::ItemName, id); });
  _iconImage->setSprite(Item(c.ID).GetIcon());
  _amountText->set(amountOf(c));
  for (auto* text : {_nameText.get(), _amountText.get()})
    text->setColor(c.amount > 0 ? Color() : ItemColorType::GetColor(ItemColorType::DISABLED));
}

void UICurrencyList::Fill(const std::vector<InventoryManager::CurrencyData>& all) {
  _rows->AddAll(_currenciesContent.get());
  _currenciesList.clear();
  for (auto& c : all) {
    auto* row = _rows->Get<UIInventoryCurrencyItem>(_currenciesContent.get());
    if (!row) break;
    row->SetBackgroundColor(_currenciesList.size() % 2);
    _currenciesList[c.ID] = row;
    Show(c);
  }
}
void UICurrencyList::Show(const InventoryManager::CurrencyData& c) {
  if (c.ID == CURRENCY_TYPE::ZEN) _zenCurrency->set(amountOf(c));
  if (auto& row = _currenciesList[c.ID]) row->Show(c);
}
