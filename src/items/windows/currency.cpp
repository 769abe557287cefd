#include "items/windows/currency.h"

#include "data/database.h"
#include "data/language.h"
#include "data/my_util.h"
#include "ui/extensions.h"
#include "ui/tooltip.h"

COMPONENT(UICurrency, PointerTarget, _valueText, _icon, _textId, _effectOnChange, _disableOnNullValue, _effectEvent)

void UICurrency::SetCurrency(u16 item) {
  _currencyId = item;
  EngineExtensions::SetItemIcon(*_icon, item);
  SetColorId(DatabaseManager::GetItemColor(item));
}
void UICurrency::SetColorId(i32 color) { EngineExtensions::SetColorId(*_valueText, color); }
void UICurrency::SetValue(i64 value, i64 most) {
  if (std::exchange(_value, value) != value && _effectOnChange && _effectEvent) _effectEvent->RaiseEvent({1, object});
  const bool shown = value >= 1 || !_disableOnNullValue;
  _icon->object->setActive(shown);
  std::string text = shown ? CurrencyConverter::ConvertToString(value) : "";
  if (shown && most > 0) text += "/" + CurrencyConverter::ConvertToString(most);
  if (shown && TextManager::IsText(_textId)) text = format(TextManager::GetText(_textId), text);
  _valueText->set(std::move(text));
}

void UICurrency::onPointerDown(PointerEvent&) {
  auto* tips = UIToolTipManager::Instance();
  std::string name = LanguageManager::GetText(LanguageFile::ItemName, _currencyId);
  if (!tips || tips->CurrentParent() == object || name.empty()) return;
  tips->CreateToolTip(object, false);
  tips->SetText(str(CurrencyConverter::ConvertToString(_value), " ", name));
}
void UICurrency::onPointerUp(PointerEvent&) {
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
}
