// Tells what the client is waiting for, between the login form and the list of characters.
#pragma once
#include "engine/ui/control.h"
#include "ui/window.h"

struct UIAccountWait : SingletonWindow<UIAccountWait> {
  Need<::Text> Text;
  Need<Button> _button;  // cancels

  static void UpdateState(i32 state, bool button);  // nothing while there is no such window
  void SetState(i32 state, bool button);
  void InitInstance() override;
};
