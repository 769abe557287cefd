// How creatures are shown and heard: the tables that say which model a creature has, what hangs on it and what it wears.
#pragma once
#include "engine/core/client.h"

struct WorldCreature;

struct MonsterEquipment {  // several for one slot: one of them by chance
  u16 ID = 0;              // of the creature
  u8 Slot = 0;
  u16 Item = 0;
  u8 Attributes = 0;  // as EquipmentData has them
  bool Additive = false;
};
struct MonsterEffect {
  u16 ID = 0;  // of the creature, or of its model when ModelCommon
  std::string Effect, Node;
  bool DestroyOnDie = false, ModelCommon = false, ApplyOnChild = false;
};
struct MonsterSound {  // files, by model
  std::vector<std::string> Idle, Attack, Interrupt, Die, Move;
  std::map<i32, std::string> SpecialAttack;
};

class MonsterManager {  // the<MonsterManager>()
 public:
  void Init();  // reads the tables anew

  static u16 GetModel(u16 creature);  // itself when no other one is named
  static f32 GetScale(u16 creature);
  static std::vector<const MonsterEffect*> GetEffects(u16 creature, u16 model);
  static const MonsterSound* GetSoundData(u16 model);
  static void BuildEquipment(WorldCreature*);

  // Loudness: ViewportManager::Loudness() of where it happens.
  static void PlayIdleSound(u16 model, i32 index, f32 loudness = 1) {
    PlayCommonSound(model, &MonsterSound::Idle, loudness, index);
  }
  static void PlayAttackSound(u16 model, i32 index, f32 loudness = 1) {
    PlayCommonSound(model, &MonsterSound::Attack, loudness, index);
  }
  static void PlayDieSound(u16 model, f32 loudness = 1) { PlayCommonSound(model, &MonsterSound::Die, loudness); }
  static void PlayMoveSound(u16 model, f32 loudness = 1) { PlayCommonSound(model, &MonsterSound::Move, loudness); }
  static void PlayInterruptSound(u16 model, f32 loudness = 1) { PlayCommonSound(model, &MonsterSound::Interrupt, loudness); }
  static void PlaySpecialAttackSound(u16 model, i32 number, f32 loudness = 1);

  std::vector<MonsterEquipment> m_MonsterEquipment;  // the lists are in the order of their files
  std::vector<MonsterEffect> m_MonsterEffect;
  std::map<u16, u16> m_MonsterModel;
  std::map<u16, f32> m_MonsterScale;
  std::map<u16, MonsterSound> m_MonsterSound;

 private:
  // The sound with that index, else any of the list.
  static void PlayCommonSound(u16 model, std::vector<std::string> MonsterSound::* list, f32 loudness, i32 index = -1);
};
