#include "assets/asset_manager.h"

#include "assets/build_settings.h"
#include "assets/object_pool.h"
#include "engine/core/scene.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "engine/template/template.h"

// ---- opened bundles -----------------------------------------------------------------------------------------------
void AssetManager::AddAssetBundle(sv id, std::shared_ptr<Bundle> b) {
  Opened& o = self()._assetBundles[std::string(id)];
  closeContents(o.contents);
  o.contents = b ? openContents(std::move(b), false) : nullptr;
  self()._added.raise(id);
}
Contents* AssetManager::GetAssetBundle(sv id) {
  auto i = self()._assetBundles.find(id);
  return i == self()._assetBundles.end() ? nullptr : i->second.contents;
}
bool AssetManager::HasAssetBundle(sv id) { return self()._assetBundles.contains(id); }

void AssetManager::UnloadAssetBundle(sv id, bool unloadAll) {
  auto i = self()._assetBundles.find(id);
  if (i == self()._assetBundles.end()) return;
  if (unloadAll) closeContents(i->second.contents);
  self()._assetBundles.erase(i);
}

std::optional<std::vector<std::string>> AssetManager::GetAllAssetBundleScenes(sv id) {
  if (!HasAssetBundle(id)) return {};
  std::vector<std::string> all;
  if (auto* c = GetAssetBundle(id))
    for (auto& e : c->bundle().entries())
      if (e.type == EntryType::Map) all.push_back(e.name);
  return all;
}

Asset* AssetManager::LoadAsset(sv bundle, sv asset, EntryType type) {
  auto* c = GetAssetBundle(bundle);
  return c ? c->find(asset, type) : nullptr;
}

// ---- objects ------------------------------------------------------------------------------------------------------
static SceneObject* objectOf(Template* t) { return t ? t->root.get() : nullptr; }
static SceneObject* builtIn(sv path, sv asset) { return objectOf(Template::find(str(path, asset))); }
static SceneObject* instance(const SceneObject* source) { return copyTree(source, the<Scenes>().current()); }

SceneObject* AssetManager::LoadObjectAsset(sv bundle, sv path, sv asset, bool instantiate, bool fromResources) {
  if (asset.empty()) return nullptr;
  SceneObject* found = nullptr;
  if (HasAssetBundle(bundle)) {
    auto* c = GetAssetBundle(bundle);
    found = c ? objectOf(c->findTemplate(asset)) : nullptr;
  } else if (fromResources) {
    found = builtIn(path, asset);
  }
  return instantiate ? instance(found) : found;
}
SceneObject* AssetManager::LoadObjectAssetPool(sv bundle, sv path, sv asset) {
  if (asset.empty()) return nullptr;
  std::string key = str(path, asset);
  if (auto* o = PoolManager::Spawn(key)) return o;
  auto* source = LoadObjectAsset(bundle, path, asset, false, true);
  PoolManager::CreatePool(bundle, key, source);
  return PoolManager::MakeNew(key, source);
}
SceneObject* AssetManager::LoadEffectTemplate(sv asset, sv path, bool pool) {
  std::string folder = str("Effect/", path);
  return pool ? LoadObjectAssetPool("effect", folder, asset) : LoadObjectAsset("effect", folder, asset);
}
SceneObject* AssetManager::LoadTemplate(sv path) { return instance(builtIn("", path)); }

// ---- pictures -----------------------------------------------------------------------------------------------------
Sprite* AssetManager::LoadSpriteFromBundle(sv bundle, sv, sv asset) {
  return static_cast<Sprite*>(LoadAsset(bundle, asset, EntryType::Sprite));
}

std::pair<bool, Sprite*> AssetManager::LoadStoredSprite(sv bundle, sv path, sv, sv sprite) {
  auto i = self()._assetBundles.find(bundle);
  if (i == self()._assetBundles.end() || !i->second.atlas) return {};
  auto* s = LoadSpriteFromBundle(bundle, path, sprite);
  return {true, s && s->texture == i->second.atlas ? s : nullptr};
}
Sprite* AssetManager::LoadSprite(sv bundle, sv path, sv atlas, sv sprite) {
  if (atlas.empty() || sprite.empty()) return nullptr;
  if (auto [stored, s] = LoadStoredSprite(bundle, path, atlas, sprite); stored) return s;
  auto* texture = static_cast<Texture*>(LoadAsset(bundle, atlas, EntryType::Texture));
  if (!texture) return nullptr;
  self()._assetBundles.find(bundle)->second.atlas = texture;
  return LoadStoredSprite(bundle, path, atlas, sprite).second;
}

