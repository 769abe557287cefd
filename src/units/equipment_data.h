// What others see of a worn item.
#pragma once
#include "engine/core/types.h"

struct EquipmentType {
  enum Slot : u8 {
    WEAPON_01,
    WEAPON_02,
    HELM,
    ARMOR,
    PANTS,
    GLOVES,
    BOOTS,
    WINGS,
    PET,
    PENDANT,
    RING_01,
    RING_02,
    MOUNT,
    PENTAGRAM,
    EARRING_R,
    EARRING_L,
    MAX
  };
};

struct EquipmentData {
  u8 Slot = 0;
  u16 ID = 0xFFFF;
  u8 Attributes = 0;  // level in bits 0 to 4, excellent, ancient
  f32 Time = 0;       // when it was last set
  bool Additive = false, IsIllusion = false;
  u8 Level() const { return Attributes & 31; }
  u8 Flags() const { return u8(Attributes >> 5 & 3); }
};
