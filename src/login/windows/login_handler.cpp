#include "login/windows/login_handler.h"

#include "assets/app_helper.h"
#include "data/defines.h"
#include "data/language.h"
#include "engine/platform/credentials.h"
#include "login/channels.h"
#include "login/refusals.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "ui/effects.h"
#include "ui/popup.h"

using enum PacketCodeCSS;

COMPONENT(LoginHandler, Component, LoginWindow, _facebookWindow, recoverPassCanvas, _playNowMenu, _mirrorWindow, _usernameInput,
          _passwordInput, _rememberMeToggle, _loginButton, _playButton, _socialButtons, _recoverAccountInput,
          _recoverPasswordInput, _recoverValidPasswordInput, _passRecoveryConfirmButton, _storedServer, _serverList, _register,
          _registerLegacy, _wait, OnClickLogin, OnClickCreateAccount, OnClickPasswordRecovery, SendPassRecovery,
          ClosePassRecovery, OnClickLoginGoogle, OnClickChooseFacebook, OnClickLoginFacebook, OnClickLoginFacebookPH,
          OnClickLoginApple, OnClickGoToMethodList, OnClickSelectServerManually, HandleClickPlayNow, OnClickExit)

void LoginHandler::onCreate() {
  auto& defines = the<GameDefines>();
  for (auto* field : {&_usernameInput, &_recoverAccountInput}) (*field)->limit = defines.AccountLenghtMax;
  for (auto* field : {&_passwordInput, &_recoverPasswordInput, &_recoverValidPasswordInput})
    (*field)->limit = defines.PasswordLenghtMax;
  for (auto* field : {&_usernameInput, &_passwordInput})
    (*field)->onValueChanged.on(this, [this](auto&) { HandleLoginInputValueChanged(); });
  _socialButtons->setActive(!the<LoginData>().DisableSocialLogin);

  NetworkManagerCSS::RegisterCallback(NORMAL_LOGIN, this, &LoginHandler::HandleNormalLogin);
  NetworkManagerCSS::RegisterCallback(SOCIAL_LOGIN, this, &LoginHandler::HandleSocialLogin);
  NetworkManagerCSS::RegisterCallback(NORMAL_REGISTER, this, &LoginHandler::HandleNormalRegister);
  _recovery.Listen(PASSWORD_RECOVERY, this, &LoginHandler::HandlePasswordRecovery);
  _recovery.OnWait = [this](bool on) { _passRecoveryConfirmButton->setInteractable(!on); };
  NetworkManagerCSS::RegisterCallback(SERVER_LIST, this, &LoginHandler::HandleServers);
  NetworkManagerCSS::RegisterCallback(UPDATE_LEGACY_ACCOUNT, this, &LoginHandler::HandleUpdateLegacyAccount);
  NetworkManagerCSS::Get().OnDisconnect.on(this, &LoginHandler::HandleConnectLinkLost);
  NetworkManager::Get().OnConnectTimeOut.on(this, [this] { LoginError(TextManager::GetText(1214)); });
  NetworkManager::Get().OnDisconnect.on(this, [this] {
    if (_state == CONNECT_TO_SERVER) later(&LoginHandler::HandleLinkLost, 0);
  });
  PacketReceiver::Get().OnConnectResult.on(this, [this](u8 result) {
    if (result == 2 || result == 3) LoginError(TextManager::GetText(35));
  });
  PacketReceiver::Get().OnLoginResult.on(this, &LoginHandler::HandleLoginResult);
  the<FakeBrowser>().OnCompleteLoginAction.on(this, &LoginHandler::OnCompleteLogin);
  NetworkManager::Get().OnAuthorizationTimeout.on(this, [this](const std::string& text) { LoginError(text); });
  _wait->_button->onClick.on(this, &LoginHandler::OnClickCancelWait);
  _serverList->OnConnect.on(this, &LoginHandler::HandleSelectChannelToConnect);
  ServerData::Get().OnSelectMirror.on(this, &LoginHandler::StartServer);
  _register->OnChecked.on(this, [this] { GiveUpOthers(_register->Account()); });  // the captcha counts for its link
  _register->OnConfirm.on(this, &LoginHandler::OnCreateAccount);
  _registerLegacy->OnConfirm.on(this, [this] { OnUpdateAccount(_registerLegacy->Social); });
  _serverList->OnClose.on(this, &LoginHandler::OnClickGoToPlayNow);
}
void LoginHandler::onFirstFrame() {
  LoadRememberMe();
  ServerData::LoadStoredServer();
  _serverList->InitListener();
  SetState(LOGIN);
  if (auto notice = std::exchange(the<LoginData>().Notice, {})) UIPopUpManager::Show(notice->title, notice->content);
}