Sprite* AssetManager::LoadStorageSkill(u16 skill) { return LoadSprite("icon_skill", "Icons/", "SkillsAtlas", str(skill)); }
Sprite* AssetManager::LoadStorageBuff(u16 buff) { return LoadSprite("icon_buff", "Icons/", "BuffAtlas", str("Buff_", buff)); }
Sprite* AssetManager::LoadCharacterIcon(i32 classId) {
  std::string name = str("Class_", classId + 1);
  return IsBrightvale() ? LoadSprite("icon_character_c", "Icons/", "CharacterAtlasC", name)
                        : LoadSprite("icon_character", "Icons/", "CharacterAtlas", name);
}
Sprite* AssetManager::LoadMiniMap(i32 map) {
  Sprite* s = IsBrightvale() ? LoadMiniMapClassic(map) : nullptr;
  return s ? s : LoadSpriteFromBundle("world", "", str("MiniMap_", map));
}
Sprite* AssetManager::LoadMiniMapClassic(i32 map) { return LoadSpriteFromBundle("world", "", str("MiniMap_", map, "_c")); }
Material* AssetManager::LoadMaterialFromBundle(sv bundle, sv, sv asset) {
  return static_cast<Material*>(LoadAsset(bundle, asset, EntryType::Material));
}

Texture* AssetManager::GetCursor(CursorType t) {
  Texture* found = Texture::find(str("Cursor/", nameOf(t)));
  return found || t == CursorType::Idle ? found : GetCursor(CursorType::Idle);
}

// ---- sounds and texts ---------------------------------------------------------------------------------------------
Asset* AssetManager::LoadClipFromBundle(sv bundle, sv, sv asset) { return LoadAsset(bundle, asset, EntryType::Sound); }

std::string AssetManager::LoadTextAsset(sv bundle, sv, sv asset) {
  auto* c = GetAssetBundle(bundle);
  auto* e = c ? c->bundle().find(asset, EntryType::Text) : nullptr;
  return e ? std::string(e->bytes.begin(), e->bytes.end()) : "";
}
std::optional<std::vector<std::string>> AssetManager::LoadText(sv bundle, sv path, sv asset) {
  std::string text = LoadTextAsset(bundle, path, asset);
  if (text.empty()) return {};
  std::vector<std::string> lines;
  for (size_t from = 0, end = 0; end != text.npos; from = end + 1) {
    end = text.find('\n', from);
    lines.push_back(text.substr(from, end == text.npos ? end : end - from));
  }
  return lines;
}

// ---- later --------------------------------------------------------------------------------------------------------
std::shared_ptr<AssetLoad> AssetManager::LoadAssetAsync(sv bundle, sv path, sv asset, EntryType type) {
  if (asset.empty()) return {};
  auto load = std::make_shared<AssetLoad>();
  if (type == EntryType::Template) load->asset = LoadObjectAsset(bundle, path, asset, false, true);
  else load->asset = HasAssetBundle(bundle) ? LoadAsset(bundle, asset, type) : findAsset(str(path, asset), type);
  load->done = true;
  return load;
}
std::shared_ptr<AssetLoad> AssetManager::LoadClipAsync(sv bundle, sv path, sv asset) {
  auto* c = GetAssetBundle(bundle);
  auto* e = c ? c->bundle().find(asset) : nullptr;
  return LoadAssetAsync(bundle, path, asset, e ? e->type : EntryType::Sound);
}
SceneObject* AssetManager::AsyncInstantiate(const std::shared_ptr<AssetLoad>& l) {
  auto* o = instance(dynamic_cast<SceneObject*>(GetAsyncObject(l)));
  if (o) o->setActive(true);
  return o;
}
