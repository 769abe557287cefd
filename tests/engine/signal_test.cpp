#include "engine/core/signal.h"

#include <gtest/gtest.h>

namespace {
struct Listener : Thing {};

TEST(Signal, ARaiseSurvivesWhateverItsSubscribersDo) {
  Signal<int> s;
  Listener a, c, late;
  auto b = std::make_unique<Listener>();
  std::string heard;
  s.on(&a, [&](int) {
    heard += 'a';
    b.reset();
    if (heard == "a") s.on(&late, [&](int) { heard += 'l'; });
  });
  s.on(b.get(), [&](int) { heard += 'b'; });
  auto third = s.on(&c, [&](int i) { heard += char('0' + i); });
  s.raise(7);
  EXPECT_EQ(heard, "a7");  // b died during the raise, late counts from the next one on
  third.off();
  s.raise(8);
  EXPECT_EQ(heard, "a7al");
  s.off(&a);
  s.off(&late);
  EXPECT_TRUE(s.empty());
}

TEST(Signal, AnExceptionEndsTheRaiseAndReachesTheRaiser) {
  Signal<> s;
  Listener a;
  int heard = 0;
  s.on(&a, [] { throw std::runtime_error("no"); });
  s.on(&a, [&] { ++heard; });
  EXPECT_THROW(s.raise(), std::runtime_error);
  EXPECT_EQ(heard, 0);
}
}  // namespace
