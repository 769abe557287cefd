// Number types and the one way to turn a real number into an integer.
#pragma once
#include "engine/core/std.h"

using u8 = uint8_t;
using u16 = uint16_t;
using u32 = uint32_t;
using u64 = uint64_t;
using i8 = int8_t;
using i16 = int16_t;
using i32 = int32_t;
using i64 = int64_t;
using f32 = float;
using f64 = double;

using Bytes = std::vector<u8>;
using sv = std::string_view;

// Truncates towards zero; NaN gives 0, what is out of range gives the nearest limit.
template <class Int>
constexpr Int saturate(f64 v) {
  using L = std::numeric_limits<Int>;
  if (v != v) return 0;
  if (v <= f64(L::min())) return L::min();
  if (v >= f64(L::max())) return L::max();
  return Int(v);
}

// Nearest whole number, halves to even.
inline f64 roundEven(f64 v) {
  f64 f = std::floor(v), d = v - f;
  if (d != 0.5) return d < 0.5 ? f : f + 1;
  return std::fmod(f, 2) == 0 ? f : f + 1;
}
