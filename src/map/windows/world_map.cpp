// The whole map as one picture: who and what is where. A click on it walks there.
#include "map/windows/world_map.h"
#include "units/channels.h"

#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/language.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "map/tile_grid.h"
#include "map/windows/map_icon.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "social/party_manager.h"
#include "ui/effects.h"
#include "ui/language_listener.h"
#include "ui/tooltip.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(UIMiniMapObject, PointerTarget, Text, Icon)

void UIMiniMapObject::SetToolTip(std::string s) {
  ToolTip = std::move(s);
  Icon->hits = !ToolTip.empty();
}
void UIMiniMapObject::SetText(std::string s, Color c) {
  Text->set(std::move(s));
  Text->setColor(c);
}
void UIMiniMapObject::SetIcon(const std::vector<Ref<Sprite>>& all, size_t index) {
  Icon->setSprite(all.empty() ? nullptr : all[index < all.size() ? index : 0]);
  Icon->setNativeSize();
}
void UIMiniMapObject::onPointerDown(PointerEvent&) {
  auto* tips = UIToolTipManager::Instance();
  if (ToolTip.empty() || !tips || tips->CurrentParent() == object) return;
  tips->CreateToolTip(object, true);
  tips->SetText(ToolTip);
}
void UIMiniMapObject::onPointerUp(PointerEvent&) {
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
}

namespace {
const Color kOwn = colorOf(0x00FF9CFF), kWayOut = colorOf(0xFFFFAAFF), kPlace = colorOf(0xF3ECDDFF);

struct UIMap : PointerTarget {
  using Mark = UIMiniMapObject;
  static constexpr sv Key = "Map(Template)";
  Need<UIWindow> _window;
  Ref<Vector3EventChannelSO> _terrainClickEvent{kTerrainClick};
  std::vector<Ref<Image>> _mapImage;  // the marks go onto the first one
  Need<::Template> Template;
  std::vector<Ref<::Sprite>> CommonSprite, Sprite, SpotSprite, MiningSprite;
  Need<UIZoomInOut> _zoomInOut;

