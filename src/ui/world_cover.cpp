#include "ui/world_cover.h"

#include "engine/core/clock.h"

Routine SecondsSeen(f64 wanted) {
  for (f64 seen = 0; seen < wanted; seen += the<WorldCover>().IsUp ? 0 : Time::delta()) co_await nextFrame();
}
