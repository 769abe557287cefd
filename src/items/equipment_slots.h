// Which places for gear a character has: some classes lack one, and the server may have switched off others.
#pragma once
#include "engine/core/types.h"

bool HasEquipmentSlot(u8 baseClass, i32 slot);  // slot: of EquipmentType
