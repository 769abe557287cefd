// The states that models have, by the names that their controllers must use, and how the client's animation ids become them.
#pragma once
#include "engine/animation/animator.h"

inline constexpr f32 kUsualAnimationSpeed = 0.25f;

struct CreatureAction {  // ids of models with a skeleton of their own; SpecialAttack and the ten above it
  static constexpr i32 Idle01 = 0, Idle02 = 1, Idle03 = 2, Walk = 3, Attack01 = 4, Attack02 = 5, Interrupt = 6, Die = 7,
                       SpecialAttack = 100;
};

struct UnitAnimation {
  static constexpr i32 kSkeletonStates = 415;  // of people: "Unk0" to "Unk414"
  static i32 GetAnimationHash(i32 id, bool isSkeleton);
  static bool IsMagicBookAnimation(i32 id, bool isSkeleton);  // the book is held in the hand
};

struct MountAnimation {
  static inline const i32 Move = stateHash("Move"), MoveFly = stateHash("MoveFly"), Attack = stateHash("Attack"),
                          AttackFly = stateHash("AttackFly"), Idle = stateHash("Idle"), IdleFly = stateHash("IdleFly"),
                          Interrupt = stateHash("Interrupt"), InterruptFly = stateHash("InterruptFly"),
                          AttackEarth = stateHash("AttackEarth"), AttackSummon = stateHash("AttackSummon"),
                          AttackPlasma = stateHash("AttackPlasma");
};
struct FyrlAnimation {
  static inline const i32 Idle01 = stateHash("Unk0"), Idle02 = stateHash("Unk1"), Move = stateHash("Unk2"),
                          Attack = stateHash("Unk3"), Idle03 = stateHash("Unk4");
};
struct ReaperAnimation {
  static inline const i32 Attack01 = stateHash("Attack01"), Attack02 = stateHash("Attack02"), Attack03 = stateHash("Attack03"),
                          Attack04 = stateHash("Attack04"), Idle01 = stateHash("Idle01"), Walk = stateHash("Walk"),
                          Appear = stateHash("Appear"), AppearEnd = stateHash("AppearEnd"), Disappear = stateHash("Disappear");
};
struct NpcAnimation {
  static i32 GetIdle(i32 variation);
};

struct AnimationCallback : Component {  // its effect comes from a pool again
  Ref<Animator> Controller;             // none: the first one here or below
  void OnResume();
  void onCreate() override;
};
struct ControllerSpeed : Component {
  f32 Speed = kUsualAnimationSpeed;
  Ref<Animator> Controller;
  void onCreate() override;
};
