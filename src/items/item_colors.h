// Colours that say something of an item beside the palette of its texts (data/item_color.h).
#pragma once
#include "data/language.h"
#include "engine/core/math.h"

struct ItemSocketType {  // what is set into a socket
  enum : u8 { FIRE = 1, WATER, ICE, WIND, LIGHTNING, EARTH };
  static bool Is(i32 id) { return id >= FIRE && id <= EARTH; }
  static Color GetColor(i32 id) {
    constexpr u32 colors[] = {0xFFFFFFFF, 0xFF0000FF, 0x0000FFFF, 0x00FFFFFF, 0x00FF00FF, 0xFFFF00FF, 0xFF00FFFF};
    return colorOf(colors[Is(id) ? id : 0]);
  }
  static std::string GetName(i32 id) { return Is(id) ? TextManager::GetText(788 + id) : ""; }
};

struct PentagramSocketType {
  enum : u8 { MAX = 5 };
  static std::string GetName(i32 id) { return id >= 0 && id < MAX ? TextManager::GetText(795 + id) : ""; }
};

struct ItemDurabilityState {
  static Color GetColor(f32 tenths) {  // from red over yellow to green, as GetDurabilityPercent(true) gives it
    constexpr u32 colors[] = {0xFF0000FF, 0xFF3200FF, 0xFF6400FF, 0xFF9600FF, 0xFFC800FF,
                              0xFFFF00FF, 0xC8FF00FF, 0x96FF00FF, 0x64FF00FF, 0x00FF00FF};
    const i32 step = i32(std::lround(tenths * 10));
    return colorOf(colors[step >= 0 && step <= 9 ? step : 0]);
  }
};
