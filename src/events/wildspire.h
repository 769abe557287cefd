// The Sinking Ring: a floor that falls away from the rim inwards. The server says when: first there is smoke, then nothing.
#pragma once
#include "assets/object_pool.h"
#include "assets/singleton.h"
#include "events/arena_state.h"

class InPacket;
struct AsyncData;
struct WorldUnit;

struct Wildspire : Singleton<Wildspire> {
  static constexpr i32 TrapSteps = 3, ObjectZones = 4;
  enum ZoneState : u8 { CLOSED, AVAILABLE, DESTROYED };

  u8 State = ArenaState::NONE;
  bool IsLightning = false, IsActive = false;  // IsActive: the player is there
  Signal<> OnUpdateZones;                      // for what stands on them

  void Init();
  void InitObjects();  // the map has been loaded
  void StateChange(u8 state, u8 subState);
  void HandleKills(InPacket&);
  void HandleZone(InPacket&);
  void Explode(WorldUnit*);  // has died there
  bool IsZoneAvailable(i32 zone) const { return zone >= 0 && zone < ObjectZones && _zoneState[size_t(zone)] == AVAILABLE; }
  void onCreate() override;

 private:
  void Load();
  void Leave();
  void BeginRound();
  void RaiseSmoke(i32 step);
  void LoadSmoke(SceneObject*, AsyncData*);
  void ClearSmoke(i32 step);
  void ClearSmoke();
  Routine LightningC();

  std::array<ZoneState, ObjectZones> _zoneState{};  // the outermost first
  std::array<std::vector<Spawned>, TrapSteps> SmokeList;
  RoutineHandle _lightningRoutine;
};
