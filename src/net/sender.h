// Game requests that several screens share. Dropped while the link is down.
#pragma once
#include "net/packet.h"

namespace Sender {
void SendCharacterList();
void SendLogout(u8 type);                                   // 0 quit, 1 to the character selection, 2 to the login
OutPacket ItemRepair(u8 storage, u8 slot, i64 amount = 0);  // 0: all that is missing
void SendItemRepair(u8 storage, u8 slot, i64 amount);
void SendItemSplit(u8 storage, u8 slot, u16 amount);
void SendMultiUse(u8 storage, u8 slot, u16 amount);
void SendLanguage(sv language);
void SendDuelRequest(u32 target);
void SendDuelAnswer(u8 result);  // 1 accept, 0 decline
void SendBattleSoccerRequest(u32 target);
void SendBattleSoccerAnswer(u8 result);
}  // namespace Sender
