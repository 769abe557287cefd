// How the pieces of the HUD make room: for each other, and for what the world says between them.
#pragma once
#include "engine/ui/rect.h"

struct Renderer;

namespace HudRoom {
// How far something at this place of the canvas has to go to the right, or left below 0, to lie between the side columns.
f32 aside(const Box2&);
}  // namespace HudRoom

// On labels of the world: below pieces of the HUD all that is drawn in it is hidden, but for parts that have one of their own.
struct BelowHud : Component {
  f32 _width = 1;  // of the parts', when much of them is empty
  void onLateFrame() override;

 private:
  void Collect(SceneObject&);
  std::vector<Renderer*> _parts;  // of this frame
};

struct KeepAbove : Component {  // a piece goes up while others take its place
  std::vector<Ref<Rect>> _pieces;
  void onCreate() override;
  void onLateFrame() override;

 private:
  f32 _usual = 0;
};

struct KeepPlaces : Component {  // children in a row: one that appears takes the first free place, and nobody ever moves
  f32 _gap = 16;
  void onLateFrame() override;

 private:
  std::vector<Ref<SceneObject>> _places;  // none: free
};
