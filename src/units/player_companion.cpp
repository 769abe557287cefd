// The companion of a player: which one the server wants, and its model, which the display setting may hide.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "data/database.h"
#include "units/companions.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

static bool isShown(const WorldPlayer& player) {
  return ViewportManager::IsShownOf(the<ViewportManager>().FyrlDisplay, player.IsOwn());
}

void WorldPlayer::SetFyrl(u16 id, u8 slot) {
  if (id == kNone) {
    LoadingFyrlID = kNone;
    return DestroyFyrl();
  }
  auto* info = DatabaseManager::GetItemInfo(id);
  if (!info || (Fyrl && Fyrl->ID == id)) return;
  if (Fyrl) DestroyFyrl();
  if (id == LoadingFyrlID) return void(FyrlSlot = slot);  // on its way, or hidden
  LoadingFyrlID = id;
  FyrlSlot = slot;
  if (!isShown(*this)) return;
  AssetCallback arrive(this, [this, id](SceneObject* o, AsyncData*) { OnLoadFyrl(o, id); });
  RCManagerAsync::LoadObjectAsset(AssetBundleID::PET, "Pet/", info->Filename, arrive, ForMe());
}
void WorldPlayer::OnLoadFyrl(SceneObject* o, u16 id) {
  if (!o) return;
  auto* companion = o->get<FyrlItem>();
  if (!companion || !isShown(*this) || LoadingFyrlID != id || Fyrl) return PoolManager::Despawn(o);
  o->setParent(ViewportManager::PetRoot());
  if (f32 scale = DatabaseManager::GetFyrlScale(id); scale > 0) o->setLocalScale({scale, scale, scale});
  o->setPosition(Position());
  companion->ID = id;
  companion->SetPlayer(this);
  Fyrl = companion;
}
void WorldPlayer::DestroyFyrl() {
  PoolManager::Despawn(std::exchange(Fyrl, {}).get());
  FyrlSlot = 255;
}
