// A menu that goes at the next touch beside it, and with Escape.
#pragma once
#include "engine/core/object.h"

struct UIPassingMenu : Component {
  Ref<SceneObject> _area;  // touches there leave it open, too
  void onCreate() override;
  void onEnable() override { _pressed = true; }  // by the touch that opened it
  void onFrame() override;

 private:
  bool _pressed = false;
};
