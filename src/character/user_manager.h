// Who and where the local player is, and the powers it has. Also raised for it: WorldEvents (ui/world_events.h) and PlayerEvents
// (app/player_events.h).
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
struct CharacterPlace;

struct UnitPower {
  enum : u8 { Life, Mana, Shield, Stamina, Max };
};

class UserManager : public Thing {  // the<UserManager>()
 public:
  static constexpr u32 kNone = 0xFFFFFFFF;
  u32 Index = kNone;  // of the player's unit
  u32 ID = 0;         // of the character
  u32 AlsoAsked = 0;  // another one, for whom "Play" was pressed, too, and whose answer is still to come
  std::string Name;
  u8 PKLevel = 255;
  u16 World = 0, WorldName = 0;  // WorldName: of the texts for maps
  f32 X = 0, Y = 0, Direction = 0;
  bool IsLoadingWorld = false;  // from the choice of a character until its world stands
  i64 MapChangeTimestamp = 0;   // the server's, sent back with each step
  i32 MovementSerial = 0;
  bool IsDisplayExperience = true;  // what was gained is told in the chat, too

  Signal<> OnChangeCoordinate;                   // the local player's unit has another place
  Signal<bool> OnChangeName;                     // the answer to a new name
  Signal<> OnRepair;                             // the answer; the things themselves come as updates
  Signal<u32, const std::string&> OnUpdateName;  // of any unit, also out of view
  Signal<i64> OnAddExperience;                   // before PlayerEvents.OnUpdateExperience
  Signal<u8, u8> OnChangeClass;                  // class byte, class
  Signal<u32, u8, u8> OnChangeClassOther;        // of any unit in view: index, class byte, class

  // ---- user_manager.cpp
  UserManager();
  void Init();
  void InitCharacter();
  static bool IsLive();                         // in the world, and not dead
  bool IsLogout() const;                        // asked for, and the answer may still come
  void SetPlace(const CharacterPlace&);         // as an answer of the server has it
  void EnterWorldAgain(const CharacterPlace&);  // after the link was lost, or on another channel
  void HandleRespawn(InPacket&);
  void HandleWarp(InPacket&);
  void HandleAutomaticMove(InPacket&);
  void AskForLogout(u8 kind);  // unless IsLogout
  void HandleLogout(InPacket&);
  void HandleChangeName(InPacket&);

  // ---- powers.cpp; by UnitPower, 0 for whatever has not been sent yet
  i32 GetPower(u8 power) const { return power < UnitPower::Max ? _power[power] : 0; }
  i32 GetPowerMax(u8 power) const { return power < UnitPower::Max ? _powerMax[power] : 0; }
  f32 GetPowerPercent(u8 power) const;
  void UpdatePowers(InPacket&);
  void HandleExperience(InPacket&);
  void HandleAddExperience(InPacket&);
  static bool IsItemBindAndUse(u16 item);  // only what is bound to a potion key
  bool HPPotionUse();                      // true: one was drunk, as in the next three
  bool ManaPotionUse();
  bool AutoPotionHP();
  bool AutoPotionSD();

  // ---- units/viewport_news.cpp: what the server tells of everybody in view
  static u16 GetMountID();  // that the local player rides
  void HandleLevel(InPacket&);
  void HandleClass(InPacket&);
  void HandleJobQuestComplete(InPacket&);
  void HandleChangeClass(InPacket&);
  void HandleUpdateName(InPacket&);
  void HandlePVP(InPacket&);
  void HandleFireworks(InPacket&);

  // ---- items/item_requests.cpp. Storages change when the server answers; until then the slots are busy
  static void StorageItemMove(u8 fromStorage, i32 from, u8 toStorage, i32 to);
  static bool StorageItemMove(u8 fromStorage, i32 from, u8 toStorage);  // to its first free slot; or it says that there is none
  static void MoveItemToExpansion(u8 storage, i32 slot, i32 page, u8 bagGroup);  // to its first free slot
  static void ItemUse(i32 inventorySlot);
  static void ItemDrop(i32 inventorySlot);
  static void ItemSell(i32 inventorySlot);
  static bool SearchItemAndUse(u16 item);                    // false: there is none in the bag
  static bool SearchItemAndUse(std::span<const u16> items);  // the first of them that is there

 private:
  void Teleport(const CharacterPlace&);
  void SetMyClass(u8 classByte);
  std::optional<f64> _askedToLeave;  // by Time::wall(); none once it is answered, or the link has ended
  std::optional<u16> _cameFrom;      // the last map
  std::array<i32, UnitPower::Max> _power{}, _powerMax{};
};
