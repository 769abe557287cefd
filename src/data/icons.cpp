#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "data/database.h"
#include "engine/render/sprite.h"

using namespace Database;
using Id = AssetBundleID;

static Ref<Sprite> orError(Ref<Sprite> icon) {
  return icon ? icon : AssetManager::LoadSpriteFromBundle(Id::ICON, "Icons/", "ERROR");
}

static void loadBuffIcons(Table<Buff>& buffs) {
  for (auto& b : buffs.rows()) b.Icon = orError(AssetManager::LoadStorageBuff(b.Id));
  AssetManager::UnloadAssetBundle(Id::ICON_BUFF, false);
}

static void loadSkillIcons(Table<SkillInfo>& skills) {
  auto base = [&](const SkillInfo& s) { return s.BaseID ? skills.find(s.BaseID) : nullptr; };
  for (auto& s : skills.rows()) s.Icon = base(s) ? base(s)->Icon : AssetManager::LoadStorageSkill(s.ID);
  for (auto& s : skills.rows()) s.Icon = orError(base(s) ? base(s)->Icon : s.Icon);  // a base may stand further down
  AssetManager::UnloadAssetBundle(Id::ICON_SKILL, false);
}

static void loadItemIcons(Table<ItemInfo>& items) {
  constexpr int kGroups = 30, kVariants = 5;
  std::unordered_map<sv, Ref<Sprite>> byFile;  // of the first item that has one
  for (auto& item : items.rows()) {
    i32 model = DatabaseManager::GetItemModel(item.ID), group = model / 512;
    auto load = [&](const std::string& name) {
      return AssetManager::LoadSprite(Id::GetItemIconBundle(group), "Icons/", str("ItemsAtlas_", group), name);
    };
    std::string name = str("Item_", group, "_", model % 512);
    item.Icon = load(name);
    if (item.Kind2 == 43 || item.Kind2 == 44) {
      item.IconMap.assign(kVariants + 1, {});
      for (int n = 1; n <= kVariants; ++n) item.IconMap[size_t(n)] = load(str(name, "_", n));
    }
    if (item.Icon) byFile.try_emplace(item.Filename, item.Icon);
  }
  for (auto& item : items.rows()) {
    if (item.Icon) continue;
    auto same = byFile.find(item.Filename);
    item.Icon = orError(same == byFile.end() ? Ref<Sprite>() : same->second);
  }
  for (i32 group = 0; group < kGroups; ++group) AssetManager::UnloadAssetBundle(Id::GetItemIconBundle(group), false);
}

void Database::LoadIcons(Tables& tables) {
  loadBuffIcons(tables.buff);
  loadSkillIcons(tables.skillInfo);
  loadItemIcons(tables.itemInfo);
}
