#include "map/map_editor.h"

#include "app/gameplay_settings.h"
#include "assets/asset_manager.h"
#include "data/settings.h"
#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "engine/physics/collider.h"
#include "engine/render/ground_height.h"
#include "map/channels.h"
#include "map/world_manager.h"
#include "units/viewport_manager.h"

COMPONENT(MapEditor, Component, bundle, _backgroundColor, _updatePositionEvent, _updateSafeZoneEvent)

void MapEditor::onCreate() {
  Contents* map = AssetManager::GetAssetBundle(bundle);
  if (!map) throw std::runtime_error(str("the bundle of the map ", bundle, " is not open"));
  _pieces = std::make_unique<MapPieces>(*map);
  _mapChunks.resize(kChunks * kChunks);
  _maskHolesTexture = std::make_unique<Texture>();
  _maskHolesTexture->width = _maskHolesTexture->height = TileGrid::MAP_SIZE;
  _maskHolesTexture->smooth = false;
  _maskHolesTexture->alpha.resize(TileGrid::MAP_SIZE * TileGrid::MAP_SIZE);
  ReadTiles();
  HandleMapState(SettingsManager::GetBool(SettingId::MapDisplay));
  SetQuality(SettingsManager::GetInt(SettingId::TerrainQuality));
  SetViewDistance(SettingsManager::GetInt(SettingId::MapObjectDistance));
  auto& props = _pieces->props();
  for (size_t i = 0; i < props.placed.size(); ++i) {
    Tile tile = tileAt(props.placed[i].at);
    Chunk& chunk = at({tile.x / TERRAIN_CHUNK_TILES, tile.y / TERRAIN_CHUNK_TILES});
    (props.kinds[props.placed[i].kind].type == "Effect" ? chunk.effects : chunk.objects).push_back({i, {}, true});
  }
  the<GroundHeight>().at = [this](f32 x, f32 z) { return _pieces->terrain().height(x, z); };
  _propEnabled = {SettingsManager::GetBool(SettingId::MapObjectDisplay), true,
                  SettingsManager::GetBool(SettingId::MapGrassDisplay)};
  auto* ground = new SceneObject("ground");
  ground->setParent(object);
  ground->layer = kTerrainLayer;
  ground->add<TerrainCollider>();
  WorldManager::SetMapScene(this);
  the<WorldManager>().OnUpdateCoordinate.on(this, &MapEditor::HandleUpdateCoordinate);
  auto& display = the<GameplaySettingsEvents>();
  display.OnTerrainState.on(this, &MapEditor::HandleMapState);
  display.OnTerrainQuality.on(this, &MapEditor::SetQuality);
  display.OnMapObjectViewDistance.on(this, &MapEditor::SetViewDistance);
  display.OnMapObjectsState.on(this, [this](bool on) { SetPropEnabled(MapPropType::Object, on); });
  display.OnMapGrassState.on(this, [this](bool on) { SetPropEnabled(MapPropType::Grass, on); });
}
void MapEditor::onDestroy() {
  Clean();
  the<GroundHeight>() = {};
}

Vec3 MapEditor::GetHeight(Vec3 p) const {
  if (!(p.x >= 0 && p.x < TileGrid::MAP_SIZE && p.z >= 0 && p.z < TileGrid::MAP_SIZE)) return p;
  return {p.x, _pieces->terrain().height(p.x, p.z), p.z};
}
bool MapEditor::IsGrass(f32 x, f32 z) const { return _pieces->terrain().hasGrass(x, z); }

