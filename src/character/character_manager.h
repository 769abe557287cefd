// What the local player's character is: its class and level, its stats, what it has bound and marked.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
namespace Database {
struct ItemInfo;
}

struct CharacterClass {  // a class byte: the class in bits 4 to 7, in the others how far it has come
  static i32 Number(u8 classByte) { return classByte >> 4; }
  static bool IsMale(i32 number) { return number <= 13 && 0x2C5B >> number & 1; }
  struct ChangeUp {
    static u8 Convert(u8 classByte) { return classByte & 4 ? 4 : classByte & 2 ? 3 : classByte & 1 ? 2 : 1; }
  };
};
struct CharacterStats {
  enum : u8 { Strength, Agility, Vitality, Energy, Leadership, Max };
  static std::string GetStatName(i32 stat);
};
using StatValues = std::array<i32, CharacterStats::Max>;

struct StatData {  // a row of the stat sheets, as the server defines it
  enum Format : u8 { Whole, TwoWhole, Real };
  i32 ToolTipId = 0;                       // its name, of the texts for stats
  u8 Section = 0;                          // 0 and 1 on the detailed sheet, 2 and 3 on the elemental one
  u8 Id = 0;                               // within its section
  u8 Color = 0, Type = 0, ValueColor = 0;  // colours of items; Type: a Format
  std::string Value;                       // "{0} - {1}"
  f32 Value1 = 0, Value2 = 0;
};
struct StatTransferData {              // part of one stat that counts for another
  i32 Section = 0, Id = 0, SubId = 0;  // SubId: which row receives it
  f32 Limit = 0, TransferRate = 0, Transfer = 0;
};
struct FruitCount {  // fruits eaten to raise and to lower stats, and how many are allowed
  i32 Add = 0, AddMax = 0, Dec = 0, DecMax = 0;
};

struct WorldSpot {  // a place on a map that the player has marked
  f32 X = 0, Y = 0;
  u8 Type = 0;
  std::string Kind() const;   // "Hunting spot"
  std::string Label() const;  // with its coordinates
};

class CharacterManager : public Thing {  // the<CharacterManager>()
 public:
  static constexpr u16 kNone = 0xFFFF;
  u8 Class = 0, BaseClass = 0, ChangeUp = 0;
  bool IsTeleporting = false;
  i32 MovementType = 0;  // 0 stick, 1 touch
  i32 AttackSpeed = 0;
  i32 Resets = 0;
  std::vector<i32> allowedClassId;  // that a new character may have

  // ---- character_manager.cpp
  void Init();
  void SetClass(u8 classByte);
  bool IsClassAllowed(i32 classId) const;
  bool AllClassAllowed(const Database::ItemInfo&) const;  // it is for every class that can be created now
  bool IsChangeUP(u8 step) const { return ChangeUp >= step; }
  void SetMovementType(bool touch);
  static bool HasMount(u16 item);          // worn
  i32 GetLevel() const { return _level; }  // −1: not known yet
  void UpdateLevel(i32);                   // see also PlayerEvents.OnUpdateLevel
  void HandleCharacterCreateList(InPacket&);
  void HandleAttackSpeed(InPacket&);
  void HandleAttackSpeedViewport(InPacket&);
  void HandleResetData(InPacket&);
  void HandleMessageID(InPacket&);

  u16 WorldSpot = kNone;  // whose spots these are
  std::vector<::WorldSpot> WorldSpotList;
  Signal<> UpdateWorldSpotEvent;
  static void SendWorldSpot(u16 world);
  void HandleWorldSpot(InPacket&);

  // ---- character_stats.cpp; by CharacterStats
  Signal<i32> OnUpdatePoints;          // before the stats are read
  Signal<i32, i32, i32> OnUpdateStat;  // stat, its own value, what is added
  Signal<const FruitCount&> OnUpdateFruit;
  Signal<> OnUpdateStatList;           // other rows
  Signal<i32, i32> OnUpdateStatValue;  // section, id
  Signal<> OnUpdateStatTransferValue;
  i32 GetPoints() const { return _points; }                      // not yet given to a stat
  i32 GetStat(i32 stat) const { return ValueOf(_stats, stat); }  // without what is added
  i32 GetAddStat(i32 stat) const { return ValueOf(_addStats, stat); }
  i32 GetTotalStat(i32 stat) const { return saturate<i32>(f64(GetStat(stat)) + GetAddStat(stat)); }
  const FruitCount& GetFruits() const { return _fruits; }
  const std::vector<StatData>& StatDataList() const { return _statData; }
  const StatData* GetStatData(i32 section, i32 id) const;
  const StatTransferData* GetStatTransferData(i32 section, i32 id) const;
  void UpdateStatData(i32 section, i32 id, f32 value1, f32 value2);
  void HandlePoints(InPacket&);
  void HandleStatsList(InPacket&);
  void HandleStats(InPacket&);
  void HandleDetailedStats(InPacket&);
  void HandleElementalStats(InPacket&);
  void HandleStatTransfer(InPacket&);
  void HandleFruitData(InPacket&);
  void HandleFruitUse(InPacket&);

  // ---- potion_binds.cpp: items on the four potion keys
  Signal<> OnInitPotionBind;                                            // others are bound
  Signal<> UpdatePotionBindEvent;                                       // there may be more or fewer of them
  const std::array<u16, 4>& PotionBind() const { return _potionBind; }  // kNone: empty
  void SetBindPotion(i32 slot, u16 item);
  bool UseBindItem(i32 slot) const;  // false: there is none
  bool IsItemBind(u16 item) const;
  void UpdatePotionBind() { UpdatePotionBindEvent.raise(); }
  void HandlePotionBind(InPacket&);

 private:
  static i32 ValueOf(const StatValues& all, i32 stat) { return stat >= 0 && stat < CharacterStats::Max ? all[size_t(stat)] : 0; }
  void HandleLoadScene(i32 scene);
  i32 _level = -1, _points = 0;
  StatValues _stats{}, _addStats{};
  FruitCount _fruits;
  std::vector<StatData> _statData;
  std::vector<StatTransferData> _statTransferData;
  std::array<u16, 4> _potionBind{kNone, kNone, kNone, kNone};
  bool _isPotionBindLoaded = false;  // the server's are known: only then they can be changed
};
