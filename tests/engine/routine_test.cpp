#include "engine/core/routine.h"

#include "engine/core/log.h"
#include "engine/ui/tween.h"
#include "tests/fixture.h"

namespace {
struct Walker : Component {
  std::string steps;
  Routine count(int n, f64 pause) {
    for (int i = 0; i < n; ++i) {
      steps += char('0' + i);
      co_await seconds(pause);
    }
    steps += '.';
  }
  Routine nothing() { co_return; }
  Routine fails() {
    co_await nextFrame();
    throw std::runtime_error("lost");
  }
  Routine nested() {
    steps += '(';
    co_await nothing();  // continues at once
    co_await count(2, 0);
    try {
      co_await fails();
    } catch (const std::runtime_error&) { steps += '!'; }
    steps += ')';
  }
  Routine endsItself() {
    co_await nextFrame();
    destroy(object);
    co_await nextFrame();
    std::abort();
  }
};
COMPONENT(Walker, Component)
Routine waits(f64 time) { co_await seconds(time); }  // of no object

struct RoutineTest : ClientTest {
  Walker* walker = object("walker")->add<Walker>();
};

TEST_F(RoutineTest, RunsAtOnceUpToItsFirstWait) {
  auto h = walker->start(walker->count(2, 1));
  EXPECT_EQ(walker->steps, "0");
  frames(1, 0.9);
  EXPECT_EQ(walker->steps, "0");
  frames(1, 0.2);
  EXPECT_EQ(walker->steps, "01");
  EXPECT_TRUE(h.running());
  frames(1, 300);
  EXPECT_EQ(walker->steps, "01.");
  EXPECT_FALSE(h.running());
}

TEST_F(RoutineTest, ZeroSecondsGiveUpOneFrame) {
  walker->start(walker->count(2, -1));
  EXPECT_EQ(walker->steps, "0");
  frames(1);
  EXPECT_EQ(walker->steps, "01");
}

TEST_F(RoutineTest, TakesAnyNumber) {  // the sanitizer tells when one is taken for something else
  for (f64 time : {-1.0, 1e30, f64(NAN)}) EXPECT_EQ(walker->start(waits(time)).running(), true) << time;
}

TEST_F(RoutineTest, InnerRoutinesPassOnTheirExceptions) {
  walker->start(walker->nested());
  EXPECT_EQ(walker->steps, "(0");
  frames(3);
  EXPECT_EQ(walker->steps, "(01.!)");
}

TEST_F(RoutineTest, AFaultEndsOnlyThatRoutine) {
  auto h = walker->start(walker->fails());
  walker->start(walker->count(3, 0));
  frames(3);
  EXPECT_FALSE(h.running());
  EXPECT_EQ(walker->steps, "012.");
  EXPECT_EQ(takeFaults(), std::vector<std::string>{"routine of walker (Walker): lost"});
}

TEST_F(RoutineTest, EndsWithItsObject) {
  auto h = walker->start(walker->count(9, 0));
  walker->setEnabled(false);  // a component that is off goes on
  frames(1);
  EXPECT_EQ(walker->steps, "01");
  walker->object->setActive(false);
  EXPECT_FALSE(h.running());
  frames(2);
  EXPECT_EQ(walker->steps, "01");
  EXPECT_FALSE(walker->start(walker->count(1, 0)).running());
  walker->object->setActive(true);
  walker->start(walker->endsItself());
  frames(3);
}

TEST_F(RoutineTest, WaitsForOperationsAndMoments) {
  struct Job : Operation {};
  auto job = std::make_shared<Job>();
  auto wait = [](Walker* w, std::shared_ptr<Job> j) -> Routine {
    co_await endOfFrame();
    w->steps += 'e';
    co_await nextFixedStep();
    w->steps += 'f';
    co_await j;
    w->steps += 'j';
    TweenRunner runner;
    f32 value = 0;
    co_await runner.start(*w, {.to = 4, .seconds = 1, .changed = [&](f32 v) { value = v; }});
    w->steps += str(value);
  };
  walker->start(wait(walker, job));
  frames(1);
  EXPECT_EQ(walker->steps, "e");
  frames(1, 0.02);
  EXPECT_EQ(walker->steps, "ef");
  frames(3);
  job->done = true;
  frames(1);
  EXPECT_EQ(walker->steps, "efj");
  frames(1, 0.5);
  EXPECT_EQ(walker->steps, "efj");
  frames(1, 0.5);
  EXPECT_EQ(walker->steps, "efj4");
}
}  // namespace
