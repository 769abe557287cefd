#include "combat/skill_effect_manager.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/singleton.h"
#include "combat/effects/spawn.h"

CONTENT_COMPONENT(SkillEffectManager, Component, Effects)

SkillEffectManager* SkillEffectManager::Instance() {
  auto& known = the<SingletonState<SkillEffectManager>>().instance;
  if (!known)
    if (auto* o = AssetManager::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/Managers/", "SkillEffectManager", true, true))
      known = o->get<SkillEffectManager>();
  return known.get();
}
void SkillEffectManager::RunEffect(u16 skill, SceneObject& target) const {
  for (auto& effect : Effects) {
    if (effect.ID != skill) continue;
    auto place = std::make_shared<AsyncData>();
    place->Position = target.position();
    place->Rotation = target.rotation();
    if (effect.Follow) place->Parent = &target, place->Follow = true;
    SkillAssets::Spawn(effect.Spawn, place);
  }
}
