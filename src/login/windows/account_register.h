// The form for a new account; and, with another template, the one that completes an account which came from another service.
#pragma once
#include "engine/ui/control.h"
#include "ui/window.h"

struct UIAccountRegister : UIWindow {
  bool legacy = false;
  Need<InputField> _accountInput, _emailInput, _passwordInput, _repasswordInput;
  Ref<InputField> _referrerInput;      // a new account only
  Ref<SceneObject> _referrer, _email;  // with their labels
  Need<Button> _confirmButton;
  Signal<> OnChecked;  // before the captcha
  Event<> OnConfirm;   // past it, when the servers want one

  bool Social = false;  // legacy: the account exists already, see LoginHandler
  bool useMail = true;

  const std::string& Account() const { return _accountInput->text; }
  const std::string& Password() const { return _passwordInput->text; }
  const std::string& RePassword() const { return _repasswordInput->text; }
  std::string Email() const;  // as it is sent
  u32 Referrer() const;
  void ResetPassword();
  void OnClickOK();
  void Show() override;
  void onCreate() override;
};
