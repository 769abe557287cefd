// The first component that runs: settings that hold for the whole run, the maker's logo, then the start event.
#pragma once
#include "app/channels.h"
#include "engine/ui/control.h"

struct InitScene : Component {
  Ref<VoidEventChannelSO> _updateInitEvent{kUpdateInit};
  Ref<Canvas> _logoQvCanvas;
  Ref<SceneObject> _logoQv;
  std::string _logoQvAudio;  // sound name
  f32 _logoSeconds = 7.1f;

  void onCreate() override;
  void onFirstFrame() override;

 private:
  Routine LogoQvAnimC();
};
struct DontDestroy : Component {  // its object survives scene changes
  void onCreate() override;
};
struct ServicesInit : Component {  // the same, but not in the Brightvale edition
  void onCreate() override;
};

void SetFrameRate(i32 option);  // of the setting FPS
