#include "units/object_collider.h"

#include "assets/scene_loader.h"
#include "events/castle_siege.h"
#include "ui/manager.h"
#include "units/object_base.h"
#include "units/viewport_manager.h"

COMPONENT(WorldObjectCollider, Component, obj, capsule, sphere, box)

static constexpr u8 kShapes[] = {WorldObjectCollider::kCapsule, WorldObjectCollider::kSphere, WorldObjectCollider::kBox};

void WorldObjectCollider::onCreate() {
  if (!obj) obj = object->above<ObjectBase>();
  for (u8 type : kShapes) ShapeOf(type)->onClick.on(this, &WorldObjectCollider::HandleClick);
  Collider = ShapeOf(ColliderType);
  if (SceneLoader::IsGameplay()) UpdateCollider(true);
}
void WorldObjectCollider::onFirstFrame() {
  if (obj && Collider->isEnabled()) SetCollider();  // who fell as he came into view has none any more
}

Collider* WorldObjectCollider::ShapeOf(u8 type) const {
  ::Collider* shapes[] = {capsule.get(), sphere.get(), box.get()};
  return type < std::size(shapes) ? shapes[type] : nullptr;
}
void WorldObjectCollider::SetColliderType(u8 type) {
  ColliderType = type;
  for (u8 t : kShapes) ShapeOf(t)->setEnabled(t == type);
  if (auto* shape = ShapeOf(type)) Collider = shape;
}
void WorldObjectCollider::SetShape(u8 type, Vec3 center, Vec3 size, i32 axis) {
  if (!ShapeOf(type)) return;
  auto sound = [](f32 v) { return v > 0.01f ? std::min(v, 100.f) : 0.01f; };  // the server's numbers; NaN too
  auto near = [](f32 v) { return std::abs(v) <= 100 ? v : 0; };
  switch (type) {
    case kCapsule: capsule->radius = sound(size.x), capsule->height = sound(size.y); break;
    case kSphere: sphere->radius = sound(size.x); break;
    default: box->size = {sound(size.x), sound(size.y), sound(size.z)};
  }
  SetColliderType(type);
  Quat turn = type != kCapsule ? Quat() : axis == 0 ? euler(0, 0, 90) : axis == 2 ? euler(0, 90, 0) : Quat();
  object->setLocalRotation(turn);
  Collider->center = turn.inverse() * Vec3{near(center.x), near(center.y), near(center.z)};
  Collider->reshape();
}

void WorldObjectCollider::SetCollider() { UpdateCollider(!obj->IsMe() && obj->Type != WorldObjectType::Misc); }
void WorldObjectCollider::UpdateCollider(bool on) {
  if (!Collider) return;
  if (!on) {
    UpdateHeight();
    for (u8 type : kShapes) ShapeOf(type)->setEnabled(false);
  }
  Collider->setEnabled(on);
}
void WorldObjectCollider::UpdateHeight() {
  if (Collider && Collider->isRunning()) Height = Collider->bounds().max.y;
}
f32 WorldObjectCollider::GetHeight() const { return Collider && Collider->isRunning() ? Collider->bounds().max.y : Height; }
f32 WorldObjectCollider::GetRadius() const {
  if (Collider == sphere.get()) return sphere->radius;
  return Collider == capsule.get() ? capsule->radius : 1;
}

void WorldObjectCollider::HandleClick() {
  if (!obj || !SceneLoader::IsGameplay() || !UIManager::IsAllowedToClickObject()) return;
  if (!obj->IsLive || obj->IsMe() || obj->Type == WorldObjectType::Object || obj->Type == WorldObjectType::Misc) return;
  if (!the<CastleSiege>().IsCrownAvailable(obj->ToCreature())) return;
  the<ViewportManager>().OnTouch.raise(obj->ID);
  ViewportManager::SetTarget(obj->ID);
  ViewportManager::IsManualTarget() = true;
  ViewportManager::ClickOnTarget(obj.get());
}
