// Which places for gear a character has: some classes lack one, and the server may have switched off others.
#pragma once
#include "engine/core/types.h"

bool IsWithoutSlot(u8 baseClass, i32 slot);     // a class that lacks it; slot: of EquipmentType
bool HasEquipmentSlot(u8 baseClass, i32 slot);  // nor has the server switched it off
