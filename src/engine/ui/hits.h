// Who takes a pointer: what lies on top of a place, and who lay there a moment ago.
#pragma once
#include "engine/core/life.h"
#include "engine/ui/rect.h"

struct HitFilter;

SceneObject* hitAt(Vec2 units);                     // topmost element there that takes pointers, or none
SceneObject* handlerOf(SceneObject*, u32 handles);  // nearest at or above that handles one of these (PointerTarget::Handles)

class Surroundings {  // of a place, as they were when this was made
 public:
  Surroundings(Vec2 at, f32 reach);
  bool offered(Vec2 at, SceneObject* hit) const;  // a press on this, or on the world, was possible there then

 private:
  struct Spot {  // an element that took pointers
    Affine2 toLocal;
    Box2 box, seen;        // its own, and what its masks left of it on the canvas
    Ref<HitFilter> shape;  // none: the box
    Ref<SceneObject> element, control;
    Ref<SceneObject> taker;  // who would have been pressed; none: it only covered what lies below
    SpawnMark life;
    bool solid;  // else pointers went through, as through a button that is off
    bool holds(Vec2 at) const;
  };
  struct Around;
  std::vector<Spot> spots_;  // those on top last
};
