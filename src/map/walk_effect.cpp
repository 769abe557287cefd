#include "map/walk_effect.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "map/world_data.h"
#include "map/world_manager.h"

void WalkEffect::CreateMoveTarget(Vec3 point) {
  the<WalkEffect>()._position = point;
  auto data = std::make_shared<AsyncData>();
  data->Position = WorldManager::GetHeight(point);
  RCManagerAsync::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/", "MoveTargetEffect", {}, data);
}
f32 WalkEffect::GetDistance(Vec3 from) {
  auto& last = the<WalkEffect>()._position;
  return last ? WorldData::Distance2(from, *last) : 0.7f;
}
