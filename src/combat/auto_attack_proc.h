// Walks the local player to what is out of reach and acts there; while hunting by itself, also decides what to do next.
#pragma once
#include "assets/singleton.h"

struct AI_Rest;

struct AutoAttackProc : Singleton<AutoAttackProc> {
  Ref<SceneObject> FollowingTarget;  // none: it walks nowhere

  void BeingFollowTarget(u32 unit, SceneObject*, f32 reach, bool skill);
  void BeingFollowMiningArea(u16 area, SceneObject*, f32 reach, bool skill);
  void BeingFollowItem(u32 item, SceneObject*);
  void BeingFollowNPC(u32 unit, SceneObject*, f32 reach);
  void BeingFollowRest(AI_Rest*, SceneObject*, f32 reach, bool skill);
};