// ---- states -------------------------------------------------------------------------------------------------------
void LoginHandler::SetState(State state, bool social, const std::string& email) {
  _state = state;
  cancel(&LoginHandler::SignIn);
  destroy(_question.get());
  UIWindow *list = _serverList->_window.get(), *loading = ServerData::HasStoredServer() ? _wait.get() : list;
  UIWindow* const shown = std::array<UIWindow*, 10>{LoginWindow.get(),
                                                    _register.get(),
                                                    _registerLegacy.get(),
                                                    recoverPassCanvas.get(),
                                                    _wait.get(),
                                                    loading,
                                                    _playNowMenu.get(),
                                                    list,
                                                    list,
                                                    _wait.get()}[state];
  if (state == REGISTERUPDATE) {
    _registerLegacy->Social = social;
    _registerLegacy->useMail = true;
    if (!email.empty()) _registerLegacy->_emailInput->set(email);
  }
  for (auto* form : {_register.get(), _registerLegacy.get()})
    if (form == shown) form->ResetPassword();
  if (state != CONNECT_TO_SERVER) _serverList->Display(shown == list, state != LOAD_SERVERS);  // the list stays behind that wait
  for (UIWindow* window :
       std::initializer_list<UIWindow*>{LoginWindow.get(), _register.get(), _registerLegacy.get(), recoverPassCanvas.get(),
                                        _playNowMenu.get(), _mirrorWindow.get(), _facebookWindow.get(), _wait.get()})
    window->Toggle(window == shown);

  if (state == LOGIN) {
    HandleLoginInputValueChanged();
    IsLoginSent = LoginSentID::None;
    LoginData::ClearData();
  } else if (state == LOAD_SERVERS) {
    if (ServerData::HasStoredServer()) _serverList->NotifyStoredServer();
    _wait->SetState(20, true);
  } else if (state == PLAY_NOW) {
    _storedServer->set(ServerData::GetStoredServerName());
    _playButton->setInteractable(ServerData::HasStoredServer());
  } else if (state == CONNECT_TO_SERVER) {
    _wait->SetState(21, true);
  }
  if (state < LOAD_SERVERS || state == CONNECT_TO_SERVER) the<AccountEvents>().OnSignedIn.raise(false);
}
void LoginHandler::Wait(LoginSentID sent, i32 label) {
  if (sent != LoginSentID::None) IsLoginSent = sent;
  if (_state != WAITING) _form = _state == REGISTER || _state == REGISTERUPDATE ? _state : LOGIN;
  _wait->SetState(label, true);
  SetState(WAITING);
  constexpr f64 kPatience = 10;  // seconds
  later(&LoginHandler::TellOfSilence, kPatience);
}
void LoginHandler::TellOfSilence() {  // the request waits for a link, and leaves with it
  if (_state == WAITING && !NetworkManagerCSS::Get().IsReady()) _wait->Text->set(TextManager::GetText(204201));
}
void LoginHandler::ReplyArrived() {
  Spinner::Close();
  IsLoginSent = LoginSentID::None;
  _unanswered = std::max(_unanswered - 1, 0);
}
void LoginHandler::OnClickCancelWait() {
  NetworkManagerCSS::CleanQueue();
  if (!NetworkManagerCSS::Get().IsReady()) _unanswered = 0;  // they never left, or their link is gone
  if (NetworkManager::Get().CurrentConnectionType == ConnectionType::ConnectChannel) NetworkManager::CloseConnection(false);
  if (_state == WAITING || _state == LOAD_SERVERS) SetState(LOGIN);
  else if (_state == CONNECT_TO_SERVER) SetState(SELECT_SERVER);
}
void LoginHandler::OnClickExit() {
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL, .Title = 276, .Content = 2307, .OnAccept = AppHelper::Quit});
}

