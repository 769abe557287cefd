// The map in the corner: its picture slides under an arrow that stands for the player, with a mark for everybody in view.
#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "data/my_util.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "map/windows/map_icon.h"
#include "map/world_manager.h"
#include "net/channels.h"
#include "net/packet_receiver.h"
#include "net/server_data.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
struct MiniMapObject {
  enum Kind : u8 { kUnit, kGate } Type;
  u32 ID;
  Ref<SceneObject> Object;
  Vec3 Position;  // of a gate
  Ref<WorldUnit> Unit;
  Vec3 Scale{1, 1, 1};  // as its template has it

  void UpdateScale() {
    Scale = Object->localScale();
    Object->setLocalScale(Scale * (1 / Object->parent()->localScale().x));
  }
};

struct UIMiniMap : Component {
  static constexpr sv EnemyKey = "MiniMap(Enemy)", AllyKey = "MiniMap(Ally)", GateKey = "MiniMap(Gate)";
  Ref<VoidEventChannelSO> _channelChangeEvent{kChannelChange};
  Need<Text> ServerName, _mapNameText, _mapTierText;
  Need<SceneObject> Frame, TargetMap, MapTransform, PlayerNode;
  Ref<Image> Map;
  Need<Template> EnemyTemplate, AllyTemplate, GateTemplate;
  f32 Scale = 4;  // units a tile

