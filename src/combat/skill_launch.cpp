// From a cast to its effect: loads the template, finds where it begins and what it aims at, and lets it run.
#include "assets/asset_bundle_id.h"
#include "combat/effects/spawn.h"
#include "combat/skill_manager.h"
#include "combat/skill_start.h"
#include "combat/skill_template.h"
#include "net/logger.h"
#include "units/world_unit.h"

namespace {
struct LaunchSkillData : AsyncData {  // Unit is the source, Target the target's object
  u16 ID = 0;
  Vec3 TargetLocation;
  bool Initial = false;
  i32 Data = 0;
};

void LaunchSkillAsync(SceneObject* o, AsyncData* param) try {
  auto& d = static_cast<LaunchSkillData&>(*param);
  auto* skill = o ? o->get<SkillTemplate>() : nullptr;
  WorldUnit* source = d.Unit.get();
  if (!source || !skill) return PoolManager::Despawn(o);
  WorldUnit* target = d.Target ? d.Target->get<WorldUnit>() : nullptr;
  o->setPosition(GetStartingSkillPosition(d.ID, source, target, d.TargetLocation));
  o->setLocalRotation({});
  skill->Set(source, target);
  skill->_data = d.Data;
  skill->target_location = d.TargetLocation;
  skill->Initial = d.Initial;
  skill->Run();
} catch (...) { Logger::LogException("SkillManager.LaunchSkillAsync", true); }

void launch(u16 skill, WorldUnit* source, WorldUnit* target, Vec3 at, i32 data, bool initial) {
  if (!source) return;
  auto d = std::make_shared<LaunchSkillData>();
  d->Unit = source;
  d->Target = target ? target->object : nullptr;
  d->Position = source->Position();
  d->ID = skill, d->TargetLocation = at, d->Initial = initial, d->Data = data;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, SkillAssets::Skills, str("Skill_", skill),
                                  AssetCallback(LaunchSkillAsync), d);
}
}  // namespace

void SkillManager::LaunchSkill(u16 skill, WorldUnit* source, WorldUnit* target, Vec3 at, i32 data) {
  launch(skill, source, target, at, data, false);
}
void SkillManager::LaunchSkillInitial(u16 skill, WorldUnit* source, WorldUnit* target, Vec3 at) {
  launch(skill, source, target, at, 0, true);
}
