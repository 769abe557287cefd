// Small components of which effects and models are made.
#pragma once
#include "engine/render/renderer.h"

struct Fade : Component {  // away, and then the object is destroyed
  Need<SceneObject> Template;
  Ref<Renderer> TemplateRenderer;  // none: that of the template
  f32 StartingAlpha = 1, MinAlpha = 0, WaitSeconds = 0.1f;
  bool FadeEnabled = false;

  void onFirstFrame() override;
  Routine FadeAll();
  Routine FadeOut();

 private:
  void SetAlpha(f32);
};

struct OnObjectDestroyData {
  std::string Point;  // on the model, a bone or an object; none: where the component is
  i32 Id = 0;
};
RECORD(OnObjectDestroyData, Point, Id)
struct OnObjectDestroy : Component {  // what is to be seen when a creature dies
  std::vector<OnObjectDestroyData> Data;
  void OnDestroyObject();
};

struct LookAtCamera : Component {
  void onLateFrame() override;
};
struct Rotator : Component {
  f32 Speed = 0;  // degrees a second, round its own z
  void onFrame() override;
};
