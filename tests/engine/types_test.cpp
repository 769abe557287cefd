#include "engine/core/types.h"

#include <gtest/gtest.h>

TEST(Types, RealNumbersBecomeIntegersWithoutSurprises) {
  EXPECT_EQ(saturate<i32>(-1.9), -1);
  EXPECT_EQ(saturate<i32>(1e300), INT32_MAX);
  EXPECT_EQ(saturate<i32>(-INFINITY), INT32_MIN);
  EXPECT_EQ(saturate<u8>(NAN), 0);
  EXPECT_EQ(saturate<i64>(9.3e18), INT64_MAX);
  EXPECT_EQ(roundEven(2.5), 2);
  EXPECT_EQ(roundEven(3.5), 4);
  EXPECT_EQ(roundEven(-0.5), 0);
}
