#include "engine/model/apart.h"

Bytes apart(std::span<const u32> all) {
  Bytes out(all.size() * 4);
  u32 before = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    i32 more = i32(all[i] - std::exchange(before, all[i]));
    u32 small = u32(more) << 1 ^ u32(more >> 31);  // 0, -1, 1, -2 …
    for (size_t k = 0; k < 4; ++k) out[k * all.size() + i] = u8(small >> 8 * k);
  }
  return out;
}
std::vector<u32> together(std::span<const u8> from) {
  std::vector<u32> all(from.size() / 4);
  u32 before = 0;
  for (size_t i = 0; i < all.size(); ++i) {
    u32 small = 0;
    for (size_t k = 0; k < 4; ++k) small |= u32(from[k * all.size() + i]) << 8 * k;
    all[i] = before += small >> 1 ^ (0 - (small & 1));
  }
  return all;
}
