// The update screen: catalogue, the question before a download, all bundles, texts and tables, then the login scene.
#pragma once
#include "app/bundle_download.h"
#include "app/channels.h"
#include "ui/window.h"

class InPacket;

struct StartEvents {       // the<StartEvents>()
  Signal<> OnTablesReady;  // once: the managers may begin, the login scene follows
};

struct UICheckUpdate : AssetBundleDownloader {
  Ref<IntEventChannelSO> _loadSceneEvent;
  Ref<Text> _checkingText, GlobalDownloadText;
  Ref<NestedCanvas> CheckingCanvasGroup;
  Ref<SceneObject> DownloadCanvasGroup;
  Ref<Image> GlobalProgressBar;

  void HandleUpdates(InPacket&);
  void OnClickConfirmDownload(bool);
  void LoadDatabase();
  void onCreate() override;

 protected:
  void UpdateDownloadProgress() override;

 private:
  void HandleNewVersion(u32 version);
  void HandleCatalogue(InPacket&);
  Routine CheckLanguageBundle();
  Routine BeginDownloadC();
};