// ---- tiles
void MapEditor::ReadTiles() {
  Contents* map = AssetManager::GetAssetBundle(bundle);
  if (!map) return;
  _attributes = {};
  if (auto* tiles = map->bundle().find("tiles", EntryType::Data)) _attributes.Load(tiles->bytes);
  for (i32 z = 0; z < TileGrid::MAP_SIZE; ++z)
    for (i32 x = 0; x < TileGrid::MAP_SIZE; ++x) UpdateHoles(x, z);
}
void MapEditor::UpdateAttribute(f32 x, f32 z, u8 attribute, bool apply) {
  if (_attributes.Update(x, z, attribute, apply)) UpdateHoles(i32(x), i32(z));
}
bool MapEditor::IsApplyHole(f32 x, f32 z) const { return _attributes.Get(x, z) & TileType::Hole || x >= kEnd || z >= kEnd; }
void MapEditor::UpdateHoles(i32 x, i32 z) {
  _maskHolesTexture->alpha[size_t(z * TileGrid::MAP_SIZE + x)] = IsApplyHole(f32(x), f32(z)) ? 0 : 255;
  _maskHolesTexture->touch(x, z, 1, 1);
  ++_maskHolesTexture->version;
}
void MapEditor::HandleMapState(bool detailed) {
  Material* ground = _pieces->GroundMaterial();
  if (!ground) return;
  ground->setShader(detailed ? "GroundHoles" : "GroundPlain");
  ground->set(Material::id("_MaskTex"), Ref<Texture>(_maskHolesTexture.get()));
}
void MapEditor::SetQuality(i32 percent) {
  if (Material* ground = _pieces->GroundMaterial()) ground->set(Material::id("_Fine"), clamp01(f32(percent) / 100));
}

// ---- chunks
void MapEditor::HandleUpdateCoordinate(f32 x, f32 z) {
  _updatePositionEvent->RaiseEvent({x, z});
  UpdateChunkVisibility(x, z);
  _updateSafeZoneEvent->RaiseEvent(_attributes.Get(x, z) & TileType::Safe);
}

void MapEditor::UpdateChunkVisibility(f32 x, f32 z) {
  constexpr f32 kAhead = 4;  // tiles: the way the camera looks
  auto chunkAt = [](f32 v) { return std::clamp(saturate<i32>(std::floor(v)), 0, TileGrid::MAP_SIZE - 1) / TERRAIN_CHUNK_TILES; };
  Vec2i middle{chunkAt(x - kAhead), chunkAt(z + kAhead)};
  _player = {x, z};
  auto isWanted = [&](Vec2i c) { return std::abs(c.x - middle.x) <= 1 && std::abs(c.y - middle.y) <= 1; };
  for (Vec2i c : EnabledChunks())
    if (!isWanted(c)) Disable(c);
  if (_viewDistance < INFINITY) ShowNear();
  for (i32 i = std::max(middle.x - 1, 0); i <= std::min(middle.x + 1, kChunks - 1); ++i)
    for (i32 k = std::max(middle.y - 1, 0); k <= std::min(middle.y + 1, kChunks - 1); ++k)
      if (!at({i, k}).enabled) Enable({i, k});
  AskForPieces();
}
std::vector<Vec2i> MapEditor::EnabledChunks() const {
  std::vector<Vec2i> all;
  for (i32 i = 0; i < i32(_mapChunks.size()); ++i)
    if (_mapChunks[size_t(i)].enabled) all.push_back({i / kChunks, i % kChunks});
  return all;
}

void MapEditor::Enable(Vec2i c) {
  Vec2i corner{c.x * TERRAIN_CHUNK_TILES, c.y * TERRAIN_CHUNK_TILES};
  at(c).enabled = true;
  _isWhole = false;
  ViewportManager::HandleLoadChunk(corner.x, corner.y, corner.x + TERRAIN_CHUNK_TILES, corner.y + TERRAIN_CHUNK_TILES);
}
void MapEditor::Disable(Vec2i c) {
  Chunk& chunk = at(c);
  chunk.enabled = false;
  if (chunk.object) chunk.object->setActive(false);
  for (auto type : {MapPropType::Object, MapPropType::Effect, MapPropType::Grass}) HideProps(chunk, type);
}

// ---- their pieces: a few a frame, where scenes are made in steps, too
void MapEditor::AskForPieces() {
  if (!_isWhole && the<Scenes>().step == 0) MakePieces();
}
void MapEditor::onFrame() {
  if (!_isWhole) MakePieces();
}
void MapEditor::MakePieces() {
  constexpr f64 kAtOnce = 0.004;  // seconds
  const f64 until = the<Scenes>().step > 0 ? Clock::real() + kAtOnce : std::numeric_limits<f64>::infinity();
  auto chunks = EnabledChunks();
  std::ranges::stable_sort(chunks, {}, [&](Vec2i c) {
    return length((Vec2{f32(c.x), f32(c.y)} + Vec2{0.5f, 0.5f}) * f32(TERRAIN_CHUNK_TILES) - _player);
  });
  _isWhole = std::ranges::all_of(chunks, [&](Vec2i c) { return ShowChunk(c, until); });
  if (_isWhole && !chunks.empty()) _updatePositionEvent->RaiseEvent(_player);  // a roof may be above
}
bool MapEditor::ShowChunk(Vec2i c, f64 until) {
  Chunk& chunk = at(c);
  if (!chunk.object) {
    chunk.object = _pieces->MakeGround({c.x * TERRAIN_CHUNK_TILES, c.y * TERRAIN_CHUNK_TILES}, TERRAIN_CHUNK_TILES, object);
    if (Clock::real() >= until) return false;
  }
  chunk.object->setActive(true);
  constexpr MapPropType kAll[] = {MapPropType::Object, MapPropType::Effect, MapPropType::Grass};
  return std::ranges::all_of(kAll, [&](MapPropType type) { return ShowProps(chunk, type, until); });
}

