// The update screen: catalogue, the question before a download, all bundles, texts and tables, then the login scene.
// What is marked with DontDestroy in that scene (links, sound, settings) lives through all others. Once the tables are there,
// client/start.cpp lets the managers begin. A phone's store connects itself to app/store.h.
#pragma once
#include "app/bundle_download.h"
#include "app/channels.h"
#include "ui/window.h"

class InPacket;

struct StartEvents {       // the<StartEvents>()
  Signal<> OnTablesReady;  // once: the managers may begin, the login scene follows
};

struct UICheckUpdate : AssetBundleDownloader {
  Ref<IntEventChannelSO> _loadSceneEvent{kLoadScene};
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
