// An amount of money, or of an item that is used as such: <currency id="price"/>, then price->SetCurrency(item), SetValue(20).
#pragma once
#include "engine/ui/control.h"

struct UICurrency : PointerTarget {
  Need<Text> _valueText;
  Need<Image> _icon;
  i32 _textId = 0;                                            // of a text with a place for the amount
  bool _effectOnChange = false, _disableOnNullValue = false;  // below 1 nothing is shown

  void SetCurrency(u16 item);  // its icon, and its colour for the amount
  void SetValue(i64 value, i64 max = 0);
  void SetColorId(i32 paletteColor);
  void SetColor(Color c) { _valueText->setColor(c); }
  u16 CurrencyId() const { return _currencyId; }

  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;  // tells its name
  void onPointerUp(PointerEvent&) override;

 private:
  i64 _value = -1;
  u16 _currencyId = 0xFFFF;
};
