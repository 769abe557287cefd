// What something costs: the currency's icon and the amount, or that it is free; beside it what it cost before.
#pragma once
#include "engine/ui/text.h"

struct UIPrice : Component {
  Need<Image> _icon;
  Need<Text> _priceText;
  Need<SceneObject> _old;
  Need<Text> _oldText;

  void Show(i64 price, u16 currency) { Show(price, currency, price); }
  void Show(i64 price, u16 currency, i64 before);  // the same before: only the price
};
