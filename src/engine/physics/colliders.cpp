#include "engine/physics/colliders.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer.h"

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletCollision/CollisionShapes/btCollisionShape.h>

struct Collider::Body {
  std::shared_ptr<btCollisionShape> shape;
  btCollisionObject object;
  Mat4 place;        // of the owner when it was looked at
  size_t index = 0;  // among those that are on
};
static btDefaultCollisionConstructionInfo forRaysAlone() {  // nothing ever touches anything: no room for it
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 1;
  return info;
}
struct Colliders::World {
  btDefaultCollisionConfiguration configuration{forRaysAlone()};
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btCollisionWorld world{&dispatcher, &broadphase, &configuration};
};

namespace {
btVector3 vector(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 vector(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

void put(const Collider& c, btCollisionObject& body) {
  Vec3 scale = c.object->scale();
  Quat turn = c.object->rotation();
  body.getCollisionShape()->setLocalScaling({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  body.setWorldTransform(btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), vector(c.object->world().point(c.center))));
}

struct Found : btCollisionWorld::RayResultCallback {
  u32 layers = ~0u;
  bool needsCollision(btBroadphaseProxy* p) const override {
    return layers >> (owner(static_cast<btCollisionObject*>(p->m_clientObject)).object->layer & 31) & 1;
  }
  static Collider& owner(const btCollisionObject* o) { return *static_cast<Collider*>(o->getUserPointer()); }
  static Vec3 normal(const btCollisionWorld::LocalRayResult& r, bool inWorld) {
    return vector(inWorld ? r.m_hitNormalLocal : r.m_collisionObject->getWorldTransform().getBasis() * r.m_hitNormalLocal);
  }
};
struct Nearest : Found {
  Collider* collider = nullptr;
  Vec3 faces;
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& r, bool inWorld) override {
    collider = &owner(r.m_collisionObject);
    faces = normal(r, inWorld);
    return m_closestHitFraction = r.m_hitFraction;
  }
  std::optional<RayHit> hit(const Ray& ray, f32 far) const {
    if (!collider) return {};
    return RayHit{collider, ray.from + ray.way * (far * m_closestHitFraction), faces, far * m_closestHitFraction};
  }
};
struct All : Found {
  const Ray& ray;
  f32 far;
  std::vector<RayHit> hits;
  All(const Ray& r, f32 f) : ray(r), far(f) {}
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& r, bool inWorld) override {
    f32 distance = far * r.m_hitFraction;
    RayHit hit{&owner(r.m_collisionObject), ray.from + ray.way * distance, normal(r, inWorld), distance};
    auto same = std::find_if(hits.begin(), hits.end(), [&](auto& h) { return h.collider == hit.collider; });
    if (same == hits.end()) hits.push_back(hit);
    else if (distance < same->distance) *same = hit;
    return 1;  // whatever lies behind counts, too
  }
};
}  // namespace

// ---- one collider
void Collider::onEnable() { the<Colliders>().add(*this); }
void Collider::onDisable() { the<Colliders>().remove(*this); }
void Collider::reshape() {
  if (!isRunning()) return;
  the<Colliders>().remove(*this);
  the<Colliders>().add(*this);
}
std::optional<RayHit> Collider::meet(const Ray& ray, f32 far) const {
  if (!isRunning()) return {};
  if (!body_) return meetSurface(ray, far);
  put(*this, body_->object);
  Nearest found;
  btTransform from(btQuaternion::getIdentity(), vector(ray.from)),
      to(btQuaternion::getIdentity(), vector(ray.from + ray.way * far));
  btCollisionWorld::rayTestSingle(from, to, &body_->object, body_->shape.get(), body_->object.getWorldTransform(), found);
  return found.hit(ray, far);
}
Box3 Collider::bounds() const {
  Box3 box;
  if (!body_) return box;
  put(*this, body_->object);
  btVector3 low, high;
  body_->shape->getAabb(body_->object.getWorldTransform(), low, high);
  box.add(vector(low));
  box.add(vector(high));
  return box;
}

// ---- all of them
Colliders::Colliders() : world_(std::make_unique<World>()) {
  the<Pointers>();  // comes first in a frame: it knows what the interface takes
  the<Frame>().at(Moment::Pointer).on(this, &Colliders::click);
}
Colliders::~Colliders() {
  for (auto* c : on_) world_->world.removeCollisionObject(&c->body_->object);
}

