#include "market/windows/price.h"

#include "data/language.h"
#include "data/my_util.h"
#include "ui/extensions.h"

COMPONENT(UIPrice, Component, _icon, _priceText, _old, _oldText)

void UIPrice::Show(i64 price, u16 currency, i64 before) {
  constexpr i32 kFree = 353;
  _icon->object->setActive(price > 0);
  if (price > 0) {
    EngineExtensions::SetItemIcon(*_icon, currency);
    _priceText->set(CurrencyConverter::ConvertToString(price));
  } else {
    _priceText->setId(kFree);
  }
  _oldText->set(before == price ? "" : CurrencyConverter::ConvertToString(before));
  _old->setActive(before != price);
}
