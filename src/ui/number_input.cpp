#include "ui/number_input.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

COMPONENT(UINumberInput, Component, _numberInput, _minusButtonCanvasGroup, _plusButtonCanvasGroup, _minusButton, _plusButton,
          _onValueChangedRegister, _onEndEditRegister, _addValue, _minValue, _maxValue, OnClickMinus, OnClickPlus)

static i64 added(i64 a, i64 b) {  // stays at the ends of its range
  i64 sum;
  return __builtin_add_overflow(a, b, &sum) ? (b > 0 ? INT64_MAX : INT64_MIN) : sum;
}

void UINumberInput::onCreate() {
  _numberInput->content = InputField::Content::Integer;
  if (_value == 0) SetValue(0, false, false);
  if (_onValueChangedRegister) _numberInput->onValueChanged.on(this, [this](std::string s) { HandleTyping(s); });
  if (_onEndEditRegister) _numberInput->onEndEdit.on(this, [this](std::string s) { Apply(s, true, false); });
  _numberInput->onSubmitted.on(this, [this](const std::string&) { _numberInput->leave(); });
  if (_minusButton) _minusButton->onClick.on(this, &UINumberInput::OnClickMinus);
  if (_plusButton) _plusButton->onClick.on(this, &UINumberInput::OnClickPlus);
}
void UINumberInput::SetValue(i64 v, bool endEdit, bool valueChanged) {
  if (_minValue != -1 && v < _minValue) v = _minValue;
  if (_maxValue != -1 && v > _maxValue) v = _maxValue;
  _value = v;
  _numberInput->set(str(v));  // comes back as typed, and is found to be what is stored
  if (endEdit) onEndEdit.raise(v);
  if (valueChanged) onValueChanged.raise(v);
  SetRange(_minValue, _maxValue);
}
void UINumberInput::SetRange(i64 min, i64 max) {
  _minValue = min;
  _maxValue = max;
  SetMinusButtonState(_minValue == -1 || _value > _minValue);
  SetPlusButtonState(_maxValue == -1 || _value < _maxValue);
}
void UINumberInput::HandleTyping(const std::string& s) {
  i64 v;
  bool valid = parse(s, v) && (_minValue == -1 || v >= _minValue) && (_maxValue == -1 || v <= _maxValue);
  Mark(valid);
  if (valid) Apply(s, false, true);
}
void UINumberInput::Apply(const std::string& s, bool endEdit, bool valueChanged) {
  i64 v = 0;
  if (!parse(s, v)) v = 0;
  if (v == _value && s == str(v)) return;
  SetValue(v, endEdit, valueChanged);
}
void UINumberInput::Mark(bool valid) {
  _isValid = valid;
  EngineExtensions::SetColorId(*_numberInput->label, valid ? 0 : 2);
  onValidate.raise(valid);
}
void UINumberInput::OnClickMinus() { SetValue(added(_value, -_addValue), true, false); }
void UINumberInput::OnClickPlus() { SetValue(added(_value, _addValue), true, false); }
