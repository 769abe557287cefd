// A field for whole numbers with minus and plus buttons.
#pragma once
#include "ui/extensions.h"

struct UINumberInput : Component {
  Need<InputField> _numberInput;
  Ref<CanvasGroup> _minusButtonCanvasGroup, _plusButtonCanvasGroup;
  Ref<Button> _minusButton, _plusButton;
  bool _onValueChangedRegister = true, _onEndEditRegister = true;
  i64 _addValue = 1, _minValue = -1, _maxValue = -1;  // -1: no limit
  Signal<i64> onValueChanged, onEndEdit;
  Signal<bool> onValidate;

  i64 Value() const { return _value; }
  bool IsValid() const { return _isValid; }
  void SetValue(i64, bool endEdit, bool valueChanged);
  void SetRange(i64 min, i64 max);
  void SetAddValue(i64 step) { _addValue = step; }
  void SetMinusButtonState(bool on) { EngineExtensions::SetState(_minusButtonCanvasGroup.get(), on); }
  void SetPlusButtonState(bool on) { EngineExtensions::SetState(_plusButtonCanvasGroup.get(), on); }
  void OnClickMinus();
  void OnClickPlus();
  void onCreate() override;

 private:
  void HandleTyping(const std::string&);
  void Apply(const std::string&, bool endEdit, bool valueChanged);
  void Mark(bool valid);
  i64 _value = 0;
  bool _isValid = true;
};
