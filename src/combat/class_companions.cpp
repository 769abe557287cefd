#include "combat/class_companions.h"

#include "app/audio_manager.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "engine/animation/animator.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "engine/render/particles.h"
#include "map/world_data.h"
#include "net/packet_receiver.h"
#include "units/equipment.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(DarkRaven, Component, FlyDistance, MaxDistance, DisappearDistance, SpawnDistance, MovementRadius, MovementSpeed,
                  RotationSpeed)
CONTENT_COMPONENT(SkillReaper, Component, AnimationPlayer, MaxDistance, TeleportDistance, DespawnTime, SecondWeapon)

static constexpr sv kSkillPath = "Skills/Skill FBX/";

// ---- the raven
void DarkRaven::SetUnit(WorldUnit* unit) {
  Unit = unit;
  SetRandomPosition();
}
void DarkRaven::SetRandomPosition() {
  _goal.reset();
  if (Unit) object->setPosition(Unit->Position() + Vec3{-SpawnDistance, FlyDistance, -SpawnDistance});
}
void DarkRaven::onFrame() {
  if (!Unit) return PoolManager::Despawn(object);
  const Vec3 owner = Unit->Position();
  const f32 away = WorldData::Distance2(object->position(), owner), seconds = f32(Time::delta());
  if (away >= DisappearDistance) SetRandomPosition();
  const bool returns = away >= MaxDistance;
  auto chance = [this] { return f32(the<Chance>().below(2 * MovementRadius) - MovementRadius); };
  if (returns) _goal.reset();
  else if (!_goal) _goal = owner + Vec3{chance(), 0, chance()};
  Vec3 from = object->position(), to = returns ? owner : *_goal;
  from.y = to.y = 0;
  Vec3 next = moveTowards(from, to, (returns ? away : MovementSpeed) * seconds);
  if (to != from) {
    const f32 turn = std::min(RotationSpeed * seconds, 1.0f);
    object->setRotation(slerp(object->rotation(), euler(yawOf(to - from), 0, 0), turn));
  }
  if (next == to) _goal.reset();
  next.y = owner.y + FlyDistance;
  object->setPosition(next);
}

void DarkRaven::HandleAttack(InPacket& p) {
  auto* owner = ViewportManager::FindUnit(p.GetUInt32());
  auto* worn = owner ? owner->GetEquipment(EquipmentType::WEAPON_02) : nullptr;
  auto* raven = worn ? worn->object->get<DarkRaven>() : nullptr;
  if (!raven) return;
  for (u32 index : p.GetList([](InPacket& e) { return e.GetUInt32(); }))
    if (auto* target = ViewportManager::FindUnit(index)) raven->Attack(target);
}
void DarkRaven::Attack(WorldUnit* target) {
  auto place = std::make_shared<AsyncData>();
  place->Position = object->position();
  place->Target = target->GetRootBone();
  place->Parent = object;
  place->Follow = true;
  AssetCallback loaded(this, [this, to = Ref<SceneObject>(target->GetRootBone())](SceneObject* o, AsyncData*) {
    if (!object->activeInHierarchy()) return PoolManager::Despawn(o);
    auto* homing = o ? o->inside<HomingParticles>(true) : nullptr;
    if (homing && to && to->activeInHierarchy()) homing->target = to;
  });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, kSkillPath, "DarkRaven_Attack", loaded, place);
}

// ---- the reaper
namespace ReaperAnimation {
static const i32 Attack[] = {stateHash("Attack01"), stateHash("Attack02"), stateHash("Attack03"), stateHash("Attack04")};
static const i32 Idle01 = stateHash("Idle01"), Walk = stateHash("Walk"), Appear = stateHash("Appear"),
                 AppearEnd = stateHash("AppearEnd"), Disappear = stateHash("Disappear");
}  // namespace ReaperAnimation
static constexpr f32 kCalm = 0.25f;  // speed of animations

void SkillReaper::Appear(SceneObject* o, WorldUnit* owner) {
  auto* reaper = o->get<SkillReaper>();
  if (!reaper) return;
  owner->Reaper = reaper;
  reaper->Unit = owner;
  reaper->_isDisappearing = false;
  reaper->SetSecondaryWeapon(false);
  reaper->PlayAnimation(ReaperAnimation::Appear, false);
  reaper->Sound("ReaperAppear");
  reaper->PlaceEffect("ReaperSpawn");
}
void SkillReaper::OnDisappear() {
  Unit = {};
  _isDisappearing = true;
  PlayAnimation(ReaperAnimation::Disappear, false);
  Sound("Reaperdisappear");
  PlaceEffect("ReaperDespawn");
  PoolManager::Despawn(object, DespawnTime);
}
void SkillReaper::Sound(std::string clip) const {
  const f32 loudness = ViewportManager::Loudness(object->position());
  AudioManager::PlayClip({.Path = "Attack/", .Asset = std::move(clip), .Loudness = loudness});
}
void SkillReaper::PlaceEffect(sv name) {
  auto place = std::make_shared<AsyncData>();
  place->Position = object->position();
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, kSkillPath, std::string(name), {}, place);
}
void SkillReaper::PlayAttack(i32 kind) {
  if (Unit) object->setRotation(Unit->object->rotation());
  const size_t which = kind == 0 || kind == 1 ? size_t(kind) : 2;
  SetSecondaryWeapon(which == 2);
  PlayAnimation(ReaperAnimation::Attack[which], true);
  Sound(str("ReaperAttack", which + 1));
}
void SkillReaper::PlayAnimation(i32 state, bool ownersSpeed) {
  AnimationPlayer->speed = ownersSpeed && Unit ? Unit->CurrentAnimationSpeed : kCalm;
  AnimationPlayer->restart(state);
}
void SkillReaper::SetSecondaryWeapon(bool shown) {
  if (SecondWeapon) SecondWeapon->setActive(shown);
}

void SkillReaper::onLateFrame() {
  using namespace ReaperAnimation;
  if (!Unit) return _isDisappearing ? void() : PoolManager::Despawn(object);
  const i32 state = AnimationPlayer->current();
  if (std::ranges::count(ReaperAnimation::Attack, state) && !AnimationPlayer->finished()) return;
  SetSecondaryWeapon(false);
  AnimationPlayer->speed = kCalm;
  const Vec3 owner = Unit->Position();
  const f32 away = WorldData::Distance2(object->position(), owner);
  if (away >= TeleportDistance) {
    object->setPosition(owner);
    object->setRotation(Unit->object->rotation());
  } else if (away >= MaxDistance) {
    object->setPosition(moveTowards(object->position(), owner, away * f32(Time::delta())));
    if (state != Walk) PlayAnimation(Walk, false);
    object->lookAt({owner.x, object->position().y, owner.z});
  } else if (!isAnyOf(state, {Idle01, ReaperAnimation::Appear, AppearEnd}) ||
             (state == ReaperAnimation::Appear && AnimationPlayer->finished())) {
    PlayAnimation(Idle01, false);
  }
}

PACKETS(Always, {DARK_RAVEN_ATTACK, DarkRaven::HandleAttack})
