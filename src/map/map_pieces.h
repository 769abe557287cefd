// The picture of a map, piece by piece: its ground, the grass on it and what stands there, made from the opened bundle.
#pragma once
#include "engine/bundle/contents.h"
#include "engine/core/object.h"
#include "engine/model/props.h"
#include "engine/model/terrain.h"
#include "engine/render/mesh.h"

class MapPieces {
 public:
  explicit MapPieces(Contents&);  // throws when the bundle has no ground; must end before it is closed

  const Terrain& terrain() const { return _terrain; }
  const PropList& props() const { return _props; }
  Material* GroundMaterial() const;  // shared by all of the ground; none when the map has none of its own

  // Squares of the map as objects of their own, at their corner. Grass: none where nothing grows.
  SceneObject* MakeGround(Vec2i corner, i32 tiles, SceneObject* parent);
  SceneObject* MakeGrass(Vec2i corner, i32 tiles, SceneObject* parent);
  SceneObject* MakeProp(const PropList::Placed&, SceneObject* parent);                  // none: nothing has that name
  f32 size(const PropList::Placed& p) const { return _sources[p.kind].size * p.size; }  // from its middle, tiles
  void place(const PropList::Placed&, SceneObject&) const;                              // one that was made for another place

 private:
  SceneObject* show(std::function<MeshData()> make, Vec2i corner, SceneObject* parent, bool castsShadow);  // none: it is empty
  struct Source {                                                                                          // of a kind of prop
    Template* whole = nullptr;
    Mesh* mesh = nullptr;
    f32 size = 0;
  };
  Contents& _map;
  Terrain _terrain;
  PropList _props;
  std::vector<Source> _sources;
  std::vector<std::vector<MeshData>> _tufts;  // by kind, each in several shapes
  std::vector<std::unique_ptr<Mesh>> _meshes;
};

struct MapView : Component {  // all that lies near one place, for scenes without a player
  std::string map;            // id of an opened bundle
  Vec2 middle{128, 128};
  f32 reach = 30;  // tiles

  void onCreate() override;
  void onDestroy() override;

 private:
  std::shared_ptr<MapPieces> _pieces;
};