  void onCreate() override {
    constexpr i32 kTierColor = 4;
    EngineExtensions::SetColorId(*_mapTierText, kTierColor);
    _mapTierText->set("");
    PacketReceiver::RegisterCallback(PacketCode::MAP_TIER, this, &UIMiniMap::HandleMapTier);
    auto& world = the<WorldManager>();
    world.OnUpdateCoordinate.on(this, &UIMiniMap::HandleUpdatePosition);
    world.OnLoadMapFinished.on(this, [this](u16) { UpdateWorld(); });
    auto& hub = the<MiniMapManager>();
    hub.AddUnitEvent.on(this, &UIMiniMap::AddUnit);
    hub.RemoveUnitEvent.on(this, [this](u32 index) { Remove(MiniMapObject::kUnit, index); });
    hub.AddGateEvent.on(this, &UIMiniMap::AddGate);
    hub.RemoveGatesEvent.on(this, &UIMiniMap::RemoveGates);
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _mapTierText->set(""); });
    if (_channelChangeEvent) _channelChangeEvent->OnEventRaised.on(this, &UIMiniMap::HandleChannelChange);
    FollowLanguage(this, [this] {
      UpdateTierText();
      UpdateWorldText();
    });
    UpdateWorld();
  }
  void onDestroy() override {
    for (auto& o : std::exchange(m_ObjectList, {})) PoolManager::Despawn(o.Object.get());
  }

  // ---- words
  void HandleChannelChange() { ServerName->set(str(ServerData::GetCurrentChannelID(), " - ", _mapName)); }
  void UpdateWorldText() {
    _mapName = LanguageManager::GetText(LanguageFile::WorldName, the<UserManager>().WorldName);
    HandleUpdatePosition(_posInMap.x, _posInMap.y);
    HandleChannelChange();
  }
  void HandleUpdatePosition(f32 x, f32 z) {
    _posInMap = {x, z};
    _mapNameText->set(str(saturate<i32>(std::floor(x)), ", ", saturate<i32>(std::floor(z))));
    UpdateCoordinate({x, 0, z});
  }
  void HandleMapTier(InPacket& p) {
    _tier = p.GetUInt8();
    UpdateTierText();
  }
  void UpdateTierText() { _mapTierText->set(_tier ? MyUtil::BuildString(2399, _tier) : ""); }

  // ---- the picture
  void UpdateWorld() {
    UpdateWorldText();
    if (!Map) return;
    Sprite* picture = AssetManager::LoadMiniMap(WorldManager::GetDisplayWorld());
    _mapExisting = picture;
    Map->setSprite(picture);
    Map->object->setActive(_mapExisting);
    _mapExisting ? Show() : Hide();
  }
  void Show() {
    if (!_mapExisting || Frame->active()) return;
    UpdateScale(Scale);
    Frame->setActive(true);
  }
  void Hide() { Frame->setActive(false); }
  void OnClickDisplay() { Frame->active() ? Hide() : Show(); }
  void UpdateScale(f32 value) { MapTransform->setLocalScale({value, value, 1}); }

  void onFrame() override {
    if (!Frame->activeInHierarchy()) return;
    UpdateTargetCoordinate();
    WorldPlayer* me = ViewportManager::GetPlayerMine();
    if (!me) return;
    UpdateCoordinate(me->Position());
    if (Quat turn = euler(0, 0, 360 - me->Direction() - 45); turn != PlayerNode->localRotation())
      PlayerNode->setLocalRotation(turn);
  }
  void UpdateCoordinate(Vec3 at) { PlaceAt(*MapTransform, {-at.x * Scale, -at.z * Scale, 0}); }
  void UpdateTargetCoordinate() {
    for (auto& o : m_ObjectList) {
      if (!o.Object) continue;
      Vec3 at = o.Type == MiniMapObject::kGate ? o.Position : o.Unit ? o.Unit->Position() : Vec3();
      PlaceAt(*o.Object, {at.x, at.z, 0});
      ScaleTo(*o.Object, o.Scale * (1 / Scale));
    }
  }

  // ---- its marks
  MiniMapObject* Find(MiniMapObject::Kind type, u32 id) {
    auto o = std::find_if(m_ObjectList.begin(), m_ObjectList.end(), [&](auto& m) { return m.Type == type && m.ID == id; });
    return o == m_ObjectList.end() ? nullptr : &*o;
  }
  SceneObject* Add(MiniMapObject o, sv pool, const Template& look) {
    o.Object = TakeMapIcon(pool, look, TargetMap.get());
    if (!o.Object) return nullptr;
    o.Object->setLocalPosition({o.Position.x, o.Position.z, 0});
    o.UpdateScale();
    return m_ObjectList.emplace_back(std::move(o)).Object.get();
  }
  void Remove(MiniMapObject::Kind type, u32 id) {
    auto* o = Find(type, id);
    if (!o) return;
    PoolManager::Despawn(o->Object.get());
    m_ObjectList.erase(m_ObjectList.begin() + (o - m_ObjectList.data()));
  }
  void AddUnit(WorldUnit& u) {
    bool ally = u.Type == WorldObjectType::Player;
    if (u.IsMe() || Find(MiniMapObject::kUnit, u.ID) || (!ally && u.Type != WorldObjectType::Creature)) return;
    Add({MiniMapObject::kUnit, u.ID, {}, u.Position(), &u}, ally ? AllyKey : EnemyKey, ally ? *AllyTemplate : *EnemyTemplate);
  }
  void AddGate(const GateData& g) {
    if (Find(MiniMapObject::kGate, g.ID)) return;
    auto* icon = Add({MiniMapObject::kGate, g.ID, {}, {g.X, 0, g.Y}, {}}, GateKey, *GateTemplate);
    if (auto* name = icon ? icon->inside<Text>(true) : nullptr) name->set(g.Name());  // it may come before the map is shown
  }
  void RemoveGates() {
    for (size_t i = m_ObjectList.size(); i--;)
      if (m_ObjectList[i].Type == MiniMapObject::kGate) Remove(MiniMapObject::kGate, m_ObjectList[i].ID);
  }

 private:
  std::vector<MiniMapObject> m_ObjectList;
  std::string _mapName;
  Vec2 _posInMap;
  u8 _tier = 0;
  bool _mapExisting = false;
};
COMPONENT(UIMiniMap, Component, _channelChangeEvent, ServerName, _mapNameText, _mapTierText, Frame, TargetMap, MapTransform,
          PlayerNode, Map, EnemyTemplate, AllyTemplate, GateTemplate, Scale, OnClickDisplay)
}  // namespace
