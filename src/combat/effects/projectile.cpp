#include "combat/effects/projectile.h"

#include "app/audio_manager.h"
#include "combat/effects/spawn.h"
#include "engine/core/clock.h"
#include "engine/render/ground_height.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(Arrow, Component, Duration, Elevation, MoveSpeed, DestroyDistance, Automatic)
CONTENT_COMPONENT(Projectile, Component, TargetReachExplosion, TargetReachSound, Speed, Distance, KeepMoving, LoolAtTarget,
                  FollowTarget, Target, TargetLocation)

static Vec3 ahead(const SceneObject& o, f32 speed) {
  return o.position() + o.rotation() * Vec3{0, 0, 1} * (speed * f32(Time::delta()));
}

// How near the way from one place to another comes to a third one, on the ground.
static f32 distanceToWay(Vec3 from, Vec3 to, Vec3 at) {
  const Vec3 way{to.x - from.x, 0, to.z - from.z};
  return WorldData::Distance2(from + way * clamp01(dot(at - from, way) / dot(way, way)), at);
}

void Arrow::Launch(WorldUnit* target, std::string floorHitEffect) {
  if (Automatic) return;
  _target = target;
  _floorHitEffect = std::move(floorHitEffect);
  object->setPosition(object->position() + Vec3{0, Elevation, 0});
  PoolManager::Despawn(object, Duration);
  start(FlyC());
}

Routine Arrow::FlyC() {
  for (;;) {
    co_await endOfFrame();
    const Vec3 before = object->position(), at = ahead(*object, MoveSpeed);
    object->setPosition(at);
    if (_target) {
      if (distanceToWay(before, at, _target->Position()) >= DestroyDistance) continue;
      PoolManager::Despawn(object);
      co_return;
    }
    constexpr f32 kTouches = 0.1f;
    if (_floorHitEffect.empty()) continue;
    Vec3 ground{at.x, the<GroundHeight>().at(at.x, at.z), at.z};
    if (at.y > ground.y + kTouches) continue;  // below it counts too: a fast one is through within a frame
    std::string effect = std::exchange(_floorHitEffect, {});
    if (!WorldManager::IsHoleZone(at.x, at.z)) SkillAssets::Spawn(effect, ground);
  }
}

void Projectile::Aim(const EffectAim& aim) {
  Target = aim.Node;
  FollowTarget = !aim.IsPoint;
  TargetLocation = aim.Point;
  Run();
}
bool Projectile::RunAt(SceneObject* o, SceneObject* target) {
  auto* projectile = o->get<Projectile>();
  if (projectile && target) projectile->Aim({.Node = target, .Point = target->position()});
  return projectile && target;
}
void Projectile::Run() {
  _reachedTarget = false;
  stopRoutines();
  start(FlyC());
}

Routine Projectile::FlyC() {
  if (LoolAtTarget) object->lookAt(AimPoint());
  else TargetLocation.y = object->position().y;
  for (;;) {
    co_await endOfFrame();
    if (FollowTarget && !(Target && Target->activeInHierarchy())) break;
    if (_reachedTarget) {
      object->setPosition(ahead(*object, Speed));
      continue;
    }
    Vec3 to = AimPoint();
    if (LoolAtTarget) object->lookAt(to);
    object->setPosition(moveTowards(object->position(), to, Speed * f32(Time::delta())));
    f32 left = distance(object->position(), to);
    if (left > std::max(Distance, 0.f)) continue;
    _reachedTarget = true;
    SkillAssets::Spawn(TargetReachExplosion, to);
    if (!TargetReachSound.empty())
      AudioManager::PlayClip({.Path = "Attack/", .Asset = TargetReachSound, .Loudness = ViewportManager::Loudness(to)});
    if (!KeepMoving) break;
  }
  PoolManager::Despawn(object);
}