// ---- the login form -----------------------------------------------------------------------------------------------
void LoginHandler::HandleLoginInputValueChanged() {
  _loginButton->setInteractable(!_usernameInput->text.empty() && !_passwordInput->text.empty());
}
// An answer that is still to come would let the player in with the account that he has given up.
void LoginHandler::GiveUpOthers(const std::string& account) {
  if (_unanswered == 0 || account == _account || !NetworkManagerCSS::Get().IsReady()) return;
  NetworkManagerCSS::CloseConnection();
  _recovery.Free();
  _unanswered = 0;
}
void LoginHandler::SignInAs(std::string account) {
  if (_state == CONNECT_TO_SERVER) NetworkManager::CloseConnection(false);  // the last account would be let in there
  GiveUpOthers(account);
  ++_unanswered;
  _account = std::move(account);
}
void LoginHandler::OnClickLogin() {
  if (_state != LOGIN || IsLoginSent != LoginSentID::None) return;
  SignInAs(_usernameInput->text);
  the<LoginData>().AccountID = 0;
  Wait(LoginSentID::LoginNormal, 1);
  OutPacket(NORMAL_LOGIN).AddString(_usernameInput->text).AddString(_passwordInput->text).SendCSS();
}
void LoginHandler::OnClickCreateAccount() {
  if (IsBusy()) return;
  SetState(REGISTER);
  the<LoginData>().AccountID = 0;
}
void LoginHandler::OnClickGoToMethodList() {
  if (IsBusy()) return;
  if (_state == PLAY_NOW) EmptyForms();  // with another account
  SetState(LOGIN);
}
void LoginHandler::EmptyForms() {
  std::vector<InputField*> fields;
  object->all(fields, true);
  for (auto* field : fields) {
    field->set("");
    if (auto* eye = field->object->inside<Toggle>(true)) eye->set(false);  // the next password is not shown
  }
  LoadRememberMe();
}

void LoginHandler::LoadRememberMe() {
  _usernameInput->set("");
  _passwordInput->set("");
  _rememberMeToggle->set(false);
  the<Credentials>().load({LoginData::AccountKey, LoginData::PasswordKey}, this, [this](const Credentials::Entries& saved) {
    if (saved.size() != 2 || !_usernameInput->text.empty() || !_passwordInput->text.empty()) return;  // the player was faster
    _usernameInput->set(saved.at(LoginData::AccountKey));
    _passwordInput->set(saved.at(LoginData::PasswordKey));
    _rememberMeToggle->set(true);
  });
}
void LoginHandler::FillPasswordAgain() {  // for the next try, when it is remembered
  the<Credentials>().load({LoginData::AccountKey, LoginData::PasswordKey}, this, [this](const Credentials::Entries& saved) {
    if (saved.size() == 2 && saved.at(LoginData::AccountKey) == _usernameInput->text && _passwordInput->text.empty())
      _passwordInput->set(saved.at(LoginData::PasswordKey));
  });
}
void LoginHandler::SaveRememberMe() {
  auto& login = the<LoginData>();
  if (_rememberMeToggle->isOn)
    the<Credentials>().save({{LoginData::AccountKey, login.Account}, {LoginData::PasswordKey, login.Password}});
  else the<Credentials>().forget({LoginData::AccountKey, LoginData::PasswordKey});
}

void LoginHandler::HandleNormalLogin(InPacket& p) {
  ReplyArrived();
  u8 result = p.GetUInt8();
  if (result == 1) LoginError(TextManager::GetText(p.GetInt32()));
  if (result != 0) return;
  auto& login = the<LoginData>();
  login.IsSocial = false;
  login.AccountID = p.GetUInt32();
  login.AccountData = p.GetString();
  login.IsAuth = p.GetBool();
  login.JWT = p.GetString();
  login.Account = p.GetString();
  login.Password = p.GetString();
  login.SocialID.clear();
  login.SocialProvider = 0;
  SaveRememberMe();
  Accepted(true);
}
void LoginHandler::Accepted(bool tabs) {
  if (the<LoginData>().IsAuth) {
    GetServerList();
  } else {
    SetState(WAITING);  // again, when the player had cancelled it
    _form = LOGIN;      // also for a new account
    _wait->Hide();
    _question = new SceneObject("question");
    _question->setParent(object);
    PopUpData d{.TypePopUp = PopUpData::FULL, .Title = 356, .Content = 1474, .Accept = 98, .Cancel = 99, .Source = _question};
    d.OnAccept = [this, asked = _question] {
      if (asked) GetServerList();
    };
    d.OnCancel = [this, asked = _question] {
      if (asked) SetState(LOGIN);
    };
    UIPopUpManager::Show(std::move(d));
  }
  the<AccountEvents>().OnSignedIn.raise(true);
  the<AccountEvents>().OnTabs.raise(tabs);
}
void LoginHandler::LoginError(const std::string& message) {
  const bool wasRight = _state == CONNECT_TO_SERVER;  // the password: it is a game server that lets nobody in
  if (!_serverList->IsOpen()) SetState(LOGIN);
  else if (_state == CONNECT_TO_SERVER) SetState(SELECT_SERVER);
  _passwordInput->set("");
  if (wasRight) FillPasswordAgain();
  UIPopUpManager::Show(39, message);
}

