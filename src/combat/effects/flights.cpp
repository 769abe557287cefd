// Effects that move by themselves.
#include "combat/effects/aim.h"
#include "combat/effects/spawn.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/render/particles.h"
#include "units/world_unit.h"

namespace {
// Straight to its aim within a fixed time, however far that is: thrown books, summoned beasts, spinning blades.
struct SkillFlight : Component, AimedEffect {
  f32 StartTime = 0.1f, ReachTime = 0.4f;  // seconds: of waiting, of flying
  bool Faces = true;
  std::string Explosion;          // where it arrives
  bool ExplosionFollows = false;  // it stays with the target
  f32 DestroyTime = -1;           // seconds after it arrived; negative: it stays until it ends otherwise

  void Aim(const EffectAim& aim) override {
    _aim = aim;
    if (Faces) object->lookAt(aim.Point);
    stopRoutines();
    start(FlyC());
  }
  void onDisable() override { stopRoutines(); }

 private:
  Routine FlyC() {
    if (StartTime > 0) co_await seconds(StartTime);
    const Vec3 from = object->position();
    for (f32 t = 0; t < 1; co_await endOfFrame()) {
      if (!_aim.IsPoint && !_aim.Node) {
        PoolManager::Despawn(object);
        co_return;
      }
      if (_aim.Node) _aim.Point = _aim.Node->position();
      t = ReachTime > 0 ? std::min(t + f32(Time::delta()) / ReachTime, 1.f) : 1;
      object->setPosition(mix(from, _aim.Point, t));
      if (Faces) object->lookAt(_aim.Point);
    }
    auto place = std::make_shared<AsyncData>();
    place->Position = _aim.Point;
    if (ExplosionFollows && _aim.Unit) place->Parent = _aim.Unit->object, place->Follow = true;
    SkillAssets::Spawn(Explosion, place);
    if (DestroyTime >= 0) PoolManager::Despawn(object, DestroyTime);
  }
  EffectAim _aim;
};
CONTENT_COMPONENT(SkillFlight, Component, StartTime, ReachTime, Faces, Explosion, ExplosionFollows, DestroyTime)

struct SkillCreep : Component, AimedEffect {  // slowly after whom it has hit
  f32 Speed = 1;                              // units a second
  void Aim(const EffectAim& aim) override { _target = aim.Node; }
  void onFixedStep() override {
    if (_target) object->setPosition(moveTowards(object->position(), _target->position(), Speed * f32(Clock::kFixedStep)));
  }
  void onDisable() override { _target = {}; }

 private:
  Ref<SceneObject> _target;
};
CONTENT_COMPONENT(SkillCreep, Component, Speed)

struct Roaming : Component {  // around the place where it began, in bends
  void onEnable() override { start(RoamC()); }
  void onDisable() override { stopRoutines(); }

 protected:
  Roaming(f32 speed, f32 farthest) : _speed(speed), _farthest(farthest) {}
  virtual void Begin() = 0;    // also whenever it turns back
  virtual f32 TurnRate() = 0;  // degrees a second, asked at each step

 private:
  Routine RoamC() {
    constexpr f32 kStep = f32(Clock::kFixedStep);
    co_await nextFixedStep();  // it has been placed by now
    const Vec3 middle = object->position();
    for (Begin();; co_await nextFixedStep()) {
      object->setPosition(object->position() + object->rotation() * Vec3{0, 0, _speed * kStep});
      if (distance(object->position(), middle) > _farthest) {
        Begin();
        object->lookAt(middle);
      } else {
        object->setRotation(object->rotation() * euler(TurnRate() * kStep, 0, 0));
      }
    }
  }
  f32 _speed, _farthest;
};
struct SkillCircler : Roaming {  // small circles, now and then the other way round
  SkillCircler() : Roaming(3, 3) {}
  void Begin() override { _loop = 0; }
  f32 TurnRate() override {
    if (++_loop > 10 && the<Chance>().below(10) == 1) _rotation = -_rotation, _loop = 1;
    return _rotation;
  }

 private:
  f32 _rotation = 360;
  i32 _loop = 0;
};
struct SkillWanderer : Roaming {  // another bend each half second
  SkillWanderer() : Roaming(20, 7) {}
  void Begin() override { _timer = _rotation = 0; }
  f32 TurnRate() override {
    if (Time::now() - _timer > 0.5) _rotation = the<Chance>().between(-900, 900), _timer = Time::now();
    return f32(_rotation);
  }

 private:
  f64 _timer = 0, _rotation = 0;
};
CONTENT_COMPONENT(SkillCircler, Component)
CONTENT_COMPONENT(SkillWanderer, Component)

struct SkillStretch : Component, AimedEffect {  // beams: as long as it is far
  void Aim(const EffectAim& aim) override {
    std::vector<ParticleSystem*> all;
    object->all(all);
    for (auto* p : all) p->sizeMultiplier.x = distance(object->position(), aim.Point);
  }
};
CONTENT_COMPONENT(SkillStretch, Component)

struct VariantParticles {  // as usual; variants are reckoned from it
  Ref<ParticleSystem> particles;
  f32 duration = 1;  // seconds that each lives
  Vec3 velocity{1, 1, 1};
  i32 cycles = 0;  // of its pictures; 0: leave them
};
RECORD(VariantParticles, particles, duration, velocity, cycles)
struct SkillEffect_284 : Component, AimedEffect {  // the attack's data says how the tone sounds: short, long, or low and slow
  std::vector<VariantParticles> _particles;

  void Aim(const EffectAim& aim) override {
    const bool longer = aim.Data == 1, slow = aim.Data == 2;
    for (auto& p : _particles) {
      if (!p.particles) continue;
      p.particles->startLifetime.y = slow ? p.duration * 2 + 1 : p.duration + (longer ? 2.f : 0.f);
      p.particles->startLifetime.x = p.particles->startLifetime.y;
      p.particles->velocityMultiplier = p.velocity * (slow ? 0.5f : 1.f);
      if (p.cycles) p.particles->sheetCycles = f32(p.cycles * (slow ? 2 : 1));
    }
  }
};
CONTENT_COMPONENT(SkillEffect_284, Component, _particles)
}  // namespace
