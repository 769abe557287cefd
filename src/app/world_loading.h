// The screen while a world loads. The world manager raises these events, and waits while IsDownloading holds.
#pragma once
#include "engine/core/signal.h"

struct WorldLoadingEvents {  // the<WorldLoadingEvents>()
  Signal<bool> OnDisplayLoading;
  Signal<> OnBeginDownload;      // of the world that is entered; sets IsDownloading
  Signal<> OnUpdateLoadingStep;  // five of them
  Signal<const std::string&> OnUpdateLoadingText;
  bool IsDownloading = false;
};
