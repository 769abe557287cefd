#include "events/castle_siege_props.h"

#include "assets/asset_loader.h"
#include "combat/effects/projectile.h"
#include "data/engine_extensions.h"
#include "events/castle_siege.h"
#include "units/world_unit.h"

CONTENT_COMPONENT(AI_CastleSiegeFlag, Component, FlagMesh, MaterialID)
CONTENT_COMPONENT(AI_CastleSiegeShield, Component)
CONTENT_COMPONENT(CastleSiegeTower, Component, TowerAttackBone)

void AI_CastleSiegeFlag::onCreate() { the<AI_CastleSiegeManager>().AddFlag(*this); }
void AI_CastleSiegeFlag::UpdateFlag() {
  static const u32 picture = Material::id("_BaseMap");
  if (auto* m = FlagMesh->own(size_t(std::max(MaterialID, 0)))) m->set(picture, Ref(the<CastleSiege>().EmblemTexture.get()));
}

void AI_CastleSiegeShield::onFirstFrame() { the<AI_CastleSiegeManager>().SetShield(*this); }
void AI_CastleSiegeShield::UpdateState() { EngineExtensions::SetChildsActive(object, the<CastleSiege>().IsCrownShield); }

void AI_CastleSiegeManager::AddFlag(AI_CastleSiegeFlag& flag) {
  _flags.emplace_back(&flag);
  flag.UpdateFlag();
}
void AI_CastleSiegeManager::UpdateFlag() {
  for (auto& flag : _flags)
    if (flag) flag->UpdateFlag();
}
void AI_CastleSiegeManager::SetShield(AI_CastleSiegeShield& shield) {
  _shield = &shield;
  UpdateShield();
}
void AI_CastleSiegeManager::UpdateShield() {
  if (_shield) _shield->UpdateState();
}

void CastleSiegeTower::Attack(WorldUnit& target) {
  auto shot = std::make_shared<AsyncData>();
  shot->Position = TowerAttackBone->position();
  shot->Target = target.GetRootBone();
  RCManagerAsync::LoadObjectAsset("skills", "Skills/Skill FBX/", "CastleSiegeTower_Attack", {[](SceneObject* o, AsyncData* d) {
                                    if (o && !Projectile::RunAt(o, d->Target.get())) PoolManager::Despawn(o);
                                  }},
                                  shot);
}
