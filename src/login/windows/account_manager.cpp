// The account of who is signed in: a new password, a new address, other services that sign in; and its end.
#include "data/defines.h"
#include "data/language.h"
#include "engine/platform/credentials.h"
#include "engine/platform/http.h"
#include "login/account_rules.h"
#include "login/channels.h"
#include "login/social_login.h"
#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/tab.h"

using enum PacketCodeCSS;

namespace {
// After an accepted change the next sign-ins use the new password: that after a lost link, and that of the next start.
void rememberPassword(const std::string& account, const std::string& password) {
  if (account.empty()) return;  // another service signs in
  if (auto& login = the<LoginData>(); login.Account == account) login.Password = password;
  auto& store = the<Credentials>();
  store.load({LoginData::AccountKey}, &store, [account, password](const Credentials::Entries& saved) {
    auto name = saved.find(LoginData::AccountKey);
    if (name != saved.end() && name->second == account) the<Credentials>().save({{LoginData::PasswordKey, password}});
  });
}
struct NewPassword : Thing {  // the<NewPassword>(): the answer may come when the player is in the next scene
  std::string account, sent;  // somebody else may have signed in by then
  NewPassword() {
    NetworkManagerCSS::RegisterCallback(PASSWORD_CHANGE, this, [this](InPacket& p) {
      if (p.GetBool()) rememberPassword(account, sent);
    });
  }
};

struct UIAccountMgr : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<Text> ReferenceText;
  Need<UITab> PasswordTab, EmailTab, socialTab;
  Need<InputField> InputPassword, InputRePassword, InputEmail, InputReEmail;
  Need<Button> PasswordButton, EmailButton;
  std::vector<Ref<Button>> socialButtons;  // of the providers 1, 2 …, each with its mark, "linked"

  void onCreate() override {
    auto& defines = the<GameDefines>();
    InputPassword->limit = InputRePassword->limit = defines.PasswordLenghtMax;
    InputEmail->limit = InputReEmail->limit = defines.EmailLenghtMax;
    _password.Listen(PASSWORD_CHANGE, [this](InPacket& p) { HandleChange(p, 1381); });
    _email.Listen(EMAIL_CHANGE, [this](InPacket& p) { HandleChange(p, 1455); });
    _linked.Listen(GET_SOCIAL_NETWORKS, this, &UIAccountMgr::HandleGetSocialLinked);
    _link.Listen(ASSOCIATE_SOCIAL_NETWORK, this, &UIAccountMgr::HandleSocialUpdate);
    for (auto* request : {&_password, &_email, &_linked, &_link}) request->Shows(*_spinner);
    _password.Locks(*PasswordButton);
    _email.Locks(*EmailButton);
    the<FakeBrowser>().OnCompleteLoginAction.on(this, &UIAccountMgr::OnCompleteLogin);
    the<AccountEvents>().OnTabs.on(this, [this](bool on) {
      _displayState = on;
      ShowTabs();
    });
    the<AccountEvents>().OnSignedIn.on(this, [this](bool on) {
      if (!on) _window->Hide();
    });
    _window->OnStateChangeEvent.on(this, &UIAccountMgr::HandleWindowState);
  }

  void OnClickChangePassword() {
    const std::string &password = InputPassword->text, &again = InputRePassword->text;
    if (the<LoginData>().AccountID == 0 || !PasswordButton->interactable) return;
    if (password.empty() || again.empty()) return UIPopUpManager::Show(1381, 1384);
    if (password != again) return UIPopUpManager::Show(1381, 1385);
    the<NewPassword>().account = the<LoginData>().Account;
    the<NewPassword>().sent = password;
    SendChange(_password, PASSWORD_CHANGE, password, again);
  }
  void OnClickChangeEmail() {
    const std::string &typed = InputEmail->text, &again = InputReEmail->text, address = MailAddress(typed);
    if (the<LoginData>().AccountID == 0 || !EmailButton->interactable) return;
    if (typed.empty() || again.empty()) return UIPopUpManager::Show(1455, 1384);
    if (typed != again) return UIPopUpManager::Show(1455, 1456);
    if (address.empty()) return UIPopUpManager::Show(1455, 2439);
    SendChange(_email, EMAIL_CHANGE, address, address);
  }
  void OnClickLoginGoogle() { LoginSocialHandler::GoogleLogin(true); }
  void OnClickLoginFacebook() { LoginSocialHandler::FacebookLogin(true, true); }
  void OnClickLoginFacebookPH() { LoginSocialHandler::FacebookLogin(false, true); }
  void OnClickLoginApple() { LoginSocialHandler::AppleLogin(true); }

 private:
  void HandleWindowState(bool shown) {
    auto& login = the<LoginData>();
    if (!shown) return;
    if (login.AccountID == 0) return _window->Hide();
    for (auto* field : {&InputPassword, &InputRePassword, &InputEmail, &InputReEmail}) (*field)->set("");
    ReferenceText->set(str(TextManager::GetText(1535), ": ", login.AccountID));
    _linked.Ask(OutPacket(GET_SOCIAL_NETWORKS).AddString(login.JWT));
    ShowTabs();
  }
  void ShowTabs() {
    const std::pair<UITab*, bool> offers[] = {
        {PasswordTab.get(), _displayState}, {EmailTab.get(), _displayState}, {socialTab.get(), _socialTabState}};
    for (auto [tab, on] : offers) {
      if (!on) tab->clear();  // its page goes, too
      tab->object->setActive(on);
    }
    if (!_window->IsOpen()) return;
    for (auto* tab : {&PasswordTab, &EmailTab, &socialTab})
      if ((*tab)->isOn && (*tab)->object->active()) return;  // the player has turned to it
    if (_displayState || _socialTabState) (_displayState ? PasswordTab : socialTab)->Activate();
  }

