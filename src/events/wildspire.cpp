#include "events/wildspire.h"

#include "app/audio_manager.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "data/defines.h"
#include "data/engine_extensions.h"
#include "engine/core/chance.h"
#include "events/event_manager.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/timers.h"
#include "ui/world_events.h"
#include "units/world_unit.h"

COMPONENT(Wildspire, Component)

namespace {
constexpr i32 kRingWidth = 2;  // tiles
struct Ring {                  // of tiles; borders included
  i32 x1, z1, x2, z2;
  template <class F>
  void each(F f) const {
    for (i32 x = x1; x <= x2; ++x)
      for (i32 z = z1; z <= z2; ++z)
        if (x < x1 + kRingWidth || x > x2 - kRingWidth || z < z1 + kRingWidth || z > z2 - kRingWidth) f(x, z);
  }
};
constexpr Ring kTraps[Wildspire::TrapSteps] = {{23, 75, 44, 108}, {25, 77, 42, 106}, {27, 79, 40, 104}};
void setHoles(const Ring& trap, bool on) {
  trap.each([on](i32 x, i32 z) { WorldManager::UpdateAttribute(f32(x), f32(z), TileType::Hole, on); });
}

struct WildspireSmoke : AsyncData {
  i32 Zone = 0;
};
}  // namespace

void Wildspire::onCreate() {
  PacketReceiver::RegisterCallback(PacketCode::EVENT_WILDSPIRE_KILLS, this, &Wildspire::HandleKills);
  PacketReceiver::RegisterCallback(PacketCode::EVENT_WILDSPIRE_ZONE, this, &Wildspire::HandleZone);
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene != SceneLoader::kGameplay) Leave();
  });
  the<WorldEvents>().OnMoveOn.on(this, [this] { StateChange(ArenaState::NONE, 0); });  // also straight into the next round
  auto& maps = the<WorldManager>();
  maps.OnUnloadMap.on(this, [this](u16 map) {
    if (map == WorldData::kSinkingRing) Leave();
  });
  maps.OnLoadMapFinished.on(this, [this](u16 map) {
    if (map == WorldData::kSinkingRing) Load();
  });
}
void Wildspire::Init() {
  _zoneState = {};
  IsLightning = IsActive = false;
}
void Wildspire::InitObjects() {
  _zoneState = {AVAILABLE};
  IsLightning = true;
  OnUpdateZones.raise();
}
void Wildspire::Load() {
  for (size_t step = 0; step < TrapSteps; ++step)  // whoever comes back after a lost link has the map as it was at first
    if (_zoneState[step] == DESTROYED) setHoles(kTraps[step], true);
  if (std::exchange(IsActive, true)) return;
  const bool isPlaying = State == ArenaState::PLAYING;  // as was told on the way there
  WorldManager::PlayBackground(isPlaying ? 1 : 0, true);
  if (!isPlaying) ClearSmoke();
  _lightningRoutine = start(LightningC());
}
void Wildspire::Leave() {
  _lightningRoutine.stop();
  ClearSmoke();
  IsActive = false;
  State = ArenaState::NONE;  // of the next round nothing is known
}

void Wildspire::StateChange(u8 state, u8) {
  if (state != State && (state < ArenaState::PLAYING || State == ArenaState::PLAYEND)) BeginRound();
  if (state == ArenaState::PLAYING) WorldManager::PlayBackground(1, true);  // each time: the player may have been away
  if (state == State) return;
  if (state == ArenaState::PLAYEND) {
    WorldManager::PlayBackground(2, false);
    ClearSmoke();
  } else if (state == ArenaState::PLAYING) {
    UIUpperTimer::UpdateText(1129, 0, 0);
    the<ChatManager>().AddEventMessage(TextManager::GetText(1130));
  }
  State = state;
}
void Wildspire::HandleKills(InPacket& p) {
  if (!SceneLoader::IsGameplay() || the<EventManager>().ID != EventID::WILDSPIRE) return;
  i32 count = p.GetInt32(), total = p.GetInt32();
  UIUpperTimer::UpdateText(1129, count, total);
}

// ---- the floor ----------------------------------------------------------------------------------------------------
void Wildspire::HandleZone(InPacket& p) {
  enum { Smoke, Collapse };
  const u8 step = p.GetUInt8(), mode = p.GetUInt8();
  if (step >= TrapSteps || WorldManager::World() != WorldData::kSinkingRing) return;
  if (mode == Collapse) ClearSmoke(step);
  if (mode == Smoke) RaiseSmoke(step);
  else setHoles(kTraps[step], true);
  if (mode != Collapse) {
    AudioManager::PlayClip({.Asset = "WildspireWall", .Force = true});
    return;
  }
  _zoneState[step] = DESTROYED;
  _zoneState[step + 1u] = AVAILABLE;
  IsLightning = false;
  OnUpdateZones.raise();
}
void Wildspire::BeginRound() {  // whoever goes straight into the next one is on the same map
  if (WorldManager::World() != WorldData::kSinkingRing) return;
  WorldManager::PlayBackground(0, true);
  UIUpperTimer::UpdateText("");
  for (auto& trap : kTraps) setHoles(trap, false);
  ClearSmoke();
  InitObjects();
}
void Wildspire::RaiseSmoke(i32 step) {
  kTraps[step].each([&](i32 x, i32 z) {
    auto smoke = std::make_shared<WildspireSmoke>();
    smoke->Zone = step;
    smoke->Position = WorldManager::GetHeight(f32(x) + 0.5f, f32(z) + 0.5f);
    RCManagerAsync::LoadObjectAsset("effect", "Effect/", "WildspireSmoke", {this, &Wildspire::LoadSmoke}, smoke);
  });
}
void Wildspire::LoadSmoke(SceneObject* o, AsyncData* data) {
  const auto zone = size_t(static_cast<WildspireSmoke*>(data)->Zone);
  if (!o) return;
  const bool isLate = _zoneState[zone] == DESTROYED || WorldManager::World() != WorldData::kSinkingRing;
  if (isLate) PoolManager::Despawn(o);
  else SmokeList[zone].emplace_back(o);
}
void Wildspire::ClearSmoke(i32 step) {
  for (auto& smoke : std::exchange(SmokeList[size_t(step)], {})) smoke.Despawn();
}
void Wildspire::ClearSmoke() {
  for (i32 i = 0; i < TrapSteps; ++i) ClearSmoke(i);
}

void Wildspire::Explode(WorldUnit* unit) {
  if (!unit) return;
  auto place = std::make_shared<AsyncData>();
  place->Position = unit->Position();
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", "WildspireExplosion", {}, place);
}
Routine Wildspire::LightningC() {
  while (IsActive && WorldManager::World() == WorldData::kSinkingRing && SceneLoader::IsGameplay()) {
    if (auto* audio = AudioManager::Instance(); audio && IsLightning)
      audio->Play(the<Chance>().below(2) ? "Lightning01" : "Lightning02");
    co_await seconds(1);
  }
}

// ---- what stands there --------------------------------------------------------------------------------------------
namespace {
struct WildspireProp : Component {  // its children are there while its zone is the outermost one
  i32 _zone = 0;
  void onCreate() override {
    auto* ring = Wildspire::Instance();
    if (!ring) return;
    ring->OnUpdateZones.on(this, &WildspireProp::Refresh);
    Refresh();
  }
  void Refresh() { EngineExtensions::SetChildsActive(object, Wildspire::Instance()->IsZoneAvailable(_zone)); }
};
CONTENT_COMPONENT(WildspireProp, Component, _zone)
}  // namespace
