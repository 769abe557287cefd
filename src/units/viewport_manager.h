// The units around the local player, as the server reports them: who is there, who is the target, what is shown of whom.
#pragma once
#include "engine/core/client.h"
#include "engine/core/math.h"
#include "engine/core/signal.h"

class InPacket;
struct AI_Rest;
struct CameraBeat;
struct CameraShake;
struct GuildInfo;
struct Ray;
struct ObjectBase;
struct WorldCreature;
struct WorldPlayer;
struct WorldUnit;
class SceneObject;

struct ActionID {
  static constexpr u16 Direction = 0, Mining = 1, Rest1 = 2, Rest2 = 3, Rest3 = 4, Rest4 = 5;
};

class ViewportManager : public Thing {  // the<ViewportManager>()
 public:
  static constexpr u32 kNone = 0xFFFFFFFF;
  ViewportManager();

  // ---- who is there; walks go by ascending index
  static const std::map<u32, Ref<WorldUnit>>& Units() { return self()._units; }
  static WorldUnit* FindUnit(u32 index);
  static WorldPlayer* FindPlayer(u32 index);
  static WorldCreature* FindCreature(u32 index);
  static SceneObject* FindUnitObject(u32 index);
  static WorldUnit* FindUnitAt(const Ray&);  // the first thing on it: somebody alive, not the local player
  static WorldPlayer* GetPlayerMine();
  static void SetMe(WorldPlayer*);
  Signal<SceneObject*> OnCreateMe;  // the local player's unit is there: cameras follow it
  static SceneObject* PetRoot();
  static f32 Loudness(Vec3 at);  // of what happens there: 0 out of the local player's earshot; 1 without his unit

  // ---- coming and going
  static WorldUnit* CreateUnit(sv unitTemplate, u32 index);
  static WorldPlayer* CreatePlayer(u32 index);
  static WorldCreature* CreateCreature(u32 index);
  static void CreateMe();  // or revives the local player's unit, once a world has been loaded
  static void RemoveUnit(u32 index);
  static void RemoveAllUnits(bool me);
  static void UpdateIndex(u32 index);
  static void UpdateUnitOnWorldChange();
  static void HandleAddPlayer(InPacket&);
  static void HandleAddCreature(InPacket&);
  static void HandleRemoveObject(InPacket&);

  // ---- what the server tells of them
  static void HandleObjectWalk(InPacket&);
  static void HandleObjectPosition(InPacket&);
  static void HandleObjectAction(InPacket&);
  static void HandleObjectDie(InPacket&);
  static void HandlePK(InPacket&);
  static void HandleSkin(InPacket&);
  static void HandleElementalAttribute(InPacket&);
  static void HandleMovementSpeedViewport(InPacket&);
  static void HandleTournamentTeamViewport(InPacket&);
  static void HandleViewportBuffList(InPacket&);
  static void HandleViewportBuffUpdate(InPacket&);
  static void HandleEffect(InPacket&);
  static void HandleLoadChunk(i32 x1, i32 z1, i32 x2, i32 z2);
  static void SendAction(u16 action, f32 direction, u32 target = kNone);
  static void SetGuildInfo(const GuildInfo&);
  static void ClearGuildInfo(u32 guild);

  // ---- the target
  Signal<u32> OnTarget;  // chosen, perhaps once more; kNone: nobody any longer
  Signal<u32> OnTouch;   // by the player's own hand; it becomes the target only now
  static u32 Target() { return self()._target; }
  static void SetTarget(u32 index);
  static void RemoveTarget(u32 index);  // if it is this one
  static bool& IsManualTarget() { return self()._isManualTarget; }
  static void ClickOnTarget(ObjectBase*);
  static bool IsOutOfEarshot(const WorldUnit& npc);  // a click on them does nothing from here
  static void NpcTalk(u32 index);
  static void OnClickRest(AI_Rest*);
  static WorldUnit* GetNearestTarget(u16 skill);
  static WorldUnit* GetLowestHPTarget(u16 skill);
  static void GetMonstersNearMe(i32& around, i32& attacking);

  // ---- what is shown. Kinds: 0 all, 1 players, 2 creatures, 3 none. Whose: 0 everybody's, 1 the own, 2 nobody's
  i32 CurrentShadowStatus = 0, DieAnimationStatus = 0, NameDisplayStatus = 0, HPDisplayStatus = 0;
  i32 FyrlDisplay = 0, EquipmentDisplay = 0, MountDisplay = 0;
  i32 PlayerSoulDisplay = 100, MonsterSoulDisplay = 100;  // how many percent of the others have their model
  bool IsDialogDisplay = true;
  static bool IsKindShown(i32 status, bool player) { return status == 0 || status == (player ? 1 : 2); }
  static bool IsShownOf(i32 status, bool me) { return status == 0 || (status == 1 && me); }

  void UpdateShadowStatus(i32);
  void UpdateDialogStatus(bool);
  void UpdateDieAnimationStatus(i32);
  void UpdateNameDisplayStatus(i32);
  void UpdateHPDisplayStatus(i32);
  void UpdatePlayerSoulDisplay(i32);
  void UpdateMonsterSoulDisplay(i32);
  void HandleFyrlDisplay(i32);
  void HandleEquipmentDisplay(i32);
  void HandleMountDisplay(i32);
  static i32 GetPercentOfActivePlayers();
  static i32 GetPercentOfActiveMonsters();
  static void UpdateVisiblePlayers();
  static void UpdateVisibleMonsters();

  // ---- the camera that shows it, map/camera.cpp
  Ref<CameraShake> _cameraShake;
  Ref<CameraBeat> _cameraBeat;
  static void ShakeCamera();
  static void BeatCamera(bool continuous, bool cancel);

 private:
  static ViewportManager& self() { return the<ViewportManager>(); }
  std::map<u32, Ref<WorldUnit>> _units;
  Ref<WorldPlayer> _me;
  Ref<SceneObject> _unitRoot, _pets;
  u32 _target = kNone;
  bool _isManualTarget = false;
};
