#include "map/world_manager.h"

#include "app/world_loading.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/object_pool.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "engine/render/light.h"
#include "engine/template/template.h"
#include "events/castle_siege_props.h"
#include "events/wildspire.h"
#include "map/gate_manager.h"
#include "map/map_editor.h"
#include "map/map_mood.h"
#include "map/world_data.h"
#include "net/login_data.h"
#include "net/packet_receiver.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

struct WorldLoader : Component {  // survives the scenes; runs the one load there is
  RoutineHandle _loadRoutine;
  Ref<SceneObject> _map;
  u16 _opened = WorldData::kNoWorld;  // whose bundles are

  void Begin() {
    _loadRoutine.stop();
    _loadRoutine = start(_LoadWorld());
  }
  void UnloadMapScene() {
    if (_map) destroy(_map.get());
    WorldManager::self()._mapScene = {};
  }

 private:
  Routine _LoadWorld() {
    auto& w = the<WorldManager>();
    auto& user = the<UserManager>();
    WorldManager::UpdateLoadingText(1807);
    co_await nextFrame();
    const u16 map = WorldData::GetRealMapID(user.World).first;
    if (w._world == map && !w._loading) {  // a load that was broken off has left no map
      for (int i = 0; i < 4; ++i) WorldManager::UpdateLoadingStep();
    } else {
      w._loading = true;
      WorldManager::UpdateLoadingText(1806);
      WorldManager::ClearWorld(true);
      if (w._mapScene) w._mapScene->Clean();
      UnloadMapScene();
      co_await nextFrame();  // what was destroyed is gone then, and with it the last use of what its bundles hold
      w.OnUnloadMap.raise(w._world);
      if (w._world != WorldData::kNoWorld || _opened != map)  // outside the last one stays: most come back to it
        for (sv edition : {"", "_c"}) AssetManager::UnloadAssetBundle(str(AssetBundleID::WORLD, _opened + 1, edition), true);
      PoolManager::ClearAllPools();
      WorldManager::UpdateLoadingStep();
      WorldManager::UpdateLoadingText(1808);
      w._world = _opened = map;
      auto& loading = the<WorldLoadingEvents>();
      loading.IsDownloading = false;
      loading.OnBeginDownload.raise();
      while (loading.IsDownloading) co_await nextFrame();
      co_await ReadPieces();
      LoadMapScene();
      co_await nextFrame();
      w.OnSetBackgroundColor.raise(w._mapScene ? w._mapScene->_backgroundColor : Color{0, 0, 0, 1});
      WorldManager::UpdateLoadingStep();
      WorldManager::UpdateLoadingText(1810);
      if (w._world == WorldData::kSinkingRing)
        if (auto* ring = Wildspire::Instance()) ring->InitObjects();
      WorldManager::UpdateLoadingStep();
      w.OnLoadNewMapFinished.raise(w._world);
    }
    w._loading = w._begins = false;
    WorldManager::UpdateLoadingText(1809);
    GateManager::GenerateGates();
    WorldManager::UpdateLoadingStep();
    WorldManager::UpdateSafeStatus(WorldManager::IsSafeZone(user.X, user.Y));
    WorldManager::LoadWorldFinish();
    for (auto* scene = w._mapScene.get(); scene && !scene->IsWhole(); scene = w._mapScene.get()) {
      scene->MakePieces();
      co_await nextFrame();
    }
    WorldManager::UpdateLoadingStep();
    w.OnLoadMapFinished.raise(w._world);
    the<WorldLoadingEvents>().OnDisplayLoading.raise(false);
  }
  static std::string MapBundle() {
    std::string classic = AssetBundleID::CURRENT_CLASSIC_WORLD();
    return AssetManager::HasAssetBundle(classic) ? classic : AssetBundleID::CURRENT_WORLD();
  }
  Routine ReadPieces() {           // some a frame: all at once would take several
    constexpr f64 kAtOnce = 0.01;  // seconds
    auto* map = AssetManager::GetAssetBundle(MapBundle());
    auto bundle = map ? map->kept() : nullptr;
    f64 until = Clock::real() + kAtOnce;
    for (size_t i = 0; bundle && i < bundle->entries().size(); ++i) {
      auto& e = bundle->entries()[i];
      if (e.type != EntryType::Mesh && e.type != EntryType::Data) continue;
      if (Clock::real() >= until) {
        co_await nextFrame();
        until = Clock::real() + kAtOnce;
        map = AssetManager::GetAssetBundle(MapBundle());
        if (!map || map->kept() != bundle) co_return;
      }
      if (e.type == EntryType::Mesh) map->find(e.name, e.type);
      else bundle->find(e.name, e.type);  // unpacks it
    }
  }
  void LoadMapScene() {  // all scenes of the map's bundle, beside the current one
    std::string bundle = MapBundle();
    for (auto& name : AssetManager::GetAllAssetBundleScenes(bundle).value_or(std::vector<std::string>{})) {
      Template* t = AssetManager::GetAssetBundle(bundle)->findTemplate(name);
      if (!t || !t->root) continue;
      if (!_map) _map = the<Scenes>().addEmpty("map");
      t->make(_map.get());
      _map->setActive(false);
      _map->getOrAdd<MapEditor>()->bundle = bundle;
      _map->setActive(true);
      _map->get<MapEditor>()->_backgroundColor = the<Lights>().map().fog;  // that light is on now
    }
    if (_map) AddMapMood(*_map, AssetManager::LoadTextAsset(AssetBundleID::WORLD, "", "maps"), WorldManager::GetDisplayWorld());
  }
};
COMPONENT(WorldLoader, Component)

