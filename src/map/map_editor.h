// The root of a map's scene: its tiles, and the 16 × 16 chunks into which ground and props are cut. Only the nine around what the
// camera looks at are shown; what stood on the others waits in a pool.
#pragma once
#include "engine/render/sprite.h"
#include "map/channels.h"
#include "map/map_pieces.h"
#include "map/tile_grid.h"

ENUM(MapPropType, Object, Effect, Grass)

struct MapEditor : Component {
  static constexpr i32 TERRAIN_CHUNK_TILES = 16, kChunks = TileGrid::MAP_SIZE / TERRAIN_CHUNK_TILES;
  static constexpr u8 kTerrainLayer = 8;
  static constexpr f32 kEnd = 253;  // of the ground: beyond it there are only holes

  std::string bundle;  // that holds the map
  Color _backgroundColor{0, 0, 0, 1};
  Ref<Vector2EventChannelSO> _updatePositionEvent{kMapPosition};
  Ref<BoolEventChannelSO> _updateSafeZoneEvent{kMapSafeZone};
  Signal<i32, bool> OnPlayBackground;  // for what plays the map's sounds

  const TileGrid& Tiles() const { return _attributes; }
  Vec3 GetHeight(Vec3) const;  // the same place on the ground; beyond the map as it was
  bool IsGrass(f32 x, f32 z) const;
  void UpdateAttribute(f32 x, f32 z, u8 attribute, bool apply);
  bool IsApplyHole(f32 x, f32 z) const;  // the ground is cut away there
  void ReadTiles();                      // as the map's file has them; what was changed since is forgotten

  void HandleMapState(bool detailed);  // the ground in full, or in plain colours
  void SetViewDistance(i32 percent);   // how far away things are still shown; 100: all that there are
  void SetQuality(i32 percent);        // of the ground
  void SetPropEnabled(MapPropType, bool enabled);
  bool IsPropEnabled(MapPropType t) const { return _propEnabled[size_t(t)]; }
  void DestroyObjectsInCoordinate(f32 x, f32 z);
  void PlayBackground(i32 id, bool loop) { OnPlayBackground.raise(id, loop); }
  void Clean();  // whatever waits in the pool

  void HandleUpdateCoordinate(f32 x, f32 z);
  void UpdateChunkVisibility(f32 x, f32 z);
  void MakePieces();                         // of the enabled chunks, nearest first, for a few milliseconds
  bool IsWhole() const { return _isWhole; }  // none are missing
  std::vector<Vec2i> EnabledChunks() const;

  void onCreate() override;
  void onFrame() override;
  void onDestroy() override;

 private:
  struct Placement {  // of a prop; valid: may be shown
    size_t index;
    Ref<SceneObject> instance;
    bool valid = true;
  };
  struct Chunk {
    Ref<SceneObject> object, grass;
    std::vector<Placement> objects, effects;
    bool enabled = false, isGrown = false;  // isGrown: has all the grass it will have
  };
  Chunk& at(Vec2i c) { return _mapChunks[size_t(c.x * kChunks + c.y)]; }
  void Enable(Vec2i);
  void Disable(Vec2i);
  void ShowNear();  // as the player moves
  void AskForPieces();
  // These give false when the time is up; then something has been made.
  bool ShowChunk(Vec2i, f64 until);
  bool ShowProps(Chunk&, MapPropType, f64 until);
  void HideProps(Chunk&, MapPropType);
  bool IsNear(const Placement&) const;
  void UpdateHoles(i32 x, i32 z);
  bool Spawn(std::vector<Placement>&, f64 until);  // those that are near; the others are parked
  void Make(Placement&);
  void Park(Placement&);

  TileGrid _attributes;
  std::unique_ptr<MapPieces> _pieces;
  std::vector<Chunk> _mapChunks;
  std::unique_ptr<Texture> _maskHolesTexture;                // a pixel a tile
  std::map<size_t, std::deque<Ref<SceneObject>>> _propPool;  // by kind of prop
  std::array<bool, 3> _propEnabled{true, true, true};
  Vec2 _player;
  bool _isWhole = true;
  f32 _viewDistance = INFINITY;  // tiles
};
