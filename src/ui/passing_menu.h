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
  f64 _since = 0;
  Ref<SceneObject> _cause;  // what has brought it up, if a press has
};
