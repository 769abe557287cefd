// While a map loads, a cover lies over the world and all that is told there. What is there for some seconds only counts those in
// which it can be seen.
#pragma once
#include "engine/core/client.h"
#include "engine/core/routine.h"

struct WorldCover {  // the<WorldCover>()
  bool IsUp = false;
};
Routine SecondsSeen(f64 seconds);  // co_await SecondsSeen(5)
