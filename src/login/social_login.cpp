#include "login/social_login.h"

#include "assets/app_helper.h"
#include "assets/build_settings.h"
#include "assets/json.h"
#include "assets/scene_loader.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "engine/core/encode.h"
#include "engine/core/log.h"
#include "engine/platform/app_links.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/plain_text.h"
#include "net/logger.h"
#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "ui/popup.h"

COMPONENT(DeepLinks, Component)

namespace {
struct Provider {
  sv name;
  LoginDataType type;
  u8 code;
};
constexpr Provider kProviders[] = {{"google", LoginDataType::Google, 1},
                                   {"apple", LoginDataType::Apple, 2},
                                   {"facebook", LoginDataType::Facebook, 3},
                                   {"facebook_ph", LoginDataType::FacebookPH, 4}};

struct DeviceFacts {  // read by the account service under these names
  std::string Ver, BuildType, Platform, UUID, DeviceName, DeviceModel, DeviceType, Language, Scheme;
};
RECORD(DeviceFacts, Ver, BuildType, Platform, UUID, DeviceName, DeviceModel, DeviceType, Language, Scheme)
}  // namespace

LoginDataType ProviderNamed(sv name) {
  for (auto& p : kProviders)
    if (p.name == name) return p.type;
  return LoginDataType::Empty;
}
u8 ProviderCode(LoginDataType type) {
  for (auto& p : kProviders)
    if (p.type == type) return p.code;
  return 0;
}

std::string FakeBrowser::CreateUserMetadata() {
  auto& text = the<FakeBrowser>().Metadata;
  if (!text.empty()) return text;
  using EngineExtensions::SanitizeIsLetterOrDigit;
  auto& device = the<Device>();
  DeviceFacts facts{str(Settings::Version),
                    std::string(AppHelper::GetBuildType()),
                    std::string(AppHelper::GetPlatform()),
                    device.identifier,
                    SanitizeIsLetterOrDigit(device.name),
                    SanitizeIsLetterOrDigit(device.model),
                    device.kind,
                    the<LanguageManager>().CurrentSystemLanguage,
                    std::string(AppLinks::kScheme)};
  return text = base64(ToJson(facts));
}

void FakeBrowser::InitSocial(sv provider, bool accMgr) {
  auto& login = the<LoginData>();
  the<FakeBrowser>()._page = {std::string(provider), accMgr, login.AccountID};
  if (!accMgr) the<Preferences>().set(kOpenedAt, str(std::time(nullptr))), the<Preferences>().save();
  std::string address = the<NetworkSettings>().LoginPage() + "?";
  if (!login.IsAppleTest) address += str("s=", provider, "&");
  the<UrlOpener>()(address + str("m=", escapedForAddress(CreateUserMetadata()), "&a=", accMgr ? "True" : "False"));
}

// Nobody is signed in, and no service is added, but as the answer to a page that was opened for it: anybody can send links.
bool FakeBrowser::Expects(sv provider, bool accMgr) {
  auto& login = the<LoginData>();
  bool expected = _page && _page->accMgr == accMgr && (_page->provider == provider || login.IsAppleTest) &&
                  (!accMgr || _page->account == login.AccountID);
  if (expected) _page.reset();
  return expected;
}

bool FakeBrowser::MayHaveOpened() {
  constexpr i64 kLongest = 600;  // seconds that signing in there may take
  i64 opened = 0;
  const bool known = parse(the<Preferences>().text(kOpenedAt), opened);
  const i64 since = std::time(nullptr) - opened;
  return known && since >= 0 && since <= kLongest;
}

std::string FakeBrowser::DecodeBase(sv text) {
  std::string clean;
  for (char c : text.substr(0, text.find_last_not_of("#_=") + 1))
    if (c != '#' && c != '_') clean += c == ' ' ? '+' : c;
  clean.append((4 - clean.size() % 4) % 4, '=');
  std::string decoded = fromBase64(clean);
  if (decoded.empty()) throw std::runtime_error("the answer of the login page is no Base64");
  return decoded;
}

// ---- links

static void HandleAdvertisement(InPacket& p) {
  auto& result = the<LoginData>().MetricResult.emplace();
  result.status = p.GetBool();
  result.open_shop = p.GetBool();
  result.coupon = p.GetString();
}

void DeepLinks::onCreate() {
  the<Scenes>().keep(object);
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::DEEPLINK_METRICS_LOGIN, this, HandleAdvertisement);
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::DEEPLINK_METRICS_REFERRER, this, HandleAdvertisement);
  the<AppLinks>().on(this, &DeepLinks::Instance_LinkActivated);
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene == SceneLoader::kLogin && _early) later(&DeepLinks::Ask, 0.1);  // once its windows stand
  });
}
void DeepLinks::Instance_LinkActivated(const std::string& link) {
  if (link.find("login") == link.npos) return OutPacket(PacketCodeCSS::DEEPLINK_METRICS_LOGIN).AddString(link).SendCSS();
  try {
    HandleLogin(link);
  } catch (const std::exception&) { Logger::LogException("DeepLinks", true); }
}
void DeepLinks::Ask() {
  auto [provider, data] = *std::exchange(_early, {});
  std::string who = data.email.empty() ? provider : data.email;
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = 39,
                        .Content = MyUtil::BuildString(204200, asPlain(who)),
                        .Accept = 98,
                        .Cancel = 99,
                        .OnAccept = [type = ProviderNamed(provider), data] {
                          the<LoginData>().SocialMetadata = data.meta;
                          the<FakeBrowser>().OnCompleteLoginAction.raise(type, data, false);
                        }});
}
void DeepLinks::HandleLogin(const std::string& link) {
  auto query = queryOf(link);
  for (auto name : {"callback", "error", "status", "provider", "accMgr"})
    if (!query.contains(name)) throw std::runtime_error(str("a login link without ", name));
  if (query["status"] != "1") return;
  auto data = FromJson<SocialData>(FakeBrowser::DecodeBase(query["callback"]));
  bool accMgr = query["accMgr"] != "False";
  auto& browser = the<FakeBrowser>();
  if (!browser.Expects(query["provider"], accMgr)) {
    // The system may have ended the program while the page was open: then the player is asked, as soon as there is a login.
    if (SceneLoader::IsUpdate() && !accMgr && FakeBrowser::MayHaveOpened()) return void(_early = {query["provider"], data});
    return log(Log::Warning, "a login link that nobody asked for was dropped");
  }
  the<LoginData>().SocialMetadata = data.meta;
  browser.OnCompleteLoginAction.raise(ProviderNamed(query["provider"]), data, accMgr);
}