  void onCreate() override {
    if (_mapImage.empty() || !_mapImage[0]) throw std::runtime_error("the large map has no picture");
    _window->OnStateChangeEvent.on(this, [this](bool open) { open ? Show() : Hide(); });
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _window->Hide(); });
    the<WorldEvents>().OnPartyLeave.on(this, [this] { RemoveType(Mark::PartyMember); });
    the<CharacterManager>().UpdateWorldSpotEvent.on(this, &UIMap::UpdateWorldSpot);
    FollowLanguage(this, [this] {
      if (_own) _own->SetText(TextManager::GetText(1582), kOwn);
      IsSpotLoaded = false;
      UpdateWorldSpot();
    });
    auto& hub = the<MiniMapManager>();
    hub.AddUnitEvent.on(this, &UIMap::AddUnit);
    hub.RemoveUnitEvent.on(this, [this](u32 index) {
      RemoveFirst([&](Mark& m) { return m.Type == Mark::Unit && m.ObjectBase && m.ObjectBase->ID == index; });
    });
    hub.AddGateEvent.on(this, &UIMap::AddGate);
    hub.RemoveGatesEvent.on(this, [this] { RemoveType(Mark::Gate); });
    hub.AddDataEvent.on(this, &UIMap::AddData);
    hub.RemoveDataEvent.on(this, [this] { RemoveType(Mark::Data); });
    hub.RemoveOneDataEvent.on(this, [this](const MiniMapData& d) {
      RemoveFirst([&](Mark& m) { return m.Type == Mark::Data && m.Position == Vec3{d.X, 0, d.Y} && m.ToolTip == d.Name; });
    });
    hub.AddMiningAreaEvent.on(this, &UIMap::AddMiningArea);
    hub.RemoveMiningAreaEvent.on(
        this, [this](u16 index) { RemoveFirst([&](Mark& m) { return m.Type == Mark::MiningArea && m.MiningIndex == index; }); });
    hub.AddPartyMemberEvent.on(this, &UIMap::AddPartyMember);
  }
  void onDestroy() override {
    Remove([](Mark&) { return true; });
  }

  // ---- the window
  void Show() {
    for (auto& i : _mapImage)
      if (i) i->setSprite(AssetManager::LoadMiniMap(WorldManager::GetDisplayWorld()));
    _zoomInOut->setEnabled(true);
    if (!_mapImage[0]->sprite) return;
    RemoveType(Mark::PartyMember);
    if (WorldManager::World() != the<CharacterManager>().WorldSpot || !IsSpotLoaded) {
      RemoveType(Mark::Spot);
      IsSpotLoaded = false;
      the<CharacterManager>().SendWorldSpot(WorldManager::World());
    }
    OutPacket(PacketCode::MINIMAP).AddBool(true).Send();
  }
  void Hide() { OutPacket(PacketCode::MINIMAP).AddBool(false).Send(); }
  void onFrame() override {
    if (!_window->IsOpen()) return;
    FitPicture();
    UpdateTargetCoordinate();
    ShowNames();
  }
  u32 handles() const override { return Click; }
  void onPointerClick(PointerEvent& e) override {
    if (e.joined) return;
    Rect& map = Picture();
    if (!map.contains(e.position) || !_terrainClickEvent) return;
    if (const Mark* mark = MarkAt(e.position)) return _terrainClickEvent->RaiseEvent(WhereToStand(PlaceOf(*mark)));
    Vec2 at = (map.toLocal(e.position) - map.box().min) * (kTiles / map.extent().x);
    _terrainClickEvent->RaiseEvent({at.x, 0, at.y});
  }

  // ---- marks
  Mark* AddBasicObject(Mark::Kind type, f32 x, f32 z) {
    SceneObject* o = TakeMapIcon(Key, *Template, MapTransform());
    Mark* m = o ? o->get<Mark>() : nullptr;
    if (!m) {
      PoolManager::Despawn(o);
      return nullptr;
    }
    m->Type = type;
    m->Position = {x, 0, z};
    m->SetToolTip("");
    m->SetText("");
    m->Text->setEnabled(true);
    Rect::of(m->Text->object)->setAt(kBelow);
    m->ObjectBase = {};
    m->MiningIndex = 0xFFFF;
    m->PartyIndex = UserManager::kNone;
    o->setLocalPosition(m->Position);
    o->setLocalRotation(euler(0, 0, 45));  // upright: the picture is turned as the camera looks
    o->setLocalScale(ScaleOf(*m));
    m_ObjectList.push_back(m);
    if (_own) _own->object->toLast();  // above all others
    return m;
  }
  void AddUnit(WorldUnit& u) {
    bool me = u.IsMe();
    if (!me && u.Type != WorldObjectType::Creature) return;
    for (auto& m : m_ObjectList)
      if (m && m->Type == Mark::Unit && m->ObjectBase && m->ObjectBase->ID == u.ID) return;
    Mark* m = AddBasicObject(Mark::Unit, u.Position().x, u.Position().z);
    if (!m) return;
    m->ObjectBase = &u;
    m->SetIcon(CommonSprite, me ? 0 : 1);
    if (!me) return;
    m->SetText(TextManager::GetText(1582), kOwn);
    _own = m;
  }
  void AddGate(const GateData& g) {
    Mark* m = AddBasicObject(Mark::Gate, g.X, g.Y);
    if (!m) return;
    m->SetIcon(CommonSprite, 2);
    m->SetText(g.Name(), kWayOut);
  }
  void UpdateWorldSpot() {
    auto& character = the<CharacterManager>();
    if (WorldManager::World() != character.WorldSpot) IsSpotLoaded = false;
    else if (!std::exchange(IsSpotLoaded, true)) {
      RemoveType(Mark::Spot);
      for (auto& s : character.WorldSpotList) AddSpot(s);
    }
  }
  void AddSpot(const WorldSpot& s) {
    Mark* m = AddBasicObject(Mark::Spot, s.X, s.Y);
    if (!m) return;
    m->SetIcon(SpotSprite, s.Type);
    m->SetText(s.Kind(), kPlace);
    m->SetToolTip(s.Label());
  }
  void AddPartyMember(u32 index, const std::string& name, f32 x, f32 z) {
    RemoveFirst([&](Mark& m) { return m.Type == Mark::PartyMember && m.PartyIndex == index; });
    Mark* m = AddBasicObject(Mark::PartyMember, x, z);
    if (!m) return;
    m->PartyIndex = index;
    m->SetIcon(CommonSprite, 0);
    m->SetText(name, kOwn);
  }
  void AddData(const MiniMapData& d) {
    Mark* m = AddBasicObject(Mark::Data, d.X, d.Y);
    if (!m) return;
    m->SetIcon(Sprite, d.Type);
    m->SetText(d.Name, kPlace);
    m->SetToolTip(d.Name);
  }
  void AddMiningArea(const MiniMapArea& a) {
    Mark* m = AddBasicObject(Mark::MiningArea, a.X, a.Y);
    if (!m) return;
    m->MiningIndex = a.Index;
    m->SetIcon(MiningSprite, a.ID);
  }

  void UpdateTargetCoordinate() {
    const Vec2 size = Picture().extent();
    const f32 zoom = _zoomInOut->object->localScale().x;  // the picture grows, marks and names don't
    std::vector<std::pair<Mark*, Vec2>> places;
    for (auto& m : m_ObjectList) {
      if (!m) continue;
      if (const Vec3 scale = ScaleOf(*m) / zoom; m->object->localScale() != scale) m->object->setLocalScale(scale);
      const Vec3 at = PlaceOf(*m);
      const Vec2 shown{at.x * size.x / kTiles - size.x / 2, at.z * size.y / kTiles - size.y / 2};
      if (IsPlace(*m)) places.emplace_back(m.get(), shown);
      else PlaceAt(*m->object, {shown.x, shown.y, 0});
    }
    MoveApart(places, 46 / zoom);
    for (auto& [m, at] : places) PlaceAt(*m->object, {at.x, at.y, 0});
  }

 private:
  static constexpr f32 kTiles = TileGrid::MAP_SIZE;
  static constexpr Vec2 kBelow{0, 4};  // where a name stands from its mark, as the template has it
  SceneObject* MapTransform() const { return _mapImage[0]->object; }
  Rect& Picture() const { return *Rect::of(MapTransform()); }
  void FitPicture() {  // it stands on one corner
    Rect* around = Picture().parent();
    Vec2 room = around ? around->extent() : Vec2();
    f32 side = std::min(room.x, room.y) / std::sqrt(2.f);
    Picture().setExtent({side, side});
  }

  static Vec3 ScaleOf(const Mark& m) { return m.Type == Mark::MiningArea ? Vec3{0.5f, 0.5f, 0} : Vec3{1, 1, 1}; }
  static Vec3 PlaceOf(const Mark& m) {
    if (m.Type == Mark::PartyMember)
      if (auto* member = the<PartyManager>().FindMember(m.PartyIndex); member && member->World == WorldManager::World())
        return {member->X, 0, member->Y};
    return m.ObjectBase ? m.ObjectBase->Position() : m.Position;
  }
  const Mark* MarkAt(Vec2 onCanvas) const {  // the nearest under a finger; beasts are many, and stand where they are shown
    const Mark* found = nullptr;
    f32 least = INFINITY;
    for (auto& m : m_ObjectList) {
      if (!m || m->Type == Mark::Unit) continue;
      const Rect& icon = *Rect::of(m->Icon->object);
      const Vec2 at = icon.toLocal(onCanvas);
      const f32 far = distance(at, icon.box().center());
      auto* filter = m->Icon->object->get<HitFilter>();
      if (far < least && (filter ? filter->hits(icon, at) : icon.box().contains(at))) found = m.get(), least = far;
    }
    return found;
  }
  static Vec3 WhereToStand(Vec3 place) {  // there; or near it, on the player's side of the house
    constexpr f32 kFar = 6;
    auto* me = ViewportManager::GetPlayerMine();
    if (!me || WorldManager::IsWalkZone(place.x, place.z, 0)) return place;
    Vec3 best = place;
    f32 least = INFINITY;
    for (f32 x = -kFar; x <= kFar; ++x)
      for (f32 z = -kFar; z <= kFar; ++z) {
        const Vec3 tile{std::floor(place.x + x) + 0.5f, 0, std::floor(place.z + z) + 0.5f};
        const f32 far = WorldData::Distance2(place, tile) + WorldData::Distance2(me->Position(), tile) / 2;
        if (far < least && WorldManager::IsWalkZone(tile.x, tile.z, 0)) best = tile, least = far;
      }
    return best;
  }

  static bool IsPlace(const Mark& m) { return m.Type == Mark::Gate || m.Type == Mark::Data || m.Type == Mark::Spot; }
  static void MoveApart(std::vector<std::pair<Mark*, Vec2>>& all, f32 apart) {  // until none lies on another
    constexpr i32 kPasses = 12;
    for (i32 pass = 0; pass < kPasses; ++pass)
      for (size_t i = 0; i < all.size(); ++i)
        for (size_t k = i + 1; k < all.size(); ++k) {
          Vec2 &a = all[i].second, &b = all[k].second;
          const f32 far = distance(a, b);
          if (far >= apart) continue;
          const Vec2 way = far > 0.1f ? (b - a) / far : Vec2{1, 0}, step = way * ((apart - far) / 2);
          a = a - step, b = b + step;
        }
  }
  void ShowNames() {  // those with room on one side; the others are told to whoever holds their mark
    std::vector<Box2> taken;
    auto around = [](const SceneObject& o, Vec2 half) {
      Rect& r = *Rect::of(&o);
      Vec2 middle = r.toCanvas() * r.box().center();
      return Box2{middle - half, middle + half};
    };
    for (auto& m : m_ObjectList)  // beasts come and go, names stay
      if (m && (m->Type != Mark::Unit || m == _own)) taken.push_back(around(*m->Icon->object, {12, 12}));
    for (auto& m : m_ObjectList)
      if (m && !IsPlace(*m) && !m->Text->text.empty()) taken.push_back(around(*m->Text->object, {m->Text->measured().x / 2, 14}));
    for (auto& m : m_ObjectList) {
      if (!m || !IsPlace(*m) || m->Text->text.empty()) continue;
      Rect& name = *Rect::of(m->Text->object);
      const Vec2 half{m->Text->measured().x / 2, 14};
      const f32 aside = half.x + 28;
      bool isFree = false;
      for (Vec2 side : {kBelow, Vec2{0, 80}, Vec2{aside, 40}, Vec2{-aside, 40}}) {
        const Vec2 middle = name.toCanvas() * (name.box().center() + side - name.at);
        const Box2 own{middle - half, middle + half};
        isFree = std::ranges::none_of(taken, [&](const Box2& b) {
          return own.min.x < b.max.x && b.min.x < own.max.x && own.min.y < b.max.y && b.min.y < own.max.y;
        });
        if (!isFree) continue;
        if (name.at != side) name.setAt(side);
        taken.push_back(own);
        break;
      }
      m->Text->setEnabled(isFree);
    }
  }
  template <class F>
  void Remove(F which) {
    auto gone = std::stable_partition(m_ObjectList.begin(), m_ObjectList.end(), [&](auto& m) { return m && !which(*m); });
    std::vector<Ref<Mark>> all(gone, m_ObjectList.end());
    m_ObjectList.erase(gone, m_ObjectList.end());
    for (auto& m : all) {
      if (m == _own) _own = {};
      PoolManager::Despawn(m.get());
    }
  }
  template <class F>
  void RemoveFirst(F which) {
    bool found = false;
    Remove([&](Mark& m) { return !found && (found = which(m)); });
  }
  void RemoveType(Mark::Kind type) {
    Remove([&](Mark& m) { return m.Type == type; });
  }

  std::vector<Ref<Mark>> m_ObjectList;
  Ref<Mark> _own;
  bool IsSpotLoaded = false;
};
COMPONENT(UIMap, PointerTarget, _window, _terrainClickEvent, _mapImage, Template, CommonSprite, Sprite, SpotSprite, MiningSprite,
          _zoomInOut)
}  // namespace
