#include "app/check_update.h"

#include <random>

#include "assets/app_helper.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "assets/build_settings.h"
#include "data/database.h"
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/packet.h"
#include "ui/popup.h"

COMPONENT(UICheckUpdate, AssetBundleDownloader, _loadSceneEvent, _checkingText, GlobalDownloadText, CheckingCanvasGroup,
          DownloadCanvasGroup, GlobalProgressBar)

namespace {
struct UpdateRun {  // the<UpdateRun>(): the link may drop and come back, the work is done once
  bool asked = false, begun = false, loaded = false;
};
constexpr i32 kConfirmation = 1333;  // also the dialog's instance id
}  // namespace

void UICheckUpdate::onCreate() {
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::UPDATE_BUNDLES, this, &UICheckUpdate::HandleUpdates);
  NetworkManagerCSS::Get().OnDisconnect.on(this, [] { NetworkManagerCSS::StartConnection(); });
  start(CheckLanguageBundle());
}
Routine UICheckUpdate::CheckLanguageBundle() {
  LanguageManager::AddLanguage("english");
  if (Settings::IsUpdate) {
    co_await LoadAssetBundle(std::string(AssetBundleID::DB), true);
    co_await LoadAssetBundle(AssetBundleID::DB_LANG(), true);
  }
  if (the<UpdateRun>().loaded) co_return;
  LanguageManager::LoadDatabase(true);
}

void UICheckUpdate::HandleUpdates(InPacket& p) {
  auto& link = NetworkManagerCSS::Get();
  link.IsUpdate = false;
  if (_checkingText) _checkingText->set(TextManager::GetText(1931, "Fetching updates"));
  u8 kind = p.GetUInt8();
  if (kind == 2) {
    link.IsUpdate = true;
    NetworkManagerCSS::SetTest();
  } else if (kind == 1) {
    HandleNewVersion(p.GetUInt32());
  } else {
    HandleCatalogue(p);
  }
}
void UICheckUpdate::HandleNewVersion(u32 version) {
  PopUpData d = PopUpData::Simple(
      TextManager::GetText(2418, "Game update information"),
      MyUtil::BuildString(TextManager::GetText(2419, "Version {0} is now available.<br>Please check the game store."), version));
  d.Accept = TextManager::GetText(424, "OK");
  d.OnAccept = d.OnCancel = AppHelper::Quit;
  UIPopUpManager::Show(std::move(d));
}

