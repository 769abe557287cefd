#include "map/map_pieces.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "engine/render/ground_height.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "engine/template/template.h"

COMPONENT(MapView, Component, map, middle, reach)

static std::span<const u8> bytesOf(const Contents& map, sv name, EntryType type) {
  auto* e = map.bundle().find(name, type);
  return e ? e->bytes : std::span<const u8>{};
}
static Bytes heightsOf(const Contents& map) {  // of no use after they were read once
  auto* e = map.bundle().peek("heights", EntryType::Data);
  return e ? Bundle::unpack(*e) : Bytes{};
}
static Bytes tintsOf(const Contents& map) {
  auto* e = map.bundle().find("tints", EntryType::Texture);
  if (Contents* all = e ? nullptr : AssetManager::GetAssetBundle(AssetBundleID::WORLD))
    e = all->bundle().find("tints", EntryType::Texture);
  return e ? readPicture(e->bytes).pixels : Bytes{};
}

MapPieces::MapPieces(Contents& map) : _map(map), _terrain(heightsOf(map), tintsOf(map), bytesOf(map, "grass", EntryType::Data)) {
  auto text = bytesOf(map, "props", EntryType::Text);
  _props = readProps({reinterpret_cast<const char*>(text.data()), text.size()});
  for (auto& kind : _props.kinds) {  // the map's own come first
    Source& source = _sources.emplace_back();
    source.whole = _map.findTemplate(kind.name);
    if (!source.whole) source.whole = Template::find(kind.name);
    if (source.whole && !source.whole->root) source.whole = nullptr;
    source.mesh = static_cast<Mesh*>(_map.find(kind.name, EntryType::Mesh));
    if (!source.mesh && !source.whole) source.mesh = Mesh::find(kind.name);
    auto* part = source.whole ? source.whole->root->inside<MeshRenderer>(true) : nullptr;
    if (Mesh* seen = part ? part->mesh.get() : source.mesh) {
      Box3 b = seen->data.bounds;
      source.size = std::max({-b.min.x, b.max.x, -b.min.z, b.max.z, 0.f});
    }
  }
  auto tuft = [](size_t kind, size_t shape) { return Mesh::find(str("Tuft", kind, "-", shape)); };
  for (size_t kind = 0; tuft(kind, 0); ++kind) {
    auto& shapes = _tufts.emplace_back();
    while (Mesh* m = tuft(kind, shapes.size())) shapes.push_back(m->whole());
  }
}

SceneObject* MapPieces::show(std::function<MeshData()> make, Vec2i corner, SceneObject* parent, bool castsShadow) {
  MeshData data = make();
  if (data.indices.empty()) return nullptr;
  auto* o = new SceneObject;
  o->setParent(parent);
  o->setLocalPosition({f32(corner.x), 0, f32(corner.y)});
  auto* r = o->add<MeshRenderer>();
  for (size_t i = 0; i < data.parts.size(); ++i)  // the map's own materials come before those that everybody sees
    if (Asset* own = _map.find(data.parts[i].material, EntryType::Material)) {
      r->setMaterial(static_cast<Material*>(own), i);
      data.parts[i].material.clear();
    }
  r->mesh = _meshes.emplace_back(Mesh::of(std::move(data))).get();
  r->mesh->read = std::move(make);
  r->castsShadow = castsShadow;
  r->setStill(castsShadow);
  return o;
}
Material* MapPieces::GroundMaterial() const { return static_cast<Material*>(_map.find("ground", EntryType::Material)); }
SceneObject* MapPieces::MakeGround(Vec2i corner, i32 tiles, SceneObject* parent) {
  return show([=, this] { return _terrain.ground(corner, tiles, "ground"); }, corner, parent, true);
}
SceneObject* MapPieces::MakeGrass(Vec2i corner, i32 tiles, SceneObject* parent) {
  auto grass = [=, this] {
    std::vector<std::span<const MeshData>> kinds(_tufts.begin(), _tufts.end());
    return _terrain.grass(corner, tiles, kinds);
  };
  return show(grass, corner, parent, false);
}

SceneObject* MapPieces::MakeProp(const PropList::Placed& p, SceneObject* parent) {
  const Source& source = _sources[p.kind];
  SceneObject* o = nullptr;
  if (source.whole) {
    o = source.whole->make(parent);
  } else if (source.mesh) {
    o = new SceneObject(_props.kinds[p.kind].name);
    o->setParent(parent);
    auto* r = o->add<MeshRenderer>();
    r->mesh = source.mesh;
    r->setStill(true);
  }
  if (o) place(p, *o);
  return o;
}
void MapPieces::place(const PropList::Placed& p, SceneObject& o) const {
  const Source& source = _sources[p.kind];
  o.setLocalPosition(p.at);
  o.setLocalRotation(euler(p.yaw, 0, 0));
  o.setLocalScale((source.whole ? source.whole->root->localScale() : Vec3{1, 1, 1}) * p.size);
}

void MapView::onCreate() {
  Contents* opened = AssetManager::GetAssetBundle(map);
  if (!opened) throw std::runtime_error(str("the bundle of ", map, " is not open"));
  _pieces = std::make_shared<MapPieces>(*opened);
  the<GroundHeight>().at = [p = _pieces](f32 x, f32 z) { return p->terrain().height(x, z); };
  if (Template* light = opened->findTemplate(map)) light->make(object);

  constexpr i32 kGround = 16, kGrass = 8;  // tiles a piece
  auto each = [&](i32 tiles, auto make) {
    for (i32 z = i32(middle.y - reach) / tiles; z <= i32(middle.y + reach) / tiles; ++z)
      for (i32 x = i32(middle.x - reach) / tiles; x <= i32(middle.x + reach) / tiles; ++x) make(Vec2i{x * tiles, z * tiles});
  };
  each(kGround, [&](Vec2i corner) { _pieces->MakeGround(corner, kGround, object); });
  each(kGrass, [&](Vec2i corner) { _pieces->MakeGrass(corner, kGrass, object); });
  for (auto& p : _pieces->props().placed)
    if (std::abs(p.at.x - middle.x) < reach && std::abs(p.at.z - middle.y) < reach) _pieces->MakeProp(p, object);
}
void MapView::onDestroy() { the<GroundHeight>() = {}; }
