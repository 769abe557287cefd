// Creatures that go with a player: the companion, which also shoots, and the guardian that is worn like an item.
#pragma once
#include "assets/object_pool.h"
#include "engine/animation/animator.h"

struct WorldPlayer;
struct WorldUnit;

struct FyrlItem : Component {
  static constexpr f32 MaxDistance = 2;  // tiles
  Ref<Animator> _animator;
  u16 ID = 0xFFFF;

  void SetPlayer(WorldPlayer*);  // whom it follows from now on; without one it stands where it is, as in windows
  void PlayAnimation(i32 state);
  bool IsAnimationFinished() const;
  void Attack(WorldUnit* target);
  void onEnable() override;
  void onDisable() override;

 private:
  Routine UpdateC();
  i32 _currentStateHash = 0;
  Ref<WorldPlayer> _player;
};

struct GuardianItem : Component {
  ENUM_IN_CLASS(GuardianType, FollowFly, Shoulder, FollowGround, FollowFlyAround, FollowGroundAround)
  static constexpr f32 MaxDistance = 1, FlyDistance = 2, SpawnDistance = 2;  // tiles
  GuardianType _type = GuardianType::FollowFly;

  void SetUnit(WorldUnit*);
  void onEnable() override;
  void onDisable() override { stopRoutines(); }

 private:
  bool Flies() const { return _type == GuardianType::FollowFly || _type == GuardianType::FollowFlyAround; }
  Routine UpdateThreadC();
  Ref<WorldUnit> _unit;
  SpawnMark _life;  // in which it belongs to that unit
};
