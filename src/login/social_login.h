// Signing in with an account of another service. The system's browser opens the account service's login page, which comes back
// with a link of the program's own scheme. Any other link of that scheme is reported to the connect server.
#pragma once
#include "engine/core/fields.h"
#include "engine/core/object.h"

class InPacket;

enum class LoginDataType : u8 { Empty, Facebook, Google, Apple, FacebookPH };
LoginDataType ProviderNamed(sv);
u8 ProviderCode(LoginDataType);  // as both servers count them; 0 for none

struct SocialData {  // what the page brings back
  bool status = false;
  std::string provider, id, email, error, meta, schema;
};
RECORD(SocialData, status, provider, id, email, error, meta, schema)

class FakeBrowser : public Thing {  // the<FakeBrowser>()
 public:
  static std::string CreateUserMetadata();  // facts about this device, made once
  static void InitSocial(sv provider, bool accMgr);
  static std::string DecodeBase(sv);                   // throws
  static constexpr sv kOpenedAt = "SignInPageOpened";  // stored: seconds since 1970

  // accMgr: to be added to the account that is signed in, else to sign in with it
  Signal<LoginDataType, const SocialData&, bool> OnCompleteLoginAction;

 private:
  friend class DeepLinks;
  bool Expects(sv provider, bool accMgr);  // true once for each page
  static bool MayHaveOpened();             // a page to sign in with, before the system ended the program
  std::string Metadata;
  struct Page {
    std::string provider;
    bool accMgr;
    u32 account;  // that gets the service
  };
  std::optional<Page> _page;  // that was opened last, until its answer
};

struct LoginSocialHandler {
  static void GoogleLogin(bool useAccMgr) { FakeBrowser::InitSocial("google", useAccMgr); }
  static void AppleLogin(bool useAccMgr) { FakeBrowser::InitSocial("apple", useAccMgr); }
  static void FacebookLogin(bool global, bool useAccMgr) {
    FakeBrowser::InitSocial(global ? "facebook" : "facebook_ph", useAccMgr);
  }
};

class DeepLinks : public Component {  // outlives scenes
 public:
  void onCreate() override;

 private:
  void Instance_LinkActivated(const std::string& link);
  void HandleLogin(const std::string& link);
  void Ask();
  std::optional<std::pair<std::string, SocialData>> _early;  // provider and answer of a link that has started the program
};
