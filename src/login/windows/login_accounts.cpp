// The ways in beside the login form: accounts of other services, new ones, and forgotten passwords.
#include "data/language.h"
#include "login/windows/login_handler.h"
#include "net/login_data.h"
#include "ui/popup.h"

using enum PacketCodeCSS;

// ---- accounts of other services -----------------------------------------------------------------------------------
void LoginHandler::OnClickLoginGoogle() {
  if (!IsBusy()) LoginSocialHandler::GoogleLogin(false);
}
void LoginHandler::OnClickLoginFacebook() {
  if (!IsBusy()) LoginSocialHandler::FacebookLogin(true, false);
}
void LoginHandler::OnClickLoginFacebookPH() {
  if (!IsBusy()) LoginSocialHandler::FacebookLogin(false, false);
}
void LoginHandler::OnClickLoginApple() {
  if (!IsBusy()) LoginSocialHandler::AppleLogin(false);
}
void LoginHandler::OnCompleteLogin(LoginDataType type, const SocialData& data, bool accMgr) {
  if (accMgr) return;  // the account manager's
  SignInAs(str(int(type), " ", data.id));
  Wait(LoginSentID::LoginSocial, 1);
  _socialLogin = OutPacket(SOCIAL_LOGIN).AddUInt8(ProviderCode(type)).AddString(data.id).AddString(data.email);
  _socialLogin->SendCSS();
}
void LoginHandler::HandleSocialLogin(InPacket& p) {
  ReplyArrived();
  auto& login = the<LoginData>();
  switch (p.GetUInt8()) {
    case 0:
      login.IsSocial = true;
      login.AccountID = p.GetUInt32();
      login.AccountData = p.GetString();
      login.IsAuth = p.GetBool();
      login.JWT = p.GetString();
      login.SocialID = p.GetString();
      login.SocialProvider = p.GetUInt8();
      login.Account.clear();
      login.Password.clear();
      return Accepted(p.GetBool());
    case 1: return LoginError(TextManager::GetText(p.GetInt32()));
    case 2:  // an account that has no name, password or address yet
      _lastSocialEmail = p.GetString();
      _lastSocialAccount = p.GetUInt32();
      return SetState(REGISTERUPDATE, true, _lastSocialEmail);
    case 3:  // no account yet
      _lastSocialProvider = p.GetUInt8();
      _lastSocialID = p.GetString();
      _lastSocialEmail = p.GetString();
      return SetState(REGISTERUPDATE, false, _lastSocialEmail);
  }
}

// ---- new accounts, and those that have to be completed --------------------------------------------------------------
void LoginHandler::OnCreateAccount() {
  if (IsBusy()) return;
  SignInAs(_register->Account());
  Wait(LoginSentID::Register, 10);
  OutPacket p(NORMAL_REGISTER);
  p.AddBool(false).AddString(_register->Account()).AddString(_register->Password()).AddString(_register->RePassword());
  p.AddString(_register->Email()).AddUInt32(_register->Referrer()).SendCSS();
}
void LoginHandler::OnUpdateAccount(bool legacy) {
  auto& form = *_registerLegacy;
  _account = form.Account(), ++_unanswered;  // on the same link, which knows whom the other service has signed in
  Wait(LoginSentID::None, 10);
  if (legacy) {
    OutPacket p(UPDATE_LEGACY_ACCOUNT);
    p.AddString(form.Account()).AddString(form.Password()).AddString(form.Email()).AddUInt32(_lastSocialAccount).SendCSS();
  } else {
    OutPacket p(NORMAL_REGISTER);
    p.AddBool(true).AddString(form.Account()).AddString(form.Password()).AddString(form.RePassword()).AddString(form.Email());
    p.AddUInt32(0).AddUInt8(_lastSocialProvider).AddString(_lastSocialID).SendCSS();
  }
}
void LoginHandler::RegisterError(State form, bool legacy, i32 textId) {
  const bool isIn = _state >= LOAD_SERVERS || (_state == WAITING && _form == LOGIN);  // or soon: it was sent twice
  if (!isIn) SetState(form, legacy, _lastSocialEmail);
  UIPopUpManager::Show(40, textId);
}
void LoginHandler::HandleNormalRegister(InPacket& p) {
  ReplyArrived();
  u8 result = p.GetUInt8();
  if (result == 0) HandleNewAccount();
  if (result == 1) RegisterError(REGISTER, false, p.GetInt32());
  if (result == 2) RegisterError(REGISTERUPDATE, false, p.GetInt32());
}
void LoginHandler::HandleUpdateLegacyAccount(InPacket& p) {
  ReplyArrived();
  if (p.GetUInt8() != 0) RegisterError(REGISTERUPDATE, true, p.GetInt32());
  else HandleNewAccount();
}
void LoginHandler::HandleNewAccount() {
  ++_unanswered;                                    // the server may sign the player in by itself
  if (_state != WAITING || _form == LOGIN) return;  // the player has gone on meanwhile
  const UIAccountRegister& form = _form == REGISTER ? *_register : *_registerLegacy;
  _usernameInput->set(form.Account());
  _passwordInput->set(form.Password());
  _form = LOGIN;                // a lost link leads there now
  constexpr f64 kByItself = 3;  // seconds in which a server signs the player in, if it does
  later(&LoginHandler::SignIn, kByItself);
}
void LoginHandler::SignIn() {
  SetState(LOGIN);
  OnClickLogin();
}

// ---- a forgotten password -----------------------------------------------------------------------------------------
void LoginHandler::OnClickPasswordRecovery() {
  if (!IsBusy()) SetState(RECOVER);
}
void LoginHandler::SendPassRecovery() {
  const std::string &account = _recoverAccountInput->text, &password = _recoverPasswordInput->text,
                    &again = _recoverValidPasswordInput->text;
  if (trimmed(account).empty() || trimmed(password).empty() || trimmed(again).empty()) return UIPopUpManager::Show(2424, 1384);
  if (password != again) return UIPopUpManager::Show(2424, 1385);
  _recovery.Send(OutPacket(PASSWORD_RECOVERY).AddString(account).AddString(password).AddString(again));
}
void LoginHandler::ClosePassRecovery() {
  if (IsBusy()) return;
  for (auto* field : {&_recoverAccountInput, &_recoverPasswordInput, &_recoverValidPasswordInput}) (*field)->set("");
  SetState(LOGIN);
}
void LoginHandler::HandlePasswordRecovery(InPacket& p) {
  u8 result = p.GetUInt8();
  if (result > 1) return;
  UIPopUpManager::Show(2424, p.GetInt32());
  if (result == 0 && _state == RECOVER) ClosePassRecovery();  // else the player has gone on meanwhile
}
