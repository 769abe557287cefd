// The help button of a window; it shows itself only for topics that the tables enable.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"

inline const ChannelName<IntEventChannelSO> kTutorialShow{"Help/TutorialShowEvent"};

struct UIHelp : Component {
  i32 _helpID = -1, _helpPartID = 0;
  Need<Button> _helpButton;
  Ref<IntEventChannelSO> _OnTutorialShow{kTutorialShow};
  void SetPartID(i32);  // the part of the window that is shown; 0: none has help
  void SendHelp();
  void onCreate() override;

 private:
  bool _state = false;
};
