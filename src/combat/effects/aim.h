// What an effect flies to, or points at. Whoever loads it tells all its parts that want to know.
#pragma once
#include "engine/core/object.h"

struct WorldUnit;

struct EffectAim {
  Ref<SceneObject> Node;  // to be followed
  Vec3 Point;
  bool IsPoint = false;  // there is no node, and never was
  Ref<WorldUnit> Unit;   // that is meant, if any
  i32 Data = 0;          // of the attack
};

struct AimedEffect {
  virtual void Aim(const EffectAim&) = 0;

 protected:
  ~AimedEffect() = default;
};

SceneObject* MiddleOf(WorldUnit&);               // where effects meet it: its chest, if it has one
void AimEffect(SceneObject*, const EffectAim&);  // and everything below it; particles that home count too
