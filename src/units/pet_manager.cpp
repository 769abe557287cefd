#include "units/pet_manager.h"

#include "net/packet_receiver.h"
#include "units/companions.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

void PetManager::HandleViewport(InPacket& p) {
  WorldPlayer* player = ViewportManager::FindPlayer(p.GetUInt32());
  u16 id = p.GetUInt16();
  if (player) player->SetFyrl(id, p.GetUInt8());
}
void PetManager::HandleAttack(InPacket& p) {
  u8 slot = p.GetUInt8();
  WorldPlayer* player = ViewportManager::FindPlayer(p.GetUInt32());
  WorldUnit* target = ViewportManager::FindUnit(p.GetUInt32());
  if (player && target && player->Fyrl && player->FyrlSlot == slot) player->Fyrl->Attack(target);
}
void PetManager::HandleMountViewport(InPacket& p) {
  WorldUnit* unit = ViewportManager::FindUnit(p.GetUInt32());
  if (!unit) return;
  unit->SetMountId(p.GetUInt16());
  unit->LoadMount();
}

PACKETS(Always, {PET_VIEWPORT, PetManager::HandleViewport}, {PET_ATTACK, PetManager::HandleAttack},
        {MOUNT_VIEWPORT, PetManager::HandleMountViewport})
