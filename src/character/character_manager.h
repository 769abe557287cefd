// What the local player's character is: its class, and what goes with it.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;

struct CharacterClass {  // a class byte: the class in bits 4 to 7, in the others how far it has come
  static i32 Number(u8 classByte) { return classByte >> 4; }
  static bool IsMale(i32 number) { return number <= 13 && 0x2C5B >> number & 1; }
  struct ChangeUp {
    static u8 Convert(u8 classByte) { return classByte & 4 ? 4 : classByte & 2 ? 3 : classByte & 1 ? 2 : 1; }
  };
};

struct WorldSpot {  // a place on a map that the player has marked
  f32 X = 0, Y = 0;
  u8 Type = 0;
  std::string Label() const;
};

class CharacterManager : public Thing {  // the<CharacterManager>()
 public:
  u8 Class = 0, BaseClass = 0, ChangeUp = 0;
  bool IsTeleporting = false;
  i32 MovementType = 0;             // 0 stick, 1 touch
  std::vector<i32> allowedClassId;  // that a new character may have

  u16 WorldSpot = 0xFFFF;  // whose spots these are
  std::vector<::WorldSpot> WorldSpotList;
  Signal<> UpdateWorldSpotEvent;

  void Init();
  void SetClass(u8 classByte);
  bool IsClassAllowed(i32 classId) const;
  bool IsChangeUP(u8 step) const { return ChangeUp >= step; }
  void SetMovementType(bool touch);

  i32 GetLevel() const { return _level; }
  i32 GetStat(i32 stat) const { return stat >= 0 && stat < 5 ? _stats[size_t(stat)] : 0; }  // without bonuses
  i32 GetTotalStat(i32 stat) const { return stat >= 0 && stat < 5 ? _stats[size_t(stat)] + _addStats[size_t(stat)] : 0; }
  void UpdateLevel(i32);
  void HandlePoints(InPacket&);
  void HandleCharacterCreateList(InPacket&);
  void SendWorldSpot(u16 world);
  void HandleWorldSpot(InPacket&);

 private:
  i32 _level = -1, _points = 0;  // points: not yet given to a stat
  std::array<i32, 5> _stats{}, _addStats{};
};
