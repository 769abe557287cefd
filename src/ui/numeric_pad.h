// A keypad for numbers of up to ten digits: UINumericPad::Instance()->Show(), then Assign what shall happen.
#pragma once
#include "engine/ui/text.h"
#include "ui/window.h"

struct UINumericPad : SingletonWindow<UINumericPad> {
  Need<Text> NumberText;

  void Show() override;  // starts at 0, forgets earlier actions
  void Assign(std::function<void()> ok, std::function<void()> cancel);
  i32 GetValue() const;           // -1 when nothing is typed; the largest number when it is larger
  void OnClickNumber(i32 digit);  // -1 clears
  void OnClickOK();
  void OnClickCancel();

  void InitInstance() override;

 private:
  Signal<> onActionOK, onActionCancel;
};
