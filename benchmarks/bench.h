// One figure a line: name, measured, goal, ratio to a peer. A figure is the median of its rounds, ours and the peer's in turn.
//   FIGURE("core", "10,000 objects with 1 % hooks, a frame", "ms", 0.02) { prepare…; return [=] { what is measured }; }
#pragma once
#include "engine/core/types.h"

namespace bench {
using Work = std::function<void()>;

struct Figure {
  const char *group, *name, *unit;  // "ms", "us", "ns"
  f64 goal;                         // at most
  Work (*ours)();                   // prepares, and gives what is measured
  Work (*peer)() = nullptr;
  f64 peerGoal = 0;  // ours ÷ peer's at most this; 0: no such goal
  int repeat = 1;    // how often the work runs within one round; the figure is for one
  f64 slowest = 0;   // at most this for 99 of 100 runs; 0: only the median counts
  int rounds = 9;
};
int add(Figure);
void missed(std::string why);  // from within a figure that cannot be measured
void took(f64 seconds);        // from within the work, in place of the stopwatch
f64 cpu();                     // seconds of this thread's own work so far

}  // namespace bench

#define FIGURE_JOIN2(a, b) a##b
#define FIGURE_JOIN(a, b) FIGURE_JOIN2(a, b)
#define FIGURE(group, name, unit, goal, ...)                                                          \
  static bench::Work FIGURE_JOIN(work, __LINE__)();                                                   \
  [[maybe_unused]] static int FIGURE_JOIN(figure, __LINE__) =                                         \
      bench::add({group, name, unit, goal, &FIGURE_JOIN(work, __LINE__) __VA_OPT__(, ) __VA_ARGS__}); \
  static bench::Work FIGURE_JOIN(work, __LINE__)()
