// Shapes that rays meet: of units for clicks, of props and the ground for aims. One that is on in this frame is met in this
// frame.
#pragma once
#include "engine/core/object.h"

struct Mesh;
class btCollisionShape;
struct Collider;

struct RayHit {
  Ref<Collider> collider;
  Vec3 point, normal;
  f32 distance = 0;
};

struct Collider : Component {
  Vec3 center;       // from the own object
  Signal<> onClick;  // pressed and released on it, seen by the main camera and with no interface in between

  std::optional<RayHit> meet(const Ray&, f32 far = 1000) const;  // of this one alone; none while it is off
  Box3 bounds() const;                                           // in the world
  void reshape();                                                // after a change of the fields below

  void onEnable() override;
  void onDisable() override;

 protected:
  virtual std::shared_ptr<btCollisionShape> shape() const { return {}; }
  virtual std::optional<RayHit> meetSurface(const Ray&, f32) const { return {}; }  // of those without such a shape

 private:
  friend class Colliders;
  struct Body;
  std::shared_ptr<Body> body_;
};

struct BoxCollider : Collider {
  Vec3 size{1, 1, 1};
  std::shared_ptr<btCollisionShape> shape() const override;
};
struct SphereCollider : Collider {
  f32 radius = 0.5f;
  std::shared_ptr<btCollisionShape> shape() const override;
};
struct CapsuleCollider : Collider {  // upright
  f32 radius = 0.5f, height = 2;     // over all
  std::shared_ptr<btCollisionShape> shape() const override;
};
struct MeshCollider : Collider {
  Ref<Mesh> mesh;
  std::shared_ptr<btCollisionShape> shape() const override;
};
struct TerrainCollider : Collider {  // the<GroundHeight>() over a rectangle that begins at the own object; met from above
  Vec2 size{256, 256};               // along x and z
  std::optional<RayHit> meetSurface(const Ray&, f32 far) const override;
};
