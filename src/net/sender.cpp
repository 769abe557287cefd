#include "net/sender.h"

using enum PacketCode;

namespace Sender {
void SendCharacterList() { OutPacket::SendSimple(CHARACTER_LIST); }
void SendLogout(u8 type) { OutPacket(LOGOUT).AddUInt8(type).Send(); }
OutPacket ItemRepair(u8 storage, u8 slot, i64 amount) {
  OutPacket packet(ITEM_REPAIR);
  packet.AddUInt8(storage).AddUInt8(slot);
  if (amount > 0) packet.AddInt64(amount);
  return packet;
}
void SendItemRepair(u8 storage, u8 slot, i64 amount) { ItemRepair(storage, slot, amount).Send(); }
void SendItemSplit(u8 storage, u8 slot, u16 amount) {
  OutPacket(ITEM_SPLIT).AddUInt8(storage).AddUInt8(slot).AddUInt16(amount).Send();
}
void SendMultiUse(u8 storage, u8 slot, u16 amount) {
  OutPacket(ITEM_MULTIUSE).AddUInt8(storage).AddUInt8(slot).AddUInt16(amount).Send();
}
void SendLanguage(sv language) { OutPacket(LANGUAGE).AddString(language).Send(); }
void SendDuelRequest(u32 target) { OutPacket(DUEL_REQUEST).AddUInt32(target).Send(); }
void SendDuelAnswer(u8 result) { OutPacket(DUEL_ANSWER).AddUInt8(result).Send(); }
void SendBattleSoccerRequest(u32 target) { OutPacket(BATTLE_SOCCER_REQUEST).AddUInt32(target).Send(); }
void SendBattleSoccerAnswer(u8 result) { OutPacket(BATTLE_SOCCER_ANSWER).AddUInt8(result).Send(); }
}  // namespace Sender
