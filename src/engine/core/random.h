// Chance for what is only looked at or heard; secrets come from elsewhere.
#pragma once
#include <random>

#include "engine/core/types.h"

inline i32 randomFrom(i32 least, i32 most) {  // both may come
  static thread_local std::minstd_rand generator{std::random_device{}()};
  return std::uniform_int_distribution<i32>(least, std::max(least, most))(generator);
}
