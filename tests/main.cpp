#include <gtest/gtest.h>

#include "engine/core/log.h"

// A test in which an exception left a hook, a routine or a handler has failed, unless it took the faults itself.
class NoFaults : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { takeFaults(); }
  void OnTestEnd(const testing::TestInfo&) override {
    for (auto& f : takeFaults()) ADD_FAILURE() << f;
  }
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new NoFaults);
  setLogLevel(Log::Warning);
  return RUN_ALL_TESTS();
}
