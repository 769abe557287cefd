// What one touches of a unit: one of three shapes. A click on it makes the unit the target; its top carries the name plate.
#pragma once
#include "engine/physics/collider.h"

struct ObjectBase;

struct WorldObjectCollider : Component {
  enum Shape : u8 { kCapsule, kSphere, kBox };

  Ref<ObjectBase> obj;  // none: that of its object, or of the one above
  Need<CapsuleCollider> capsule;
  Need<SphereCollider> sphere;
  Need<BoxCollider> box;
  Ref<::Collider> Collider;  // the one in use
  u8 ColliderType = kCapsule;
  f32 Height = 0;  // of its top in the world, as it was when it was last switched off

  void SetColliderType(u8);
  // Size: radius and height of a capsule, radius of a sphere; axis of a capsule: 0 x, 2 z, else upright. Other types change
  // nothing.
  void SetShape(u8 type, Vec3 center, Vec3 size, i32 axis = 1);
  void SetCollider();  // as the unit wants it: the local player's own cannot be clicked, nor what is no creature
  void UpdateCollider(bool on);
  void UpdateHeight();
  f32 GetHeight() const;
  f32 GetRadius() const;  // 1 for a box

  void onCreate() override;
  void onFirstFrame() override;

 private:
  ::Collider* ShapeOf(u8 type) const;
  void HandleClick();
};