// ---- props
void MapEditor::SetPropEnabled(MapPropType type, bool enabled) {
  _propEnabled[size_t(type)] = enabled;
  for (auto& chunk : _mapChunks)
    if (!enabled) HideProps(chunk, type);
  _isWhole = false;
  AskForPieces();
}
void MapEditor::SetViewDistance(i32 percent) {
  constexpr f32 kLeast = 3, kMost = 15;  // tiles; the corners of the screen are 12 away
  _viewDistance = percent >= 100 ? INFINITY : mix(kLeast, kMost, clamp01(f32(percent) / 100));
  ShowNear();
}
void MapEditor::ShowNear() {
  _isWhole = false;
  AskForPieces();
}
bool MapEditor::IsNear(const Placement& p) const {
  auto& placed = _pieces->props().placed[p.index];
  return !(distance(Vec2{placed.at.x, placed.at.z}, _player) - _pieces->size(placed) > _viewDistance);
}
bool MapEditor::ShowProps(Chunk& chunk, MapPropType type, f64 until) {
  if (!IsPropEnabled(type)) return true;
  if (type != MapPropType::Grass) return Spawn(type == MapPropType::Object ? chunk.objects : chunk.effects, until);
  if (chunk.grass) chunk.grass->setActive(true);
  if (std::exchange(chunk.isGrown, true)) return true;
  Vec3 corner = chunk.object->localPosition();
  chunk.grass = _pieces->MakeGrass({i32(corner.x), i32(corner.z)}, TERRAIN_CHUNK_TILES, object);
  return Clock::real() < until;
}
void MapEditor::HideProps(Chunk& chunk, MapPropType type) {
  if (type == MapPropType::Grass) {
    if (chunk.grass) chunk.grass->setActive(false);
    return;
  }
  for (auto& p : type == MapPropType::Object ? chunk.objects : chunk.effects) Park(p);
}
bool MapEditor::Spawn(std::vector<Placement>& placements, f64 until) {
  for (auto& p : placements) {
    if (!IsNear(p)) Park(p);
    if (p.instance || !p.valid || !IsNear(p)) continue;
    Make(p);
    if (p.instance && Clock::real() >= until) return false;
  }
  return true;
}
void MapEditor::Make(Placement& p) {
  auto& placed = _pieces->props().placed[p.index];
  auto& parked = _propPool[placed.kind];
  for (; !p.instance && !parked.empty(); parked.pop_front()) p.instance = parked.front();  // some have gone by themselves
  if (p.instance) {
    _pieces->place(placed, *p.instance);
    p.instance->setActive(true);
  } else {
    p.instance = _pieces->MakeProp(placed, object);
  }
}
void MapEditor::Park(Placement& p) {
  if (!p.instance) return;
  p.instance->setActive(false);
  _propPool[_pieces->props().placed[p.index].kind].push_back(std::exchange(p.instance, {}));
}
void MapEditor::DestroyObjectsInCoordinate(f32 x, f32 z) {
  Tile tile = tileAt({x, 0, z});
  Chunk& chunk = at({tile.x / TERRAIN_CHUNK_TILES, tile.y / TERRAIN_CHUNK_TILES});
  for (auto* list : {&chunk.objects, &chunk.effects})
    for (auto& p : *list) {
      if (tileAt(_pieces->props().placed[p.index].at) != tile) continue;
      p.valid = false;
      Park(p);
    }
}
void MapEditor::Clean() {
  for (auto& [kind, parked] : _propPool)
    for (auto& o : parked)
      if (o) destroy(o.get());
  _propPool.clear();
}
