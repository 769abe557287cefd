// Small pieces that follow the design, the device or a channel.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"

struct VornColorSchemeElement : Component {  // the colour of an item text
  ENUM_IN_CLASS(Scheme, Common, Option, Error, Level, Excellent, Archangel, Disabled, PvP, Socket, ToolTip, Ancient)
  Scheme _scheme = Scheme::Common;
  void Apply();
  void onCreate() override { Apply(); }
};
struct PlatformContent : Component {  // only there on some devices: desktop 1, Android 2, iOS 4, web 8, editor 16
  i32 _platforms = 0;
  void onCreate() override;
};
struct UIPlatform : Component {
  f32 PC_Y = 0, Mobile_Y = 0;
  void onFirstFrame() override;
};
struct UIHide : Component {  // groups that are shown, and others that are hidden meanwhile
  std::vector<Ref<CanvasGroup>> _canvasGroups, _canvasHideGroups;
  Ref<BoolEventChannelSO> _stateEvent;
  void SetState(bool);
  void onEnable() override;
  void onDisable() override;
};
