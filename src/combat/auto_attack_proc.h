// Hunting by itself: what to do next. The functions up to StopFollowing are for hands as well, and short for what
// units/player_intent.h does.
#pragma once
#include "assets/object_pool.h"
#include "assets/singleton.h"
#include "data/timer.h"
#include "units/player_intent.h"

struct AI_Rest;
struct AutoAttackSkill;
struct WorldUnit;

struct AutoAttackProc : Singleton<AutoAttackProc> {
  const Spawned& FollowingTarget = the<PlayerIntent>().Now().goal;  // none: he is on the way to nobody and nothing

  static void BeingFollowTarget(u32 unit, SceneObject* o, f32 reach, bool skill) {
    the<PlayerIntent>().Begin({Intent::Fight, unit, o, reach, skill});
  }
  static void Fight(WorldUnit&);  // blow after blow, until it is dead or something else is asked for
  static void BeingFollowMiningArea(u16 area, SceneObject* o, f32 reach, bool) {
    the<PlayerIntent>().Begin({Intent::Mine, area, o, reach});
  }
  static void BeingFollowItem(u32 item, SceneObject* o, Intent::By by = Intent::Hand) {
    the<PlayerIntent>().Begin({.what = Intent::Loot, .index = item, .goal = o, .reach = 1, .by = by});
  }
  static void BeingFollowNPC(u32 unit, SceneObject* o, f32 reach) { the<PlayerIntent>().Begin({Intent::Talk, unit, o, reach}); }
  static void BeingFollowRest(AI_Rest*, SceneObject* o, f32 reach, bool) {
    the<PlayerIntent>().Begin({Intent::Rest, 0, o, reach});
  }
  static void StopFollowing() { the<PlayerIntent>().End(); }

  void onCreate() override;
  void onFrame() override;
  static bool IsDue(const AutoAttackSkill&, i32 around, i32 attacking, f64 sinceLastUse);  // as far as its settings go

 private:
  void UpdateStatus(bool on);
  void StartFrom(Vec3 here);
  void MoveStart(Vec3 here);
  void ReturnToStart(WorldPlayer&);
  void UseBuffItems(const WorldPlayer&);
  void Repair();
  void DrinkPotion();
  void PutPetOnAgain();
  void Act(WorldPlayer&);
  bool Buff(WorldPlayer&);  // true: it has begun, as the next
  bool Heal(WorldPlayer&);
  void Attack();
  void Select(u16 skill);
  bool Cast(u16 skill, const WorldPlayer& on);
  // A server that shows another buff, or none, must not end the hunt: after a try it is left alone for so many seconds.
  bool Lacks(const WorldPlayer&, u16 buff, bool isThere, f64 leftAlone = 20);
  WorldPlayer* MemberWithout(u16 buff, i32 reach);
  void TellOfPlayers();  // it is for the player to fight them

  Vec3 _initialPosition;                         // where it stood when hunting began, or where the hands have led it since
  std::optional<Vec3> _ledFrom;                  // where they began to
  f64 _awaySince = 0;                            // when it last stood there, or was last sent back
  u16 _petId = 0xFFFF;                           // that was worn then
  std::optional<u16> _selectedBefore;            // a skill, by the player
  u16 _lastSelected = 0;                         // since then; the action bar shows it
  std::map<std::pair<u32, u16>, f64> _buffedAt;  // players, each with a buff
  std::map<u16, i32> _buffItemsBefore;           // how many there were at the last try
  bool _hasToldOfPlayers = false;
  Timer _location, _buffItems, _repair, _potion, _petChange, _loot, _action;
};
