#include "items/item_manager.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "data/database.h"
#include "units/equipment.h"

SceneObject* ItemManager::BuildItem(u16 id, u8 slot) {
  auto* info = DatabaseManager::GetItemInfo(id);
  if (!info) return nullptr;
  sv own = DatabaseManager::GetEquipmentFile(id, slot);
  std::string asset(own.empty() ? sv(info->Filename) : own);
  auto* o =
      AssetManager::LoadObjectAssetPool(AssetBundleID::GetItemModelBundle(info->ModelType, info->ModelIndex), "Items/", asset);
  if (!o) return nullptr;
  o->name = asset;
  if (auto* equipment = o->get<Equipment>()) equipment->Slot = slot;
  return o;
}
