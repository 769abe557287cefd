// One character of the account, as the list of characters has it.
#pragma once
#include "engine/core/thing.h"

struct WorldPlayer;

struct CharacterListData {
  enum States : u8 { Normal, DeletionPending, Restricted, RestrictedForGood, OnMarket, Locked = 255 };
  u32 ID = 0;
  u8 Class = 0;  // class byte
  i32 Level = 0;
  std::string Name;
  u8 PKLevel = 0, State = Normal;
  i32 StateTime = 0;  // seconds left of the state; 0 and less: no end is known
  i32 StrValue = 0, AgiValue = 0, VitValue = 0, EneValue = 0, CmdValue = 0;
  Ref<WorldPlayer> Player;  // the figure that stands in the scene
};
