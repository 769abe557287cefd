// What flies. Arrows keep the way they were shot; projectiles go to a place or after an object. Both come from pools and go back
// by themselves.
#pragma once
#include "combat/effects/aim.h"

struct Arrow : Component {
  f32 Duration = 2;   // seconds, at the most
  f32 Elevation = 1;  // above where it was shot
  f32 MoveSpeed = 14, DestroyDistance = 0.6f;
  bool Automatic = false;  // it moves by other means

  void Launch(WorldUnit* target, std::string floorHitEffect);  // the effect is left on the ground by those without a target
  void onDisable() override { stopRoutines(); }

 private:
  Routine FlyC();
  Ref<WorldUnit> _target;
  std::string _floorHitEffect;
};

struct Projectile : Component, AimedEffect {
  std::string TargetReachExplosion, TargetReachSound;  // an effect, a clip
  f32 Speed = 3, Distance = 0;                         // Distance: so near is there; 0: exactly
  bool KeepMoving = false;                             // straight on, once it was there
  bool LoolAtTarget = false;                           // else it stays level
  bool FollowTarget = false;
  Ref<SceneObject> Target;
  Vec3 TargetLocation;

  static bool RunAt(SceneObject*, SceneObject* target);  // false: it is none
  void Run();
  void Aim(const EffectAim&) override;  // and runs there
  void onDisable() override { stopRoutines(); }

 private:
  Vec3 AimPoint() const { return FollowTarget && Target ? Target->position() : TargetLocation; }
  Routine FlyC();
  bool _reachedTarget = false;
};
