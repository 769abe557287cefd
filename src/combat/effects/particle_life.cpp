// How particle effects end, and how they grow with their object.
#include "assets/object_pool.h"
#include "engine/core/client.h"
#include "engine/render/particles.h"
#include "units/animation_tables.h"

namespace {
struct ParticleCallbackManager;
struct ParticleCallback : Component {  // its particle system has to end before the effect does
  Ref<ParticleCallbackManager> Manager;
  void onCreate() override;
};

struct ParticleCallbackManager : Component {  // back to the pool once all have ended
  i32 Count = 0, TotalCount = 0;
  std::vector<AnimationCallback*> AnimatorCB;

  void onCreate() override {
    std::vector<ParticleCallback*> callbacks;
    object->all(callbacks, true);
    for (auto* c : callbacks) c->Manager = this;
    TotalCount = i32(callbacks.size());
    object->all(AnimatorCB, true);
  }
  void onEnable() override {
    Count = 0;
    for (auto* a : AnimatorCB) a->OnResume();
  }
  void OnStopped() {
    if (++Count >= TotalCount) PoolManager::Despawn(object);
  }
};
void ParticleCallback::onCreate() {
  if (auto* particles = object->get<ParticleSystem>())
    particles->onStopped.on(this, [this] {
      if (Manager) Manager->OnStopped();
    });
}
CONTENT_COMPONENT(ParticleCallback, Component)
CONTENT_COMPONENT(ParticleCallbackManager, Component)

struct ParticleDestroy : Component {  // for effects of no pool
  void onFirstFrame() override {
    auto* p = object->get<ParticleSystem>();
    if (p) later(&ParticleDestroy::End, p->duration + p->startLifetime.y);
    else End();
  }
  void End() { destroy(object); }
};
CONTENT_COMPONENT(ParticleDestroy, Component)

struct ParticleScaler : Component {  // speed and size follow the object's scale
  f32 m_Size = 1, m_StartSpeed = 1;
  void onLateFrame() override {
    auto* system = object->get<ParticleSystem>();
    if (!system) return;
    const Vec3 own = object->localScale();
    const f32 scale = (own.x + own.y + own.z) / 3;
    system->startSpeed = Vec2{1, 1} * (scale * m_StartSpeed);
    auto live = system->live();
    std::vector<Particle> grown(live.begin(), live.end());
    for (auto& p : grown) p.startSize = scale * m_Size;
    system->write(grown);
  }
};
CONTENT_COMPONENT(ParticleScaler, Component, m_Size, m_StartSpeed)

struct ParticleScalerV2 : Component {  // once for each use: size and reach as large as another object
  Ref<SceneObject> _parentTransform;   // none: its own
  Ref<ParticleSystem> _particle;       // none: the first one below it; its object is shown meanwhile

  void onCreate() override {
    if (!_parentTransform) _parentTransform = object;
    if (!_particle) _particle = object->inside<ParticleSystem>(true);
  }
  void onEnable() override { start(ScaleC()); }
  void onDisable() override {
    stopRoutines();
    if (!_particle) return;
    if (auto before = std::exchange(_before, {}))
      _particle->sizeMultiplier = before->size, _particle->shapeRadius = before->radius;
    _particle->object->setActive(false);
  }

 private:
  struct Before {
    Vec3 size;
    f32 radius;
  };
  Routine ScaleC() {
    co_await endOfFrame();  // whoever asked for it has scaled it by now
    if (!_particle || !_parentTransform) co_return;
    const Vec3 scale = _parentTransform->localScale();
    _before = {_particle->sizeMultiplier, _particle->shapeRadius};
    _particle->sizeMultiplier = _particle->sizeMultiplier * scale;
    _particle->shapeRadius *= scale.x;
    _particle->object->setActive(true);
  }
  std::optional<Before> _before;
};
CONTENT_COMPONENT(ParticleScalerV2, Component, _parentTransform, _particle)
}  // namespace
