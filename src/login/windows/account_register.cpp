/*
 * Runs the registration form. onCreate sets the length limits, and OnClickOK checks the fields and
 * stops with a popup at a fault. Otherwise it raises OnChecked, then OnConfirm, either at once or
 * from the captcha's first callback. The accessors read the inputs live, so a handler of OnConfirm
 * gets the text as it is at that moment.
 */
#include "login/windows/account_register.h"

#include "assets/scene_loader.h"
#include "data/defines.h"
#include "login/account_rules.h"
#include "login/channels.h"
#include "net/login_data.h"
#include "ui/popup.h"

COMPONENT(UIAccountRegister, UIWindow, legacy, _accountInput, _emailInput, _passwordInput, _repasswordInput, _referrerInput,
          _referrer, _email, _confirmButton, OnConfirm, OnClickOK)

void UIAccountRegister::onCreate() {
  UIWindow::onCreate();
  auto& defines = the<GameDefines>();
  _accountInput->limit = defines.AccountLenghtMax;
  _emailInput->limit = defines.EmailLenghtMax;
  _passwordInput->limit = _repasswordInput->limit = defines.PasswordLenghtMax;
  if (_referrer) _referrer->setActive(the<LoginData>().UseReferrerId);
}
void UIAccountRegister::Show() {
  if (legacy && _email) _email->setActive(useMail);
  UIWindow::Show();
}

std::string UIAccountRegister::Email() const { return MailAddress(_emailInput->text); }
u32 UIAccountRegister::Referrer() const {
  u32 number = 0;
  if (_referrerInput) parse(_referrerInput->text, number);
  return number;
}
void UIAccountRegister::ResetPassword() {
  _repasswordInput->set("");
  _passwordInput->set("");
}

void UIAccountRegister::OnClickOK() {
  if (!SceneLoader::IsLogin() || !IsOpen()) return;
  bool missing = Account().empty() || Password().empty() || RePassword().empty() || (useMail && _emailInput->text.empty());
  // The first fault in this order wins: a blank field gives 1384, unequal passwords 1385, and mail
  // that Email() turns into an empty string 2439. Mail counts only while useMail is set.
  i32 fault = missing ? 1384 : Password() != RePassword() ? 1385 : useMail && Email().empty() ? 2439 : 0;
  if (fault) return UIPopUpManager::Show(40, fault);
  OnChecked.raise();
  if (legacy || !the<LoginData>().UseAccountRegisterCaptcha) return OnConfirm.raise();
  kAccountCaptcha->RaiseEvent({[self = Ref<UIAccountRegister>(this)] { self->OnConfirm.raise(); }, [] {}});
}
