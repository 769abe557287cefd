// Fetches one bundle of the catalogue through the cache: the base of every screen that downloads.
#pragma once
#include "engine/ui/control.h"

struct AssetBundleDownloader : Component {
  // Retries without end; what the game can do without is given up when the third try, or a later one, brings nothing of use.
  Routine LoadAssetBundle(std::string name, bool singleBundle);

 protected:
  virtual void InitDownloadProgress() {}    // before each request for something that is not cached
  virtual void UpdateDownloadProgress() {}  // every frame while it runs
  virtual void AssetBundleLoaded(const std::string& name) { (void)name; }
  // Bundle, bytes so far, bytes in all, share; or that nothing comes.
  std::string ProgressText(i32 textId, sv otherwise) const;

  u64 _totalDownloadSize = 0, _currentDownloadSize = 0, _downloadedBytes = 0;
  std::string _currentDownloadBundle;
  f32 _currentDownloadPercent = 0;
  bool _hasWaited = false;  // for something needed, of which only unusable copies came: other things were given up meanwhile

 private:
  int _unanswered = 0;  // requests in a row that brought nothing of use
};
