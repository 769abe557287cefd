// What a market keeps of a price.
#pragma once
#include "engine/core/types.h"

inline i64 MarketFee(i64 price, i32 percent) {  // of the largest prices, too
  const i64 p = std::clamp(percent, 0, 100);
  return price / 100 * p + price % 100 * p / 100;
}