// ---- servers ------------------------------------------------------------------------------------------------------
void LoginHandler::GetServerList() {
  ServerData::RemoveServerGroups();
  ServerData::RemoveServers(true);
  OutPacket(SERVER_LIST).SendCSS();
  SetState(LOAD_SERVERS);
}
void LoginHandler::HandleServers(InPacket& p) {
  if (_state < LOAD_SERVERS || _state == CONNECT_TO_SERVER) return;  // the login was cancelled, or a server is chosen already
  auto groups = ServerData::ReadServerGroups(p);
  if (groups.empty()) {
    SetState(LOGIN);
    return UIPopUpManager::Show(41, TextManager::GetText(46));
  }
  ServerData::ParseMirrors(p);
  ServerData::ParseServerData(groups);
  SetState(ServerData::HasStoredServer() ? PLAY_NOW : SELECT_SERVER);
}
void LoginHandler::HandleSelectChannelToConnect() {
  if (_state == CONNECT_TO_SERVER) return;
  auto* mirrors = ServerData::GetMirrors(ServerData::Get().SelectedServer);
  if (mirrors && mirrors->size() > 1) kMirrorWindow->RaiseEvent();
  else StartServer();
}
void LoginHandler::HandleClickPlayNow() {  // where the button says, whatever was looked at in the list meanwhile
  auto& data = ServerData::Get();
  data.SelectedServer = data.StoredServer.id, data.SelectedChannelMirror = data.StoredServer.mirror_id;
  StartServer();
}
void LoginHandler::StartServer() {
  if (ServerData::StartSelectedServer()) SetState(CONNECT_TO_SERVER);
}
void LoginHandler::HandleLoginResult(u8 result) {
  if (result == 0) return;
  if (auto* refusal = FindResult(result, kLoginRefusals)) LoginError(TextManager::GetText(refusal->text));
  if (_state == WAITING || _state == LOAD_SERVERS || _state == PLAY_NOW) SetState(LOGIN);
  else if (_state == CONNECT_TO_SERVER) SetState(SELECT_SERVER);
}
void LoginHandler::HandleLinkLost() {  // without a word from the server
  if (_state == CONNECT_TO_SERVER && !NetworkManager::Get().IsConnected()) LoginError(TextManager::GetText(1214));
}
void LoginHandler::HandleConnectLinkLost() {
  constexpr PacketCodeCSS requests[] = {NORMAL_LOGIN, SOCIAL_LOGIN, NORMAL_REGISTER, UPDATE_LEGACY_ACCOUNT};
  _unanswered = i32(std::ranges::count_if(requests, NetworkManagerCSS::IsQueued));  // these leave with the next link
  const bool isListAwaited = _state >= LOAD_SERVERS && _state != CONNECT_TO_SERVER && ServerData::Get().GroupList.empty();
  if (_state != WAITING && !isListAwaited) return;
  if (_state == WAITING && _unanswered > 0) return;
  if (auto again = std::exchange(_socialLogin, {}); again && IsLoginSent == LoginSentID::LoginSocial) {
    Wait(LoginSentID::LoginSocial, 1);
    ++_unanswered;
    return again->SendCSS();
  }
  ReplyArrived();
  SetState(_state == WAITING ? _form : LOGIN, _registerLegacy->Social);
  UIPopUpManager::Show(39, 1214);
}
