#include "combat/effects/spawn.h"

#include "assets/asset_bundle_id.h"

void SkillAssets::Spawn(sv effect, std::shared_ptr<AsyncData> place, AssetCallback callback) {
  RCManagerAsync::LoadObjectAsset(AssetBundleID::SKILLS, Effects, effect, std::move(callback), std::move(place));
}
void SkillAssets::Spawn(sv effect, Vec3 at, Quat turn) {
  auto place = std::make_shared<AsyncData>();
  place->Position = at;
  place->Rotation = turn;
  Spawn(effect, std::move(place));
}
