// Drives the<Frame>() in real time: window events, one frame, the picture, a pause.
#pragma once
#include "engine/core/math.h"

class Loop {  // the<Loop>()
 public:
  f64 framesPerSecond = 60;  // 0: as fast as it goes
  Color background{0.07f, 0.1f, 0.12f, 1};
  std::function<void()> beforeFrame;

  void run();  // until the window is closed or the<Frame>() quits
  void step(f64 seconds);
};
