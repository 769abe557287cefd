#include "app/bundle_download.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "data/my_util.h"
#include "engine/bundle/cache.h"
#include "engine/core/log.h"

COMPONENT(AssetBundleDownloader, Component)

static bool staysOpen(const std::string& name) {  // other worlds wait in the cache until the player goes there
  return name.find("world") == name.npos || name == AssetBundleID::WORLD || name == AssetBundleID::CURRENT_WORLD() ||
         name == AssetBundleID::CURRENT_CLASSIC_WORLD();
}

// Without its words, or the map that is entered, there is no game: one waits for them.
static bool isNeeded(const std::string& name, bool isEntered) {
  return name == AssetBundleID::DB ||
         (isEntered && (name == AssetBundleID::CURRENT_WORLD() || name == AssetBundleID::CURRENT_CLASSIC_WORLD()));
}

Routine AssetBundleDownloader::LoadAssetBundle(std::string name, bool singleBundle) {
  constexpr f64 kPause = 2;
  constexpr int kMostRetries = 2;  // then what has no use is given up; errors count, too, but always get another try
  auto* entry = AssetBundleManager::GetAssetBundleData(name);
  if (!entry) co_return;
  if (entry->URL.empty() || (AssetManager::GetAssetBundle(name) && !entry->IsUpdateRequired)) {  // what is used stays open
    AssetBundleLoaded(name);
    co_return;
  }
  bool isTold = singleBundle || entry->IsUpdateRequired;  // others open beside it: the line is about one bundle
  if (singleBundle) {
    _currentDownloadSize = _downloadedBytes = 0;
    _currentDownloadPercent = 0;
    _totalDownloadSize = entry->Size;
  }
  AssetManager::UnloadAssetBundle(name, true);

  bool wasUnusable = false;
  for (int retries = 0;;) {
    if (entry->IsUpdateRequired) InitDownloadProgress();
    auto request = the<BundleCache>().request(entry->URL, name, entry->Hash, entry->VersionSize);
    while (!request->done) {
      if (request->received() > 0 && !wasUnusable) _unanswered = 0;
      if ((!isTold || !entry->IsUpdateRequired) && request->received() > 0) {  // its copy was damaged
        if (!std::exchange(isTold, true)) _totalDownloadSize += entry->Size;
        entry->IsUpdateRequired = true;
        InitDownloadProgress();
      }
      if (isTold) {
        _currentDownloadBundle = name;
        _downloadedBytes = _currentDownloadSize + request->received();
        _currentDownloadPercent = _totalDownloadSize ? std::min(f32(f64(_downloadedBytes) / f64(_totalDownloadSize)), 1.f) : 1;
        UpdateDownloadProgress();
      }
      co_await nextFrame();
      entry = AssetBundleManager::GetAssetBundleData(name);  // the catalogue may have changed meanwhile
      if (!entry) co_return;
    }
    bool network = request->end == BundleRequest::End::ConnectionError || request->end == BundleRequest::End::ProtocolError;
    if (request->bundle || (network && request->received() > 0)) _unanswered = 0;
    else if (++_unanswered > 1) UpdateDownloadProgress();
    if (request->bundle) {
      entry->IsUpdateRequired = false;
      if (isTold) _currentDownloadSize += request->received();
      if (staysOpen(name) && !AssetManager::GetAssetBundle(name)) AssetManager::AddAssetBundle(name, request->bundle);
      break;
    }
    log(Log::Warning, "LoadAssetBundle : ", request->error, " - ", entry->URL, " - ", name, " - error");
    entry->IsUpdateRequired = true;  // a copy that could not be opened is gone
    wasUnusable |= !network;
    const bool isHopeless = retries++ >= kMostRetries && !network;
    if (isHopeless && !isNeeded(name, singleBundle)) {  // known, but without content; the next start fetches it again
      AssetManager::AddAssetBundle(name, nullptr);
      break;
    }
    _hasWaited |= isHopeless;
    request.reset();
    co_await seconds(kPause);
    entry = AssetBundleManager::GetAssetBundleData(name);
    if (!entry) co_return;
  }
  AssetBundleLoaded(name);
}

std::string AssetBundleDownloader::ProgressText(i32 textId, sv otherwise) const {
  if (_unanswered > 1) return TextManager::GetText(204201, "The server doesn't answer. Trying again …");
  return MyUtil::BuildString(TextManager::GetText(textId, otherwise), _currentDownloadBundle,
                             MyUtil::FormatByteSize(_downloadedBytes), MyUtil::FormatByteSize(_totalDownloadSize),
                             _currentDownloadPercent);
}
