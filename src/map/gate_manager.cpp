#include "map/gate_manager.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "map/mini_map_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/manager.h"
#include "ui/popup.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(GateObject, Component, _collider, NameObject, _name, Background, Padding)

std::string GateData::Name() const { return DatabaseManager::GetMapName(MapID, ZoneType); }

// ---- the list
GateManager::GateManager() {
  the<LanguageManager>().OnChangeLanguage.on(this, [this] {  // they carry names, here and on the maps
    MiniMapManager::RemoveGates();
    for (auto& [id, gate] : _data) MiniMapManager::AddGate(gate);
    if (!WorldManager::IsLoading()) GenerateGates();
  });
}
void GateManager::HandleList(InPacket& p) {
  CleanGates();
  auto& data = the<GateManager>()._data;
  data.clear();
  MiniMapManager::RemoveGates();
  while (!p.IsEmpty()) {
    GateData g;
    g.ID = p.GetUInt16(), g.MapID = p.GetUInt16();
    g.ZoneType = p.GetUInt8(), g.Type = p.GetUInt8(), g.Flag = p.GetUInt8();
    g.X = p.GetFloat(), g.Y = p.GetFloat(), g.Direction = p.GetFloat();
    g.Distance = p.GetUInt8();
    if (data.try_emplace(g.ID, g).second) MiniMapManager::AddGate(g);
    else log(Log::Warning, "the list of gates names gate ", g.ID, " twice; the first one counts");
  }
  if (!WorldManager::IsLoading()) GenerateGates();
}
const GateData* GateManager::GetGateData(u16 id) { return valueIn(Gates(), id); }
void GateManager::GenerateGates() {
  CleanGates();
  u32 round = the<GateManager>()._round;
  for (auto& [id, gate] : Gates()) {
    auto place = std::make_shared<AsyncData>();
    place->Position = WorldManager::GetHeight(gate.X, gate.Y);
    place->Rotation = euler(gate.Direction, 0, 0);
    RCManagerAsync::LoadObjectAsset(AssetBundleID::GATES, "Gates/", str("Gate_", gate.Type),
                                    AssetCallback([id, round](SceneObject* o, AsyncData*) {
                                      auto* component = o ? o->get<GateObject>() : nullptr;
                                      auto* data = GetGateData(id);
                                      if (!component || !data || round != the<GateManager>()._round)
                                        return PoolManager::Despawn(o);
                                      component->SetData(*data);
                                      the<GateManager>()._objects.push_back(o);
                                    }),
                                    place);
  }
}
void GateManager::CleanGates() {
  ++the<GateManager>()._round;
  for (auto& o : std::exchange(the<GateManager>()._objects, {}))
    if (o) PoolManager::Despawn(o.get());
}

// ---- its use
void GateManager::OnClick(u16 id, SceneObject& gate, f32 direction) {
  auto* data = GetGateData(id);
  if (!data || Time::now() < the<GateManager>()._busyUntil) return;
  std::string content = str(MyUtil::BuildString(443, data->Name()), "\n", TextManager::GetText(444));
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = 445,
                        .Content = std::move(content),
                        .Accept = 446,
                        .Cancel = 447,
                        .OnAccept = [=, at = gate.position()] { OnClickConfirm(id, at.x, at.z, direction); },
                        .Source = Ref(&gate)});
}
void GateManager::OnClickConfirm(u16 id, f32 x, f32 z, f32 direction) {
  constexpr f64 kPause = 3;  // seconds, unless the server answers sooner
  auto& busyUntil = the<GateManager>()._busyUntil;
  if (Time::now() < busyUntil) return;
  busyUntil = Time::now() + kPause;
  auto* gate = GetGateData(id);
  if (gate && gate->Type != 0) OutPacket(PacketCode::GATE_USE).AddUInt16(id).AddFloat(x).AddFloat(z).AddFloat(direction).Send();
}
void GateManager::HandleUse(InPacket& p) {
  the<GateManager>()._busyUntil = 0;
  switch (p.GetUInt8()) {
    case 1:
    case 2:
      return the<ChatManager>().AddEventMessage(TextManager::GetText(2440), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
    case 3: return UIPopUpManager::ShowNotification(MyUtil::BuildString(2441, p.GetInt32()));
    case 4:
      if (auto* quest = DatabaseManager::GetJobQuest(p.GetUInt8()))
        UIPopUpManager::ShowNotification(MyUtil::BuildString(2442, quest->Name()));
  }
}

// ---- a gate
void GateObject::onCreate() {
  _collider->onClick.on(this, [this] {
    if (!SceneLoader::IsGameplay() || !UIManager::IsAllowedToClickObject() || !ViewportManager::GetPlayerMine()) return;
    if (!IsNear()) return UIPopUpManager::ShowNotification(935);
    GateManager::OnClick(_data.ID, *object, _data.Direction);
  });
  the<WorldManager>().OnUpdateCoordinate.on(this, [this](f32, f32) {
    Vec3 ground = WorldManager::GetHeight(object->position());
    if (ground != object->position()) object->setPosition(ground);
  });
}
void GateObject::SetData(const GateData& data) {
  _data = data;
  _name->text = data.Name();
  NameObject->setActive(!_name->text.empty());
  constexpr u8 kByItself = 1;
  if (data.Flag & kByItself) start(UpdatePlayer());
}
void GateObject::onDisable() { stopRoutines(); }
void GateObject::onLateFrame() {
  if (NameObject->active()) Background->size = _name->measured() + Padding;
}
bool GateObject::IsNear() const {
  auto* me = ViewportManager::GetPlayerMine();
  return me && WorldData::DistanceFloor(object->position(), me->Position()) <= _data.Distance;
}
Routine GateObject::UpdatePlayer() {
  for (;;) {
    if (IsNear()) {
      Vec3 at = object->position();
      GateManager::OnClickConfirm(_data.ID, at.x, at.z, _data.Direction);
      co_await seconds(1);
    }
    co_await seconds(0.5);
  }
}

PACKETS(Always, {GATE_LIST, GateManager::HandleList}, {GATE_USE, GateManager::HandleUse})
