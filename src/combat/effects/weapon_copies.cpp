// Skills that show the source's own weapon once more: one circles around it, one falls from above.
#include "app/audio_manager.h"
#include "combat/effects/spawn.h"
#include "combat/skill_template.h"
#include "engine/core/clock.h"
#include "items/item_manager.h"
#include "units/equipment.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

namespace {
constexpr f32 kStep = f32(Clock::kFixedStep);

struct WeaponCopySkill : SkillTemplate {
  f32 WeaponDestroyTime = 1;  // seconds
  Vec3 Position;              // from the template

 protected:
  Spawned CreateWeapon(Quat turn) {
    auto* worn = source ? source->GetEquipmentData(0) : nullptr;
    auto* o = worn ? ItemManager::BuildItem(worn->ID, 0) : nullptr;
    auto* item = o ? o->get<Equipment>() : nullptr;
    if (!item) return PoolManager::Despawn(o), Spawned();
    item->Build(worn->ID, worn->Attributes, worn->Additive, false);
    o->setPosition(object->world().point(Position));
    o->setRotation(object->rotation() * turn);
    PoolManager::Despawn(o, WeaponDestroyTime);
    return o;
  }
};

CONTENT_COMPONENT(WeaponCopySkill, SkillTemplate, WeaponDestroyTime, Position)

struct Skill_41 : WeaponCopySkill {
  f32 RotateSpeed = 360;  // degrees a second
  Vec3 Rotation;          // of the weapon, towards the middle

  Routine Init() override {
    co_await SkillTemplate::Init();
    const Quat turn = euler(Rotation.y, Rotation.x, Rotation.z);
    for (Spawned weapon = CreateWeapon(turn); weapon; co_await nextFixedStep()) {
      SceneObject& o = *weapon.get();
      const Vec3 middle = object->position();
      o.setPosition(middle + euler(RotateSpeed * kStep, 0, 0) * (o.position() - middle));
      o.lookAt(middle);
      o.setRotation(o.rotation() * turn);
    }
  }
};
CONTENT_COMPONENT(Skill_41, WeaponCopySkill, RotateSpeed, Rotation)

struct Skill_42 : WeaponCopySkill {
  f32 WeaponRotateTime = 0.5f, WeaponFallTime = 0.3f;      // seconds
  f32 WeaponUpSpeed = 4, WeaponFallSpeed = 12;             // units a second
  f32 WeaponRotateSpeed = 720;                             // degrees a second
  f32 WeaponMoveDistance = 1.5f, WeaponFallDistance = -1;  // how high it rises, and where it ends, from where it began
  std::string _weaponThrowSoundAsset, _weaponFallSoundAsset, EarthBreakEffect;

  Routine Init() override {
    co_await SkillTemplate::Init();
    if (!source) co_return;
    Spawned weapon = CreateWeapon({});
    const Vec3 from = weapon ? weapon.get()->position() : Vec3(), up = from + Vec3{0, WeaponMoveDistance, 0},
               down = from + Vec3{0, WeaponFallDistance, 0};
    Sound(_weaponThrowSoundAsset);
    for (f32 t = 0; t < WeaponRotateTime; t += kStep, co_await nextFixedStep())
      if (auto* o = weapon.get()) {
        o->setPosition(moveTowards(o->position(), up, WeaponUpSpeed * kStep));
        o->setRotation(o->rotation() * euler(0, WeaponRotateSpeed * kStep, 0));
      }
    if (auto* o = weapon.get()) o->setRotation(euler(eulerOf(object->rotation()).y, 90, 0));  // the point down
    for (f32 t = 0; t < WeaponFallTime; t += kStep, co_await nextFixedStep())
      if (auto* o = weapon.get()) o->setPosition(moveTowards(o->position(), down, WeaponFallSpeed * kStep));
    Sound(_weaponFallSoundAsset);
    SkillAssets::Spawn(EarthBreakEffect, object->position(), object->rotation());
  }

 private:
  void Sound(const std::string& clip) const {
    const f32 loudness = ViewportManager::Loudness(object->position());
    if (!clip.empty()) AudioManager::PlayClip({.Path = "Attack/", .Asset = clip, .Loudness = loudness});
  }
};
CONTENT_COMPONENT(Skill_42, WeaponCopySkill, WeaponRotateTime, WeaponFallTime, WeaponUpSpeed, WeaponFallSpeed, WeaponRotateSpeed,
                  WeaponMoveDistance, WeaponFallDistance, _weaponThrowSoundAsset, _weaponFallSoundAsset, EarthBreakEffect)
}  // namespace
