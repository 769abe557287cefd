#include "data/item_color.h"

Color ItemColorType::GetColor(i32 id) {
  static constexpr std::pair<u8, u32> palette[] = {
      {OPTION, 0x80B2FF},    {LOW_LEVEL, 0xFF331A}, {LEVEL, 0xFFCC1A},    {EXCELLENT, 0x1AFF80},
      {ARCHANGEL, 0xFF1AFF}, {LEGENDARY, 0xFF8000}, {DISABLED, 0x666666}, {PVP, 0xCC80CC},
      {SOCKET, 0xB266FF},    {TOOLTIP, 0xE66666},   {ANCIENT, 0x66FFCC},
  };
  for (auto [known, rgb] : palette)
    if (known == id) return colorOf(rgb << 8 | 255);
  return {};
}
std::string ItemColorType::GetColorString(i32 id) { return GetColor(id).hex(false); }
