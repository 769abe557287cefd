// Two companions that fight with their owner, for the eye only.
#pragma once
#include "assets/object_pool.h"
#include "engine/core/math.h"

class InPacket;
struct Animator;
struct Renderer;
struct WorldUnit;

struct DarkRaven : Component {  // part of an item's model; circles above whoever wears it
  f32 FlyDistance = 3;          // above the owner
  f32 MaxDistance = 1, DisappearDistance = 10,
      SpawnDistance = 2;  // on the ground: it turns back; it is put beside the owner, so far
  i32 MovementRadius = 3;
  f32 MovementSpeed = 2, RotationSpeed = 2;

  void SetUnit(WorldUnit*);
  void Attack(WorldUnit* target);
  static void HandleAttack(InPacket&);
  void onFrame() override;

 private:
  void SetRandomPosition();
  Ref<WorldUnit> Unit;
  std::optional<Vec3> _goal;  // it flies there now
};

struct SkillReaper : Component {  // walks beside its owner and strikes as the owner does
  Need<Animator> AnimationPlayer;
  f32 MaxDistance = 3, TeleportDistance = 10;  // on the ground: it walks; it is at once beside the owner
  f32 DespawnTime = 2;
  Ref<SceneObject> SecondWeapon;  // shown in the third attack

  static void Appear(SceneObject*, WorldUnit*);  // becomes the unit's, if it is one
  void OnDisappear();
  void PlayAttack(i32 kind);
  void onLateFrame() override;

 private:
  void PlayAnimation(i32 state, bool ownersSpeed);
  void SetSecondaryWeapon(bool shown);
  void Sound(std::string clip) const;
  void PlaceEffect(sv name);
  Ref<WorldUnit> Unit;
  bool _isDisappearing = false;
};
