// Characters that are for sale as a whole: what the market and the window that looks into one of them tell each other.
// Each panel of that window (character_panel.h) fills itself from its own packet, with the pieces of the player's own windows.
#pragma once
#include "assets/channel.h"
#include "engine/core/types.h"

struct CharacterData {  // a listing. Everybody gets a copy: rows are used again for others
  u32 Id = 0;
  std::string charName;
  u8 classId = 0;  // as units carry it: its number in the upper half
  i32 lvl = 0;
  i64 price = 0;
  u16 currencyId = 0;  // an item
  u8 baseClass() const { return classId >> 4; }
};
CHANNEL_KIND(CharacterDataAHEventChannelSO, CharacterData);

inline const ChannelName<CharacterDataAHEventChannelSO> kCharacterInfo{"CharacterMarket/InfoEvent"};  // look into it
inline const ChannelName<CharacterDataAHEventChannelSO> kCharacterBuy{"CharacterMarket/BuyEvent"};
inline const ChannelName<UintEventChannelSO> kCharacterForceClose{"CharacterMarket/ForceCloseEvent"};  // this one is gone
