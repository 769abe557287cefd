// How the local player attacks, and what the server tells of everybody's fights.
// ProcessAttack is the one way to attack: it looks at everything the client can know, walks to who is out of reach, and asks the
// server, which alone decides. What a skill asks of weapons and mounts stands in skill_rules.h, what a skill is in
// skill_traits.cpp.
#pragma once
#include "engine/core/client.h"
#include "engine/core/math.h"
#include "engine/core/signal.h"

class InPacket;
struct WorldPlayer;
struct WorldUnit;

class AttackManager : public Thing {  // the<AttackManager>()
 public:
  static constexpr Vec3 kNoPoint{-1, 0, -1};
  bool IsPVP = false;  // everybody outside the party may be attacked
  Signal<bool> OnPvP;  // the player has switched that
  bool DisplayDamageEnemies = true;
  bool IsArrowBoltReload = false;  // arrows are on their way into the hand
  i32 ButtonsHeld = 0;             // of those that attack
  f32 LastMove = 0;                // sideways, of the last damage number
  Signal<i32> OnDamageReceive;     // the local player was hit: 0 life, 1 shield

  AttackManager();
  // ---- attack_request.cpp
  static bool CanAct(const WorldPlayer*);                                // neither a blow under way nor a stun keeps it from that
  bool ProcessAttack(u32 target, bool useSkill, Vec3 point = kNoPoint);  // true: it was asked of the server
  // With the mouse: on whoever is pointed at, else on the one who is chosen, or at that place, as the skill wants it.
  void UseSelectedSkill(Vec3 point, WorldUnit* pointed, bool isHeld = false);  // held: it goes on, and chooses nobody new
  bool IsAttackButton() const { return ButtonsHeld > 0; }
  void RestoreAttackSettings();
  static bool IsOpenTo(WorldUnit& foe);  // neither a wall nor safe ground keeps blows from it
  bool HasAmmunition();                  // else tells the player, and takes what the bag has
  void ReloadArrowBolt();
  static void SendPosition(WorldPlayer* me, f32 x, f32 z, f32 direction);  // and stands there at once
  static void PlaySwordSwing(WorldUnit&);
  static void PlaySingleTargetHit(f32 loudness = 1);
  // ---- targets.cpp
  bool IsAttackable(const WorldPlayer*) const;
  bool IsFoe(WorldUnit&) const;  // a beast, or a player who may be attacked
  i32 GetAttackRange() const;    // tiles
  bool UpdateAutoTarget(u16 skill);
  bool ChooseFoe(u16 skill);  // the same; friends and people of the town, who are chosen, give way
  // ---- attack_animation.cpp
  static i32 GetAttackAnimation(WorldUnit*, u16 skill, bool variant);
  // ---- attack_packets.cpp
  void HandleObjectAttack(InPacket&);
  void HandleDamage(InPacket&);
  void HandleElementalDamage(InPacket&);
  void HandleHP(InPacket&);

 private:
  bool Strike(u16 skill, u32 target, Vec3 point);
  WorldUnit* FindHurt(u32 index) const;
  f64 _toldOfArrows = -INFINITY;  // when it last did
};
