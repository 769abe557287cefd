// How the pieces of the HUD make room: for each other, and for what the world says between them.
#pragma once
#include "engine/ui/rect.h"

namespace HudRoom {
// How far something at this place of the canvas has to go to the right, or left below 0, to lie between the side columns.
f32 aside(const Box2&);
}  // namespace HudRoom

struct KeepAbove : Component {  // a piece goes up while others take its place
  std::vector<Ref<Rect>> _pieces;
  void onCreate() override;
  void onLateFrame() override;

 private:
  f32 _usual = 0;
};

struct NewestLast : Component {  // a child that appears stands behind those that are there: they keep their places
  void onLateFrame() override;

 private:
  std::vector<Ref<SceneObject>> _shown;
};
