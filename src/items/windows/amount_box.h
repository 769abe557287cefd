// Asks how many of a pile: part of a window, shown while the player decides.
#pragma once
#include "ui/number_input.h"

struct UIAmountBox : Component {
  Need<UINumberInput> _amountInput;
  Need<CanvasGroup> _buttonCanvasGroup;  // of the button that does it

  void Open(i64 most);
  void Adjust(i64 most);  // the pile has changed; the box goes when nothing is left to choose
  void Close() { object->setActive(false); }
  std::optional<i64> Amount() const;  // none while what was typed is no such number
  void Rest();                        // it stays open: the second tap of a touch asks for no more
  void onCreate() override;

 private:
  void ShowState();
};
