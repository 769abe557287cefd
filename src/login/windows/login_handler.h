// Takes the player from the login form to a connection with a game server. Stands in the login scene, over its windows.
// One table says which window each state shows. Other services, new accounts and forgotten passwords stand in login_accounts.cpp.
// The characters and the making of new ones have scenes of their own; their figures are WorldPlayers with IsPreview. What is said
// on the game link before the world stands in login/session.cpp.
#pragma once
#include "login/social_login.h"
#include "login/windows/account_register.h"
#include "login/windows/account_wait.h"
#include "login/windows/server_list.h"
#include "ui/request.h"

struct LoginHandler : Component {
  enum State : i32 {
    LOGIN,
    REGISTER,
    REGISTERUPDATE,  // an account of another service, or an old one, lacks something
    RECOVER,
    WAITING,  // for the answer of the connect server
    LOAD_SERVERS,
    PLAY_NOW,  // the server of the last time is offered
    SELECT_SERVER,
    SELECT_CHANNEL_MIRROR,
    CONNECT_TO_SERVER
  };
  enum class LoginSentID : u8 { None, LoginNormal, LoginSocial, Register };  // what has no answer yet

  Need<UIWindow> LoginWindow, _facebookWindow, recoverPassCanvas, _playNowMenu, _mirrorWindow;
  Need<InputField> _usernameInput, _passwordInput;
  Need<Toggle> _rememberMeToggle;
  Need<Button> _loginButton, _playButton;
  Need<SceneObject> _socialButtons;
  Need<InputField> _recoverAccountInput, _recoverPasswordInput, _recoverValidPasswordInput;
  Need<Button> _passRecoveryConfirmButton;
  Need<Text> _storedServer;
  Need<UIServerList> _serverList;
  Need<UIAccountRegister> _register, _registerLegacy;
  Need<UIAccountWait> _wait;

  State GetState() const { return _state; }
  bool IsBusy() const { return _state == WAITING || IsLoginSent != LoginSentID::None; }
  void SetState(State, bool social = false, const std::string& email = {});

  // ---- bound to buttons
  void OnClickLogin();
  void OnClickCreateAccount();
  void OnClickPasswordRecovery();
  void SendPassRecovery();
  void ClosePassRecovery();
  void OnClickLoginGoogle();
  void OnClickChooseFacebook() { _facebookWindow->Toggle(); }
  void OnClickLoginFacebook();
  void OnClickLoginFacebookPH();
  void OnClickLoginApple();
  void OnClickGoToMethodList();
  void OnClickGoToPlayNow() { SetState(PLAY_NOW); }
  void OnClickSelectServerManually() { SetState(SELECT_SERVER); }
  void HandleClickPlayNow();
  void OnClickExit();

  void onCreate() override;
  void onFirstFrame() override;

 private:
  void Wait(LoginSentID, i32 label);
  void TellOfSilence();
  void ReplyArrived();
  void Accepted(bool tabs);
  void GetServerList();
  void StartServer();
  void OnCreateAccount();
  void OnUpdateAccount(bool legacy);
  void HandleNewAccount();
  void SignIn();
  void SignInAs(std::string account);
  void GiveUpOthers(const std::string& account);
  void OnCompleteLogin(LoginDataType, const SocialData&, bool accMgr);
  void OnClickCancelWait();
  void EmptyForms();
  void LoadRememberMe();
  void FillPasswordAgain();
  void SaveRememberMe();

  void LoginError(const std::string& message);
  void RegisterError(State, bool legacy, i32 textId);
  void HandleLoginInputValueChanged();
  void HandleNormalLogin(InPacket&);
  void HandleSocialLogin(InPacket&);
  void HandleNormalRegister(InPacket&);
  void HandlePasswordRecovery(InPacket&);
  void HandleServers(InPacket&);
  void HandleUpdateLegacyAccount(InPacket&);
  void HandleLoginResult(u8);
  void HandleSelectChannelToConnect();
  void HandleLinkLost();
  void HandleConnectLinkLost();

  State _state = LOGIN, _form = LOGIN;  // _form: which one waits for its answer
  Request _recovery{this};
  LoginSentID IsLoginSent = LoginSentID::None;
  i32 _unanswered = 0;                    // sign-ins, and new accounts, which are signed in, too
  std::string _account;                   // that the last of them was about, as it was typed
  std::optional<OutPacket> _socialLogin;  // may go out twice: the link may have died while the player was in the browser
  Ref<SceneObject> _question;    // whether to go on with an unconfirmed account: ends with the state that it was asked in
  u8 _lastSocialProvider = 255;  // what the server said about an account that has to be completed
  u32 _lastSocialAccount = 0;
  std::string _lastSocialID, _lastSocialEmail;
};
