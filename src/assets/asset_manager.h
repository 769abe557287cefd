// The one door to the game's content: bundles that were downloaded and opened, by id, and the built-in resources.
// Inside a bundle an asset is found by its name alone; the path counts for built-in resources and pool keys.
// What is missing is none, without a report.
#pragma once
#include "assets/channel.h"
#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"

struct Material;
struct Sprite;
struct Texture;

ENUM(CursorType, Idle, Press, Npc, Attack01, Attack02, Loot, Error, Repair, Disassemble, NoDisassemble, SitDown, LeanAgainst,
     AddIn, Pandora, Null)

struct AssetLoad : Operation {
  Ref<Thing> asset;  // a template's object, a sprite, a sound …
};

class AssetManager {
 public:
  // ---- opened bundles
  static void AddAssetBundle(sv id,
                             std::shared_ptr<Bundle>);  // in place of an older one, whose objects go; none: known, but empty
  static Contents* GetAssetBundle(sv id);
  static bool HasAssetBundle(sv id);
  static void UnloadAssetBundle(sv id, bool unloadAll);  // false: what was loaded from it stays
  static std::optional<std::vector<std::string>> GetAllAssetBundleScenes(sv id);
  static Signal<sv>& OnAddAssetBundle() { return self()._added; }

  // ---- objects
  static SceneObject* LoadObjectAsset(sv bundle, sv path, sv asset, bool instantiate = true, bool fromResources = false);
  static SceneObject* LoadObjectAssetPool(sv bundle, sv path, sv asset);
  static SceneObject* LoadEffectTemplate(sv asset, sv path, bool pool);
  static SceneObject* LoadTemplate(sv path);  // a new instance of a built-in one

  // ---- pictures
  static Sprite* LoadSpriteFromBundle(sv bundle, sv path, sv asset);
  static Sprite* LoadSprite(sv bundle, sv path, sv atlas, sv sprite);  // the first atlas asked for serves all later calls
  static std::pair<bool, Sprite*> LoadStoredSprite(sv bundle, sv path, sv asset, sv sprite);
  static Sprite* LoadStorageSkill(u16 skill);
  static Sprite* LoadStorageBuff(u16 buff);
  static Sprite* LoadCharacterIcon(i32 classId);
  static Sprite* LoadMiniMap(i32 map);
  static Sprite* LoadMiniMapClassic(i32 map);
  static Material* LoadMaterialFromBundle(sv bundle, sv path, sv asset);
  static Texture* GetCursor(CursorType);

  // ---- sounds and texts
  static Asset* LoadClipFromBundle(sv bundle, sv path, sv asset);
  static std::optional<std::vector<std::string>> LoadText(sv bundle, sv path, sv asset);  // its lines
  static std::string LoadTextAsset(sv bundle, sv path, sv asset);

  // ---- later
  static std::shared_ptr<AssetLoad> LoadAssetAsync(sv bundle, sv path, sv asset, EntryType = EntryType::Template);
  static std::shared_ptr<AssetLoad> LoadClipAsync(sv bundle, sv path, sv asset);  // whatever its type
  static Thing* GetAsyncObject(const std::shared_ptr<AssetLoad>& l) { return l && l->done ? l->asset.get() : nullptr; }
  static SceneObject* AsyncInstantiate(const std::shared_ptr<AssetLoad>&);

  template <class T>
  static T* LoadChannelSO(sv path, sv name) {
    return name.empty() ? nullptr : T::find(path.empty() ? std::string(name) : str(path, "/", name));
  }

 private:
  struct Opened {
    Contents* contents = nullptr;
    Ref<Texture> atlas;
  };
  static AssetManager& self() { return the<AssetManager>(); }
  static Asset* LoadAsset(sv bundle, sv asset, EntryType);
  std::map<std::string, Opened, std::less<>> _assetBundles;
  Signal<sv> _added;
};
