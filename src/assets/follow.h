// Keeps its object on another one, frame by frame, and sends it back to its pool when the other is gone or hidden.
#pragma once
#include "engine/core/object.h"

struct Follow : Component {
  Ref<SceneObject> ToFollow;
  bool AutoSet = false;  // the target was set beforehand and survives disabling
  bool Rotate = true;
  bool Following = false;

  void SetFollowing(SceneObject*);
  void onEnable() override;
  void onDisable() override;

 private:
  Routine UpdateC();
  RoutineHandle _routine;
};