void WorldManager::Init() {
  _world = WorldData::kNoWorld;
  SceneLoader::OnLoadScene().on(this, &WorldManager::HandleLoadScene);
  auto* o = new SceneObject("world loader");
  the<Scenes>().keep(o);
  _loader = o->add<WorldLoader>();
}

void WorldManager::HandleLoadScene(i32 scene) {
  if (scene != SceneLoader::kGameplay) ClearWorld(false);
  _world = WorldData::kNoWorld;
  if (scene == SceneLoader::kGameplay) StartLoading();
}

void WorldManager::StartLoading() {
  auto& w = self();
  auto& user = the<UserManager>();
  u16 map;
  std::tie(map, w._elementalAttribute) = WorldData::GetRealMapID(user.World);
  if (w._world != map) the<WorldLoadingEvents>().OnDisplayLoading.raise(true);
  else if (user.IsLoadingWorld && w._mapScene) w._mapScene->ReadTiles();  // walls of another channel, or that have fallen since
  if (!w._loader) return;
  w._begins = true;
  w._loader->Begin();
}
void WorldManager::StartServerMove() { the<WorldLoadingEvents>().OnDisplayLoading.raise(true); }

void WorldManager::ClearWorld(bool isMapChange) {
  PoolManager::ClearPool(AssetBundleID::CURRENT_WORLD());
  PoolManager::ClearPool(AssetBundleID::CURRENT_CLASSIC_WORLD());
  the<AI_CastleSiegeManager>().Reset();
  GateManager::CleanGates();
  auto& w = self();
  if (isMapChange || !w._loader) return;
  w._loader->_loadRoutine.stop();  // its map would come into a scene that has none
  w._loading = w._begins = false;
  w._loader->UnloadMapScene();
}

void WorldManager::LoadWorldFinish() {
  if (!SceneLoader::IsGameplay()) return;
  ViewportManager::CreateMe();
  auto& user = the<UserManager>();
  if (user.IsLoadingWorld) {
    OutPacket::SendSimple(PacketCode::LOADED_WORLD_SCENE);
    user.IsLoadingWorld = false;
    the<WorldEvents>().OnSceneSafeLoad.raise();
    the<LoginData>().MetricResult.reset();
  }
  ViewportManager::UpdateUnitOnWorldChange();
}

void WorldManager::UpdateSafeStatus(bool safe) {
  self()._isSafe = safe;
  the<WorldEvents>().OnSafeZone.raise(safe, World());
}
void WorldManager::ChangeCoordinate(f32 x, f32 z) {
  if (bool safe = IsSafeZone(x, z); safe != IsSafe()) UpdateSafeStatus(safe);
  self().OnUpdateCoordinate.raise(x, z);
}
void WorldManager::UpdateLoadingText(i32 id) { the<WorldLoadingEvents>().OnUpdateLoadingText.raise(TextManager::GetText(id)); }
void WorldManager::UpdateLoadingStep() { the<WorldLoadingEvents>().OnUpdateLoadingStep.raise(); }

MapEditor* WorldManager::GetMapScene() { return self()._mapScene.get(); }
void WorldManager::SetMapScene(MapEditor* map) { self()._mapScene = map; }
void WorldManager::PlayBackground(i32 id, bool loop) {
  if (auto* m = GetMapScene()) m->PlayBackground(id, loop);
}
void WorldManager::DestroyObjectsInCoordinate(f32 x, f32 z) {
  if (auto* m = GetMapScene()) m->DestroyObjectsInCoordinate(x, z);
}

const TileGrid* WorldManager::Tiles() { return GetMapScene() ? &GetMapScene()->Tiles() : nullptr; }
u8 WorldManager::GetAttribute(f32 x, f32 z) { return Tiles() ? Tiles()->Get(x, z) : TileType::NotWalk; }
bool WorldManager::IsSafeZone(f32 x, f32 z) { return Tiles() && Tiles()->Get(x, z) & TileType::Safe; }
bool WorldManager::IsHoleZone(f32 x, f32 z) { return Tiles() && Tiles()->Get(x, z) & TileType::Hole; }
bool WorldManager::IsWalkZone(f32 x, f32 z, i32 type) { return Tiles() && Tiles()->IsWalkZone(x, z, type); }
bool WorldManager::IsGrassFloor(f32 x, f32 z) { return GetMapScene() && GetMapScene()->IsGrass(x, z); }
bool WorldManager::IsWall(Vec3 a, Vec3 b, bool target) { return !Tiles() || Tiles()->IsWall(a, b, target); }
bool WorldManager::IsWall(const WorldUnit* a, const WorldUnit* b) {
  return !a || !b || IsWall(a->object->position(), b->object->position(), true);
}
Vec3 WorldManager::GetHeight(Vec3 p) { return GetMapScene() ? GetMapScene()->GetHeight(p) : p; }
void WorldManager::UpdateAttribute(f32 x, f32 z, u8 attribute, bool apply) {
  if (auto* m = GetMapScene()) m->UpdateAttribute(x, z, attribute, apply);
}

void WorldManager::HandleZoneAttribute(InPacket& p) {
  u8 attribute = p.GetUInt8();
  bool apply = p.GetBool();
  i32 x1 = p.GetInt32(), z1 = p.GetInt32(), x2 = p.GetInt32(), z2 = p.GetInt32();
  constexpr i32 kLast = TileGrid::MAP_SIZE - 1;  // a range may name billions of tiles beyond the map
  for (i32 x = std::max(x1, 0); x <= std::min(x2, kLast); ++x)
    for (i32 z = std::max(z1, 0); z <= std::min(z2, kLast); ++z) UpdateAttribute(f32(x), f32(z), attribute, apply);
}

PACKETS(Always, {ZONE_ATTRIBUTE, WorldManager::HandleZoneAttribute})
