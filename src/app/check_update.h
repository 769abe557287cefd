// The update screen: catalogue, the question before a download, all bundles, texts and tables, then the login scene.
#pragma once
#include "app/bundle_download.h"
#include "app/channels.h"
#include "ui/window.h"

class InPacket;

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

struct InAppUpdate : Component {  // the store's own update goes first; every way out asks for the catalogue
  void onCreate() override;

 private:
  void InitializeCheck(InPacket&);
  Routine CheckForUpdate();
  void EndUpdate();
};
struct UpdateStore {  // the<UpdateStore>(): stores without such a service find no update
  ENUM_IN_CLASS(Availability, Unknown, None, Available, InProgress)
  std::function<Availability()> query;             // none: there is no store
  std::function<std::shared_ptr<Operation>()> run;  // the store's own screens
};
