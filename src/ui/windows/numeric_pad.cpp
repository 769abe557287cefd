#include "ui/numeric_pad.h"

#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "net/network_manager.h"
#include "ui/key_turn.h"

COMPONENT(UINumericPad, UIWindow, NumberText, OnClickNumber, OnClickOK, OnClickCancel)

void UINumericPad::InitInstance() {
  the<NetworkManager>().OnDisconnect.on(this, [this] {
    if (IsOpen()) Hide();
  });
  auto& keys = KeyTurn::On(*object, KeyLayer::Form);
  keys.onEnter.on(this, &UINumericPad::OnClickOK);
  keys.onEscape.on(this, &UINumericPad::OnClickCancel);
  keys.onDigit.on(this, &UINumericPad::OnClickNumber);
}
void UINumericPad::Show() {
  UIWindow::Show();
  NumberText->set("0");
  onActionOK.off(this);
  onActionCancel.off(this);
}
void UINumericPad::Assign(std::function<void()> ok, std::function<void()> cancel) {
  if (ok) onActionOK.on(this, std::move(ok));
  if (cancel) onActionCancel.on(this, std::move(cancel));
}
i32 UINumericPad::GetValue() const {
  if (NumberText->text.empty()) return -1;
  return saturate<i32>(std::strtod(NumberText->text.c_str(), nullptr));
}
void UINumericPad::OnClickNumber(i32 digit) {
  std::string text = NumberText->text;
  if (digit < 0) return NumberText->set("0");
  if (text.empty() && digit == 0) return;
  if (text == "0") text.clear();
  if (text.size() <= 9) text += char('0' + std::min(digit, 9));
  NumberText->set(text);
}
void UINumericPad::OnClickOK() {
  Hide();
  onActionOK.raise();
}
void UINumericPad::OnClickCancel() {
  Hide();
  onActionCancel.raise();
}