void Colliders::add(Collider& c) {
  auto shape = c.shape();
  if (!shape) return surfaces_.push_back(&c);
  c.body_ = std::make_shared<Collider::Body>();
  c.body_->shape = std::move(shape);
  auto& body = c.body_->object;
  body.setCollisionShape(c.body_->shape.get());
  body.setUserPointer(&c);
  put(c, body);
  c.body_->place = c.object->world();
  c.body_->index = on_.size();
  on_.push_back(&c);
  fresh_.push_back(&c);
  world_->world.addCollisionObject(&body, 1, 0);  // they do not meet each other
}
void Colliders::remove(Collider& c) {
  std::erase(surfaces_, &c);
  if (!c.body_) return;
  world_->world.removeCollisionObject(&c.body_->object);
  on_[c.body_->index] = on_.back();
  on_[c.body_->index]->body_->index = c.body_->index;
  on_.pop_back();
  c.body_.reset();
}
void Colliders::follow() {
  auto look = [&](Collider& c) {
    auto& body = *c.body_;
    if (body.place.m == c.object->world().m) return;
    body.place = c.object->world();
    put(c, body.object);
    world_->world.updateSingleAabb(&body.object);
  };
  if (followed_ == Time::frame()) {
    for (auto& c : fresh_)
      if (c && c->body_) look(*c);
    return;
  }
  followed_ = Time::frame();
  fresh_.clear();
  for (auto* c : on_) look(*c);
}

std::optional<RayHit> Colliders::nearest(const Ray& ray, f32 far, u32 layers) {
  follow();
  Nearest found;
  found.layers = layers;
  world_->world.rayTest(vector(ray.from), vector(ray.from + ray.way * far), found);
  auto hit = found.hit(ray, far);
  for (auto* c : surfaces_)
    if (layers >> (c->object->layer & 31) & 1)
      if (auto other = c->meetSurface(ray, hit ? hit->distance : far)) hit = other;
  return hit;
}
std::vector<RayHit> Colliders::all(const Ray& ray, f32 far, u32 layers) {
  follow();
  All found(ray, far);
  found.layers = layers;
  world_->world.rayTest(vector(ray.from), vector(ray.from + ray.way * far), found);
  for (auto* c : surfaces_)
    if (layers >> (c->object->layer & 31) & 1)
      if (auto hit = c->meetSurface(ray, far)) found.hits.push_back(*hit);
  std::sort(found.hits.begin(), found.hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  return std::move(found.hits);
}

// ---- clicks
Collider* Colliders::under(Vec2 pixel) {
  Camera* camera = the<Cameras>().main();
  if (!camera || (on_.empty() && surfaces_.empty())) return nullptr;
  auto hit = nearest(camera->rayAt(pixel), camera->farPlane, camera->layers);
  return hit ? hit->collider.get() : nullptr;
}
void Colliders::click() {
  auto& input = the<Input>();
  auto& pointers = the<Pointers>();
  auto look = [&](i64 pointer, Vec2 pixel, bool down, bool cancelled) {
    auto press = std::find_if(presses_.begin(), presses_.end(), [&](auto& p) { return p.pointer == pointer; });
    if (down && press == presses_.end())
      presses_.push_back({pointer, pixel, pointers.overInterface(pointer) ? nullptr : under(pixel), Time::unscaledNow()});
    if (down || press == presses_.end()) return;
    constexpr f32 kStill = 12;  // pixels: it means what it came down on, though the camera has moved on since
    Ref<Collider> on = press->on;
    constexpr f64 kSteers = 0.7;  // seconds: who holds on longer steers with it
    const bool isTap = Time::unscaledNow() - press->time < kSteers;
    const bool still = isTap && distance(pixel, press->pixel) < kStill;
    presses_.erase(press);
    if (on && !cancelled && !pointers.overInterface(pointer) && (still || under(pixel) == on.get()))
      guarded(*on, "onClick", [&] { on->onClick.raise(); });
  };
  look(Pointers::kMouse, input.pointer(), input.button(0), false);
  for (auto& t : input.touches()) look(Pointers::kFingers + t.id, t.position, t.down, t.cancelled);
}
