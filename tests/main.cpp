#include <gtest/gtest.h>

#include "engine/core/log.h"

// A test in which an exception left a hook, a routine or a handler has failed, unless it took the faults itself.
class NoFaults : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { takeFaults(); }
  void OnTestEnd(const testing::TestInfo&) override {
    for (auto& f : takeFaults()) ADD_FAILURE() << f;
  }
};

#if defined(__has_feature)
#if __has_feature(thread_sanitizer)
// The library mixes beside us with fences of its own, which the sanitizer can't see. Some of its functions end with a jump into
// the unlocking of its mutex, which then looks like ours.
extern "C" const char* __tsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions() { return "called_from_lib:libopenal.so\nmutex:test_engine_threads\n"; }
#endif
#endif

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new NoFaults);
  setLogLevel(Log::Warning);
  return RUN_ALL_TESTS();
}
