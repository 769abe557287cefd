// What the server tells of companions and mounts of the units in view.
#pragma once
#include "engine/core/types.h"

class InPacket;

namespace PetManager {
void HandleViewport(InPacket&);  // which companion a player has
void HandleAttack(InPacket&);
void HandleMountViewport(InPacket&);
}  // namespace PetManager
