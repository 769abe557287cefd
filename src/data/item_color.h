// The palette of item texts.
#pragma once
#include "engine/core/math.h"

struct ItemColorType {
  enum : u8 {
    COMMON = 0,
    OPTION = 1,
    LOW_LEVEL = 2,
    LEVEL = 3,
    EXCELLENT = 4,
    ARCHANGEL = 6,
    LEGENDARY = 7,
    DISABLED = 10,
    PVP = 11,
    SOCKET = 12,
    TOOLTIP = 13,
    ANCIENT = 20
  };
  static Color GetColor(i32 id);              // white where the palette has none
  static std::string GetColorString(i32 id);  // RRGGBB
};
