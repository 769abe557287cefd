#include "app/world_loading.h"

#include "app/bundle_download.h"
#include "assets/app_helper.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/build_settings.h"
#include "ui/kit_controls.h"
#include "ui/tab.h"
#include "ui/world_cover.h"

namespace {
struct WorldLoading : AssetBundleDownloader {
  Need<Canvas> _canvas;
  Need<CanvasGroup> LoadingCanvasGroup, DownloadCanvasGroup;
  Need<::Text> Text, DownloadText;
  Need<UI::UIProgressBar> UIProgressBar, DownloadProgressBar;

  void onCreate() override {
    auto& e = the<WorldLoadingEvents>();
    e.OnDisplayLoading.on(this, &WorldLoading::Display);
    e.OnUpdateLoadingStep.on(this, [this] { UIProgressBar->AddFill(); });
    e.OnUpdateLoadingText.on(this, [this](const std::string& s) { Text->set(s); });
    e.OnBeginDownload.on(this, [this] {
      the<WorldLoadingEvents>().IsDownloading = true;
      _download.stop();  // of a world that the player has left again
      _download = start(CheckWorldBundleC());
    });
    ShowDownload(false);
  }
  void onDestroy() override {  // nobody would clear them any more
    the<WorldLoadingEvents>().IsDownloading = the<WorldCover>().IsUp = false;
  }

 protected:
  void InitDownloadProgress() override {
    ShowDownload(true);
    UpdateDownloadProgress();
  }
  void UpdateDownloadProgress() override {
    DownloadText->set(ProgressText(1336, "{0}: {1} / {2}"));
    DownloadProgressBar->SetFillAmount(_currentDownloadPercent);
  }

 private:
  void Display(bool show) {
    the<WorldCover>().IsUp = show;
    _canvas->setEnabled(show);
    if (!show) return;
    UIProgressBar->SetSteps(5);
    UIProgressBar->SetCurrentStep(0);
    Text->set("");
    ShowDownload(false);  // until there is something to fetch
  }
  void ShowDownload(bool on) {
    MyUtil::SetCanvasGroup(DownloadCanvasGroup.get(), on, false);
    MyUtil::SetCanvasGroup(LoadingCanvasGroup.get(), !on, false);
  }
  Routine CheckWorldBundleC() {
    if (IsBrightvale()) co_await LoadAssetBundle(AssetBundleID::CURRENT_CLASSIC_WORLD(), true);
    if (!AssetManager::HasAssetBundle(AssetBundleID::CURRENT_CLASSIC_WORLD()))
      co_await LoadAssetBundle(AssetBundleID::CURRENT_WORLD(), true);
    AppHelper::Flush();
    ShowDownload(false);
    the<WorldLoadingEvents>().IsDownloading = false;
  }
  RoutineHandle _download;
};
COMPONENT(WorldLoading, AssetBundleDownloader, _canvas, LoadingCanvasGroup, DownloadCanvasGroup, Text, DownloadText,
          UIProgressBar, DownloadProgressBar)
}  // namespace