  static void SendChange(Request& request, PacketCodeCSS code, const std::string& value, const std::string& again) {
    auto& login = the<LoginData>();
    request.Send(OutPacket(code).AddString(value).AddString(again).AddUInt32(login.AccountID).AddString(login.JWT));
  }
  void HandleChange(InPacket& p, i32 title) {
    if (p.GetBool()) _window->Hide();
    UIPopUpManager::Show(title, p.GetInt32());
  }

  void ShowLinked(u8 provider, bool linked) {
    size_t index = size_t(provider) - 1;
    if (index >= socialButtons.size()) return;
    socialButtons[index]->setInteractable(!linked);
    if (auto* mark = socialButtons[index]->object->find("linked")) mark->setActive(linked);
  }
  void HandleGetSocialLinked(InPacket& p) {
    u8 result = p.GetUInt8();
    if (result > 2) return;
    _socialTabState = result == 0;
    ShowTabs();
    if (result != 0) return;
    for (size_t i = 0; i < socialButtons.size(); ++i) ShowLinked(u8(i + 1), false);
    for (u8 provider : p.GetList(p.GetUInt8(), [](InPacket& e) { return e.GetUInt8(); })) ShowLinked(provider, true);
  }
  void OnCompleteLogin(LoginDataType type, const SocialData& data, bool accMgr) {
    if (!accMgr) return;  // the login form's
    _link.Send(
        OutPacket(ASSOCIATE_SOCIAL_NETWORK).AddString(the<LoginData>().JWT).AddUInt8(ProviderCode(type)).AddString(data.id));
  }
  void HandleSocialUpdate(InPacket& p) {
    u8 result = p.GetUInt8();
    if (result == 0) ShowLinked(p.GetUInt8(), true);
    if (result <= 1) UIPopUpManager::Show(2229, p.GetString());
    if (result == 2) _window->Hide();
  }

  Request _password{this}, _email{this}, _linked{this}, _link{this};
  bool _displayState = true, _socialTabState = false;
};
COMPONENT(UIAccountMgr, Component, _window, _spinner, ReferenceText, PasswordTab, EmailTab, socialTab, InputPassword,
          InputRePassword, InputEmail, InputReEmail, PasswordButton, EmailButton, socialButtons, OnClickChangePassword,
          OnClickChangeEmail, OnClickLoginGoogle, OnClickLoginFacebook, OnClickLoginFacebookPH, OnClickLoginApple)

// ---- the buttons that lead there, and to the end of the account ------------------------------------------------------
struct UiAccountButton : Component {
  Need<CanvasGroup> _canvasGroup;
  bool _initDisable = false;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::ACCOUNT_MANAGER_STATE, this, [this](InPacket& p) {
      the<AccountEvents>().OnTabs.raise(!p.GetBool());
      MyUtil::SetCanvasGroup(_canvasGroup.get(), true, false);
    });
    the<AccountEvents>().OnSignedIn.on(this, [this](bool on) { object->setActive(on); });
    if (_initDisable) object->setActive(false);
  }
};
COMPONENT(UiAccountButton, Component, _canvasGroup, _initDisable)

constexpr sv kDeletionNotice =
    "Your account will be deleted within 48 hours. if you think you made a mistake you can cancel your deletion within this time "
    "period by contacting support at ";

struct UiAccountButtonSocialDelete : Component {
  Need<CanvasGroup> _canvasGroup;

  void onFixedStep() override {
    bool shown = the<LoginData>().AccountID != 0 && the<LoginData>().IsAppleTest;
    MyUtil::SetCanvasGroup(_canvasGroup.get(), shown, false);
  }
  void OnClickEvent() {
    PopUpData d{.TypePopUp = PopUpData::FULL, .Title = 1457, .Source = Ref<SceneObject>(object)};
    d.Content = str(kDeletionNotice, the<NetworkSettings>().supportPage);
    d.OnAccept = [self = Ref<UiAccountButtonSocialDelete>(this)] { self->SendRequest(); };
    UIPopUpManager::Show(std::move(d));
  }

 private:
  void SendRequest() {
    auto& login = the<LoginData>();
    std::string address = the<NetworkSettings>().AccountDeletion();
    address += str("?m=", escapedForAddress(FakeBrowser::CreateUserMetadata()), "&a=", login.AccountID,
                   "&b=", escapedForAddress(login.SocialMetadata));
    the<Http>().get({.address = std::move(address), .wholeSeconds = 30}, this, [](HttpAnswer& answer) {
      if (!answer.ok()) UIPopUpManager::Show(1457, "The request could not be sent. Please try again.");
    });
  }
};
COMPONENT(UiAccountButtonSocialDelete, Component, _canvasGroup, OnClickEvent)
}  // namespace
