#include "ui/currency.h"

#include "data/database.h"
#include "data/my_util.h"
#include "ui/extensions.h"
#include "ui/manager.h"
#include "ui/tooltip.h"

COMPONENT(UICurrency, PointerTarget, _valueText, _icon, _textId, _effectOnChange, _disableOnNullValue)

void UICurrency::SetCurrency(u16 item) {
  _currencyId = item;
  EngineExtensions::SetItemIcon(*_icon, item);
  SetColorId(DatabaseManager::GetItemColor(item));
}
void UICurrency::SetColorId(i32 color) { EngineExtensions::SetColorId(*_valueText, color); }
void UICurrency::SetValue(i64 value, i64 max) {
  constexpr i32 kChanged = 1;
  if (std::exchange(_value, value) != value && _effectOnChange) UIManager::CreateEffect(kChanged, object);
  const bool shown = value > 0 || !_disableOnNullValue;
  _icon->object->setActive(shown);
  if (!shown) return _valueText->set("");
  std::string amount = CurrencyConverter::ConvertToString(value);
  if (max > 0) amount += "/" + CurrencyConverter::ConvertToString(max);
  _valueText->set(TextManager::IsText(_textId) ? MyUtil::BuildString(_textId, amount) : amount);
}

void UICurrency::onPointerDown(PointerEvent&) {
  auto* tip = UIToolTipManager::Instance();
  const std::string& name = LanguageManager::GetText(LanguageFile::ItemName, _currencyId);
  if (!tip || tip->CurrentParent() == object || name.empty()) return;
  tip->CreateToolTip(object, false);
  tip->SetText(CurrencyConverter::ConvertToString(_value) + " " + name);
}
void UICurrency::onPointerUp(PointerEvent&) {
  if (auto* tip = UIToolTipManager::Instance()) tip->DestroyToolTip(object);
}
