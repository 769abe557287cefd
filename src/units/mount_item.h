// The model of a mount: where one sits on it, and its animations.
#pragma once
#include "engine/animation/animator.h"
#include "units/visual_effect.h"

ENUM(MountType, Common, Direwolf, Horse, Guardian, Fyrl)  // -1: none

struct MountItem : Component, VisualEffectCarrier {
  MountType _type = MountType::Common;
  Ref<Animator> _animator;
  Ref<SceneObject> SitBone;  // the rider's feet are there, as if standing
  Vec3 SitPosition;
  u16 ID = 0xFFFF;

  void LoadMount(u16 id) { ID = id; }
  void PlayAnimation(i32 state, f32 speed);
  void onEnable() override;
  void onDisable() override { RemoveVisualEffect(); }
};
