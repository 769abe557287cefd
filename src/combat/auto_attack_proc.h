// Walks the local player to what is out of reach and acts there; while hunting by itself, also decides what to do next.
#pragma once
#include "assets/object_pool.h"
#include "assets/singleton.h"
#include "data/timer.h"
#include "engine/core/math.h"

struct AI_Rest;
struct AutoAttackSkill;
struct WorldPlayer;
struct WorldUnit;

struct AutoAttackProc : Singleton<AutoAttackProc> {
  Spawned FollowingTarget;  // none: it walks nowhere

  void BeingFollowTarget(u32 unit, SceneObject*, f32 reach, bool skill);
  void Fight(WorldUnit& foe);  // blow after blow, until it is dead or something else is asked for
  void BeingFollowMiningArea(u16 area, SceneObject*, f32 reach, bool skill);
  void BeingFollowItem(u32 item, SceneObject*);
  void BeingFollowNPC(u32 unit, SceneObject*, f32 reach);
  void BeingFollowRest(AI_Rest*, SceneObject*, f32 reach, bool skill);
  static void StopFollowing() {
    if (auto* proc = Instance()) proc->FollowingTarget = {};
  }

  void onCreate() override;
  void onFrame() override;
  static bool IsDue(const AutoAttackSkill&, i32 around, i32 attacking, f64 sinceLastUse);  // as far as its settings go

 private:
  enum class Errand { None, Attack, Mine, Loot, Talk, Rest };  // what to do on arrival
  void Follow(Errand, u32 index, SceneObject*, f32 reach, bool skill);
  void FollowTarget();
  bool IsOver(const SceneObject& target) const;  // nothing is left to go there for
  void Strike(WorldPlayer&, Vec3 goal);
  void WalkTo(SceneObject* target, f32 distance);
  void GiveUp();  // hunting: no short way leads there, and others are nearer
  void Arrive();
  static f32 DistanceFor(Errand, Vec3 me, Vec3 goal);

  void UpdateStatus(bool on);
  void ReturnToStart(WorldPlayer&);
  void UseBuffItems();
  void Repair();
  void DrinkPotion();
  void PutPetOnAgain();
  void Act(WorldPlayer&);
  bool Buff(WorldPlayer&);  // true: it has begun, as the next
  bool Heal(WorldPlayer&);
  void Attack();
  void Select(u16 skill);
  bool Cast(u16 skill, const WorldPlayer& on);
  WorldPlayer* MemberWithout(u16 buff, i32 reach);
  void TellOfPlayers();  // it is for the player to fight them

  Errand _errand = Errand::None;
  u32 _index = 0;        // of what it is about
  bool _goesOn = false;  // after the first blow
  Ref<AI_Rest> _rest;
  std::optional<Vec3> _walkingTo;  // where the target stood when a way was last found

  Vec3 _initialPosition;  // where it stood when hunting began
  f64 _awaySince = 0;     // when it last stood there, or was last sent back
  bool _isReturning = false;
  u16 _petId = 0xFFFF;                           // that was worn then
  std::optional<u16> _selectedBefore;            // a skill, by the player
  u16 _lastSelected = 0;                         // since then; the action bar shows it
  std::map<std::pair<u32, u16>, f64> _buffedAt;  // members, each with a buff
  bool _hasToldOfPlayers = false;
  Timer _location, _buffItems, _repair, _potion, _petChange, _loot, _action;
};
