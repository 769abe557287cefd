#include "items/windows/amount_box.h"

COMPONENT(UIAmountBox, Component, _amountInput, _buttonCanvasGroup, Close)

void UIAmountBox::onCreate() {
  _amountInput->onValueChanged.on(this, [this](i64) { ShowState(); });
  _amountInput->onEndEdit.on(this, [this](i64) { ShowState(); });
  _amountInput->onValidate.on(this, [this](bool) { ShowState(); });
}
void UIAmountBox::ShowState() { EngineExtensions::SetState(_buttonCanvasGroup.get(), _amountInput->IsValid()); }
std::optional<i64> UIAmountBox::Amount() const {
  return _amountInput->IsValid() ? std::optional(_amountInput->Value()) : std::nullopt;
}
void UIAmountBox::Rest() { _buttonCanvasGroup->object->get<Control>()->rest(); }
void UIAmountBox::Open(i64 most) {
  object->setActive(true);
  _amountInput->SetRange(1, most);
  _amountInput->SetValue(1, true, true);
}
void UIAmountBox::Adjust(i64 most) {
  if (!object->active()) return;
  if (most < 1) return Close();
  _amountInput->SetRange(1, most);
  _amountInput->SetValue(_amountInput->Value(), true, true);
}
