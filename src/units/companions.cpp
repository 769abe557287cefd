#include "units/companions.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "combat/effects/projectile.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "map/world_data.h"
#include "units/animation_tables.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

CONTENT_COMPONENT(FyrlItem, Component, _animator)
CONTENT_COMPONENT(GuardianItem, Component, _type)

// Faster the further it has to go; stands still when it is near enough.
static std::optional<Vec3> stepTo(Vec3 from, Vec3 to, f32 near) {
  f32 away = WorldData::Distance2(from, to);
  if (away < near) return {};
  return moveTowards(from, to, away * f32(Time::delta()));
}

// ---- the companion
void FyrlItem::onEnable() { PlayAnimation(FyrlAnimation::Idle01); }
void FyrlItem::onDisable() {
  stopRoutines();
  _player = {};
}
void FyrlItem::SetPlayer(WorldPlayer* player) {
  _player = player;
  stopRoutines();
  start(UpdateC());
}

void FyrlItem::PlayAnimation(i32 state) {
  if (!_animator || !_animator->controller || !_animator->controller->state(state)) return;
  _currentStateHash = state;
  _animator->restart(state);
}
bool FyrlItem::IsAnimationFinished() const {
  return _animator && _animator->controller && _animator->current() == _currentStateHash && _animator->finished();
}

Routine FyrlItem::UpdateC() {
  for (co_await endOfFrame(); _player; co_await endOfFrame()) {
    if (_currentStateHash == FyrlAnimation::Attack && !IsAnimationFinished()) continue;
    Vec3 owner = _player->Position();
    auto step = stepTo(object->position(), owner, MaxDistance);
    if (step) object->setPosition(*step);
    i32 state = step ? FyrlAnimation::Move : FyrlAnimation::Idle01;
    if (_currentStateHash != state) PlayAnimation(state);
    object->lookAt(owner);
  }
  PoolManager::Despawn(object);
}

void FyrlItem::Attack(WorldUnit* target) {
  object->lookAt(target->Position());
  PlayAnimation(FyrlAnimation::Attack);
  static constexpr sv missiles[] = {"FireMissileMOB", "LifeMissileMOB", "LightMissileMOB"};
  auto place = std::make_shared<AsyncData>();
  place->Position = object->position();
  place->Rotation = object->rotation();
  place->Target = target->GetRootBone();
  AssetCallback arrive([](SceneObject* o, AsyncData* d) {
    if (o && !Projectile::RunAt(o, d->Target.get())) PoolManager::Despawn(o);
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, "Skills/Skill FBX/", missiles[the<Chance>().below(3)], arrive, place);
}

// ---- the guardian
void GuardianItem::SetUnit(WorldUnit* unit) {
  stopRoutines();
  _unit = unit;
  _life = SpawnMark(object);
  if (_type == GuardianType::Shoulder) {
    if (auto* bone = unit->GetBone(EquipmentType::PET)) object->setParent(bone);
    return object->setLocalPosition({});
  }
  object->setParent(ViewportManager::PetRoot());
  object->setPosition(unit->Position() + Vec3{-SpawnDistance, Flies() ? FlyDistance : 0, -SpawnDistance});
  start(UpdateThreadC());
}
void GuardianItem::onEnable() {  // hidden for a while, and still with the same unit
  if (_unit && _life.holds() && _type != GuardianType::Shoulder) start(UpdateThreadC());
}
Routine GuardianItem::UpdateThreadC() {
  for (; _unit; co_await nextFrame()) {
    Vec3 now = object->position(), unit = _unit->Position();
    Vec3 next = stepTo(now, unit, MaxDistance).value_or(now);
    if (Flies()) next.y = unit.y + FlyDistance;
    object->lookAt({next.x, now.y, next.z});  // upright, also where the ground rises
    object->setPosition(next);
  }
  PoolManager::Despawn(object);
}
