// Whatever the server moves that is no player: monsters, people of the world, things that count as units.
#pragma once
#include "units/world_unit.h"

class InPacket;

struct WorldCreature : WorldUnit {
  struct MonsterCollider {
    u8 Type = 0;  // capsule, sphere, box
    i32 Direction = 0;
    Vec3 Center, Size;
  };

  u16 _creatureId = 0;
  bool IsSummoned = false, _isStatic = false, _elite = false;
  u32 _masterIndex = kNobody;
  std::string _masterName;
  u8 GroupType = 255;         // colour of the name; 255: none
  u8 MonsterClassType = 255;  // sign in the target frame
  std::optional<MonsterCollider> monster_collider;

  u16 CreatureId() const { return _creatureId; }
  u16 ModelId() const;

  void Init() override;
  void OnDestroyObject() override;
  void Load(InPacket&);
  void HandleChangeLanguage();
  std::pair<Color, Color> GetNameColor() const override;
  void OnChangeCoordinate() override;
  void OnModelLoaded() override;
  bool IsShadow() const override;
  bool IsAlwaysFlying() const override;
  void UpdateDie() override;
  void Attack(u32 target, u8 type, u16 skill, f32 x, f32 y, f32 direction, i32 data) override;
  void PlayInterrupt() override;
  void PlayIdleSound() override;
  void PlayDieSound() override;
  void PlayInterruptSound() override;

 private:
  struct BlockedTile {
    u16 map;
    f32 x, z;
  };
  void SetStatic(bool, f32 x, f32 z);                    // nobody can walk through those who are
  WorldCreature* FindOtherOn(const BlockedTile&) const;  // who is, too
  void BuildName();
  void CreateEliteEffect();
  void CreateEffect();
  void CreateCollider();
  void PlayAttackSound(u8 type, u16 number);
  Routine UpdateDieC();
  std::optional<BlockedTile> _blockedTile;
  Ref<SceneObject> _eliteEffect;
  std::vector<Ref<SceneObject>> _effectNodes;  // which effects follow
  Ref<Animator> _effectsOn;
  SpawnMark _effectsLife;  // of the model they were made for
  RoutineHandle _dieRoutine;
};
