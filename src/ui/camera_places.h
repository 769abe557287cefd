// Elements that stand where a camera looks, or are as wide as its picture.
#pragma once
#include "engine/render/camera.h"
#include "engine/ui/rect.h"

struct UICanvasAnchorToCamera : Component {  // on the far plane; elements of a canvas stand where that is seen
  Ref<Camera> m_Camera;
  f32 m_Vertical = 0, m_Horizontal = 0;  // of the picture, from the lower left
  Ref<SceneObject> m_RectTransform;
  void onLateFrame() override;
};
struct UICanvasAspectResize : Component {  // as wide as its height asks for
  Ref<Camera> m_Camera;
  Ref<SceneObject> m_RectTransform;
  void onLateFrame() override;
};
