// Which map is there, and how one takes another's place. Also the door to all questions about its ground: without a map they are
// answered as for a place where nobody can stand.
// MapEditor shows the chunks around the player, WorldData says what the client knows of maps by their numbers.
#pragma once
#include "assets/asset_bundle_id.h"
#include "engine/core/client.h"
#include "map/tile_grid.h"

class InPacket;
struct MapEditor;
struct WorldLoader;
struct WorldUnit;

class WorldManager : public Thing {  // the<WorldManager>()
 public:
  // See also WorldLoadingEvents (app/world_loading.h) and WorldEvents (ui/world_events.h): safe zone, first map ready.
  Signal<u16> OnUnloadMap;           // the old map's number
  Signal<u16> OnLoadNewMapFinished;  // not when the same map is entered again
  Signal<u16> OnLoadMapFinished;
  Signal<Color> OnSetBackgroundColor;
  Signal<f32, f32> OnUpdateCoordinate;  // x, z: the local player's place has been looked at anew

  static u16 World() { return self()._world; }  // WorldData::kNoWorld without a map
  static i32 GetDisplayWorld() { return World() + 1; }
  static u8 ElementalAttribute() { return self()._elementalAttribute; }
  static bool IsLoading() { return self()._loading || self()._begins; }
  static bool IsSafe() { return self()._isSafe; }  // the local player, as of its last step

  void Init();
  static void StartLoading();  // of the map that the user manager names; takes the place of a load under way
  static void StartServerMove();
  static void ClearWorld(bool isMapChange);
  static void ChangeCoordinate(f32 x, f32 z);
  static void UpdateSafeStatus(bool);
  static void UpdateLoadingText(i32 textId);
  static void UpdateLoadingStep();

  static MapEditor* GetMapScene();
  static void SetMapScene(MapEditor*);
  static void PlayBackground(i32 id, bool loop);
  static void DestroyObjectsInCoordinate(f32 x, f32 z);

  static const TileGrid* Tiles();  // none without a map
  static u8 GetAttribute(f32 x, f32 z);
  static bool IsSafeZone(f32 x, f32 z);
  static bool IsHoleZone(f32 x, f32 z);
  static bool IsWalkZone(f32 x, f32 z, i32 type);
  static bool IsGrassFloor(f32 x, f32 z);
  static bool IsWall(Vec3 a, Vec3 b, bool target);
  static bool IsWall(const WorldUnit* a, const WorldUnit* b);
  static Vec3 GetHeight(Vec3);  // the same place on the ground
  static Vec3 GetHeight(f32 x, f32 z) { return GetHeight({x, 0, z}); }
  static void UpdateAttribute(f32 x, f32 z, u8 attribute, bool apply);
  static void HandleZoneAttribute(InPacket&);

 private:
  friend struct WorldLoader;
  static WorldManager& self() { return the<WorldManager>(); }
  void HandleLoadScene(i32 scene);
  static void LoadWorldFinish();

  u16& _world = the<CurrentContent>().world;
  u8 _elementalAttribute = 0;
  bool _loading = false, _isSafe = false;
  bool _begins = false;  // the player is not yet where the server has him
  Ref<MapEditor> _mapScene;
  Ref<WorldLoader> _loader;
};
