// Which animation people stand and walk with, and how fast each one plays. Ids are the numbers of their states, see
// UnitAnimation.
#pragma once
#include "engine/core/types.h"

struct UnitSituation {
  u8 baseClass = 0;
  u8 right = 0, left = 0;  // ItemKind2 of what the hands hold; 0: nothing
  u16 rightId = 0xFFFF;
  bool twoHand = false;
  u8 glovesLevel = 0;
  bool isPlayer = true, isFigure = false;  // a figure stands in a window or in the scene for new characters
  u8 rest = 0;                             // 2 to 5: a rest pose
  bool hasWings = false, isMounted = false, isFlying = false, isAlwaysFlying = false;
  bool isSafe = false;  // where it stands
  u16 map = 0xFFFF;
  bool isFlyMap = false, isSwimMap = false;
};
i32 IdleAnimationOf(const UnitSituation&);
i32 WalkAnimationOf(const UnitSituation&);

struct AnimationRate {
  i32 attackSpeed = 0;
  bool isPlayer = true;
  u8 baseClass = 0;
};
f32 AnimationSpeedOf(i32 animation, const AnimationRate&);

struct MountState {
  enum : i32 { Idle, Move, Interrupt, Attack, AttackEarth, AttackSummon, AttackPlasma };
};
i32 MountStateOf(i32 animation, bool isHorse);  // what the mount does meanwhile; -1: what it did

bool IsEquipmentAttack(i32 animation);  // bows and the like move too
