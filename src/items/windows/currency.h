// An amount of money, or of another thing that one pays with: its icon and how much. In templates: <currency/>
#pragma once
#include "engine/ui/text.h"
#include "items/item.h"
#include "ui/popup.h"

struct UICurrency : PointerTarget {  // held, it says what it is
  Need<Text> _valueText;
  Need<Image> _icon;
  i32 _textId = 0;  // of a general text around the amount
  bool _effectOnChange = false, _disableOnNullValue = false;
  Ref<UIEffectEventChannelSO> _effectEvent;

  u16 CurrencyId() const { return _currencyId; }
  void SetCurrency(u16 item);
  void SetValue(i64 value, i64 most = 0);  // most: shown behind it when above 0
  void SetColorId(i32 color);
  void SetColor(Color c) { _valueText->setColor(c); }

  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;

 private:
  i64 _value = -1;
  u16 _currencyId = Item::kNone;
};
