#include "character/character_manager.h"
#include "character/user_manager.h"
#include "net/packet_receiver.h"

void CharacterManager::SetBindPotion(i32 slot, u16 item) {
  if (!_isPotionBindLoaded || slot < 0 || size_t(slot) >= _potionBind.size() || _potionBind[size_t(slot)] == item) return;
  _potionBind[size_t(slot)] = item;
  OutPacket request(PacketCode::POTION_BIND);
  for (u16 bound : _potionBind) request.AddUInt16(bound);
  request.Send();
  OnInitPotionBind.raise();
}
bool CharacterManager::UseBindItem(i32 slot) const {
  return slot >= 0 && size_t(slot) < _potionBind.size() && UserManager::SearchItemAndUse(_potionBind[size_t(slot)]);
}
bool CharacterManager::IsItemBind(u16 item) const { return std::ranges::find(_potionBind, item) != _potionBind.end(); }
void CharacterManager::HandlePotionBind(InPacket& p) {
  for (u16& item : _potionBind) item = p.GetUInt16();
  OnInitPotionBind.raise();
  _isPotionBindLoaded = true;
}

PACKETS(Gameplay, {POTION_BIND, to<&CharacterManager::HandlePotionBind>})
