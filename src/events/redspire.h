// The Ember Gate: a party storms a gate beyond a bridge and carries off a weapon. The server tells how far they are.
#pragma once
#include "assets/channel.h"
#include "assets/object_pool.h"
#include "assets/singleton.h"
#include "events/arena_state.h"

inline const ChannelName<BoolEventChannelSO> kRedspireWeaponToggle{"Redspire/RedspireWeaponToggleEvent"};
inline const ChannelName<IntEventChannelSO> kRedspireWeaponType{"Redspire/RedspireWeaponTypeEvent"};

class InPacket;
struct WorldPlayer;

struct Redspire : Singleton<Redspire> {
  enum Task : u8 {  // sub states
    NONE,
    MONSTER_KILL,
    DOOR_STANDBY,
    DOOR_KILL,
    BOSS_KILL,
    STATUE_KILL,
    DELIVER_WEAPON,
    WEAPON_DELIVERED,
    COMPLETE
  };
  u8 State = ArenaState::NONE, SubState = NONE;
  Signal<> OnBridgeFall, OnState;
  i32 Count = 0, TotalCount = 0;  // of what is to be defeated

  void Init();
  void StateChange(u8 state, u8 subState);
  void SetWeapon(WorldPlayer*);  // has just come into view
  void onCreate() override;

 private:
  static constexpr u32 kNobody = 0xFFFFFFFF;
  struct Weapon {
    bool isThere = false;
    u32 carrier = kNobody;  // index of a unit; nobody: it lies on the ground
    u8 type = 0;
    f32 x = 0, z = 0;
    u8 reach = 0;  // tiles from which it can be picked up
  };
  void HandleMonster(InPacket&);
  void HandleWeapon(InPacket&);
  void HandleMessage(InPacket&);
  void HandleWeaponGet(InPacket&);
  void BeginRound();
  void Play();  // for as long as the player is there
  void BeginTask(u8 subState);
  void CreateWeapon(WorldPlayer&);
  void CreateWeapon(f32 x, f32 z);
  void ShowWeapon();  // where it is
  SceneObject* LoadWeapon();
  void DestroyWeapon();
  Routine WeaponC();

  Weapon _weapon;
  Spawned WeaponEffect;
  RoutineHandle _weaponRoutine;
};
