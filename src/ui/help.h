// The help buttons of windows. They show themselves only for topics that the tables enable.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"

inline const ChannelName<IntEventChannelSO> kTutorialShow{"Help/TutorialShowEvent"};

void AskForHelp(i32 topic, i32 part);  // the help window shows the answer

struct UIHelpButton : Component {  // of a window that is one topic
  i32 ID = -1;
  void OnClick() { AskForHelp(ID, 0); }
  void onCreate() override;
};

struct UIHelp : Component {  // of a window whose pages have help of their own
  i32 _helpID = -1, _helpPartID = 0;
  Need<Button> _helpButton;
  Ref<IntEventChannelSO> _OnTutorialShow{kTutorialShow};
  void SetPartID(i32);  // the part of the window that is shown; 0: none has help
  void SendHelp();
  void onCreate() override;
};