void UICheckUpdate::HandleCatalogue(InPacket& p) {
  std::string base = p.GetString();
  auto listed = p.GetList(p.GetInt32(), [](InPacket& e) {
    BundleData d;
    d.Name = e.GetString();
    d.Size = e.GetUInt32();
    d.Hash = e.GetString();
    return d;
  });
  std::map<std::string, BundleData> kept;
  for (auto& d : listed)
    if (AssetBundleID::IsValidBundle(d.Name) && !kept.emplace(d.Name, d).second)
      throw std::runtime_error(str("bundle ", d.Name, " is listed twice"));
  if (IsBrightvale())
    for (auto i = kept.begin(); i != kept.end();) {  // its own worlds stand for the others
      std::string own = i->first;
      ++i;
      if (!own.starts_with("world") || !own.ends_with("_c")) continue;
      for (size_t at; (at = own.find("_c")) != own.npos;) own.erase(at, 2);
      if (auto other = kept.find(own); other != kept.end()) i = other == i ? kept.erase(other) : (kept.erase(other), i);
    }
  the<LoginData>().IsAppleTest = p.GetBool();
  the<LoginData>().UseReferrerId = p.GetBool();
  the<LoginData>().UseAccountRegisterCaptcha = p.GetBool();
  the<LoginData>().DisableSocialLogin = p.GetBool();
  std::vector<BundleData> list;
  for (auto& [name, d] : kept) list.push_back(d);
  AssetBundleManager::LoadData(base, list);

  auto& run = the<UpdateRun>();
  if (run.begun || run.asked) return;  // the registry is fresh, the work goes on
  _totalDownloadSize = 0;
  for (auto& [name, e] : AssetBundleManager::GetAssetBundleList()) {
    LanguageManager::AddLanguageFromBundle(name);
    if (e.IsUpdateRequired) _totalDownloadSize += e.Size;
  }
  if (_totalDownloadSize == 0) return OnClickConfirmDownload(true);
  run.asked = true;
  if (CheckingCanvasGroup) CheckingCanvasGroup->SetEnabled(false);
  PopUpData d{
      .TypePopUp = PopUpData::FULL, .Title = TextManager::GetText(1854, "Confirmation required"), .InstanceId = kConfirmation};
  d.Content = MyUtil::BuildString(
      TextManager::GetText(1333,
                           "You are about to download {0} of data.<br><br>It is possible that an additional low amount of "
                           "data has to be downloaded during the game.<br><br><br><br>Do you want to continue?"),
      MyUtil::FormatByteSize(_totalDownloadSize));
  d.Accept = TextManager::GetText(763, "Yes");
  d.Cancel = TextManager::GetText(762, "No");
  d.OnAccept = [self = Ref<UICheckUpdate>(this)] { self->OnClickConfirmDownload(true); };
  d.OnCancel = [self = Ref<UICheckUpdate>(this)] { self->OnClickConfirmDownload(false); };
  UIPopUpManager::Show(std::move(d));
}
void UICheckUpdate::OnClickConfirmDownload(bool yes) {
  if (!yes) return AppHelper::Quit();
  if (std::exchange(the<UpdateRun>().begun, true)) return;
  start(BeginDownloadC());
}

Routine UICheckUpdate::BeginDownloadC() {
  if (DownloadCanvasGroup) DownloadCanvasGroup->setActive(_totalDownloadSize > 0);
  std::vector<std::string> names;
  for (auto& [name, e] : AssetBundleManager::GetAssetBundleList()) names.push_back(name);
  std::shuffle(names.begin(), names.end(), std::mt19937(std::random_device()()));
  std::vector<RoutineHandle> cached;  // all at once; what has to be downloaded comes one by one
  for (auto& name : names) {
    if (!Settings::IsUpdate && (name.find("world") == name.npos || name == AssetBundleID::WORLD)) continue;
    auto* entry = AssetBundleManager::GetAssetBundleData(name);
    if (entry && !entry->IsUpdateRequired) cached.push_back(start(LoadAssetBundle(name, false)));
    else co_await LoadAssetBundle(name, false);
  }
  for (auto& opening : cached) co_await opening;
  for (auto& name : names)
    if (_hasWaited && AssetManager::HasAssetBundle(name) && !AssetManager::GetAssetBundle(name))
      co_await LoadAssetBundle(name, false);
  if (DownloadCanvasGroup) DownloadCanvasGroup->setActive(false);
  if (CheckingCanvasGroup) CheckingCanvasGroup->SetEnabled(true);
  LoadDatabase();
}
void UICheckUpdate::UpdateDownloadProgress() {
  if (DownloadCanvasGroup) DownloadCanvasGroup->setActive(true);  // also when only a damaged copy is fetched again
  if (GlobalDownloadText) GlobalDownloadText->set(ProgressText(1337, "Downloading resources {0} {1} of {2} ({3:P1})"));
  if (GlobalProgressBar) GlobalProgressBar->setFill(_currentDownloadPercent);
}

void UICheckUpdate::LoadDatabase() {
  if (std::exchange(the<UpdateRun>().loaded, true)) return;
  LanguageManager::LoadDatabase(true);
  LanguageManager::LoadLanguageName();
  LanguageManager::FinishLoading();
  DatabaseManager::Load();
  the<StartEvents>().OnTablesReady.raise();
  if (_loadSceneEvent) _loadSceneEvent->RaiseEvent(1);
}
