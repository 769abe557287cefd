// A menu that goes at the next touch beside it, and with Escape.
#pragma once
#include "engine/core/object.h"

struct UIPassingMenu : Component {
  Ref<SceneObject> _area;  // touches there leave it open, too
  void onCreate() override;
  void onEnable() override;
  void onFrame() override;

 private:
  u64 _presses = 0;  // so far
};
