// Who and where the local player is.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;
struct CharacterPlace;

class UserManager : public Thing {  // the<UserManager>()
 public:
  static constexpr u32 kNone = 0xFFFFFFFF;
  u32 Index = kNone;  // of the player's unit
  u32 ID = 0;         // of the character
  std::string Name;
  u8 PKLevel = 255;
  u16 World = 0, WorldName = 0;  // WorldName: of the texts for maps
  f32 X = 0, Y = 0, Direction = 0;
  bool IsLoadingWorld = false;  // from the choice of a character until its world stands
  i64 MapChangeTimestamp = 0;   // the server's, sent back with each step
  i32 MovementSerial = 0;
  f32 AutomaticMoveX = 0, AutomaticMoveY = 0;  // where the server lets the player walk to; 0, 0: nowhere
  u8 Logout = 255;                             // kind of a logout under way

  Signal<> OnChangeCoordinate;  // the local player's unit has another place
  Signal<bool> OnChangeName;    // the answer to a new name

  void Init();
  void InitCharacter();
  bool IsLogout() const { return Logout != 255; }
  void SetPlace(const CharacterPlace&);         // as an answer of the server has it
  void EnterWorldAgain(const CharacterPlace&);  // after the link was lost, or on another channel
  void HandleRespawn(InPacket&);
  void HandleWarp(InPacket&);
  void HandleAutomaticMove(InPacket&);
  void HandleLogout(InPacket&);
  void HandleChangeName(InPacket&);
  void HandleLevel(InPacket&);

  // ---- items/item_requests.cpp. Storages change when the server answers; until then the slots are busy
  static void StorageItemMove(u8 fromStorage, i32 from, u8 toStorage, i32 to);
  static void MoveItemToExpansion(u8 storage, i32 slot, i32 page, u8 bagGroup);  // to its first free slot
  static void ItemUse(i32 inventorySlot);
  static void ItemDrop(i32 inventorySlot);
  static void ItemSell(i32 inventorySlot);
  static bool SearchItemAndUse(u16 item);  // false: there is none in the bag

 private:
  void Teleport(const CharacterPlace&);
};
