// Drives the<Frame>() in real time: window events, one frame, the picture, a pause.
#pragma once
#include "engine/core/math.h"

class Loop {  // the<Loop>()
 public:
  f64 framesPerSecond = 60;  // 0: as fast as it goes
  Color background{0.07f, 0.1f, 0.12f, 1};
  std::function<void()> beforeFrame;
  f64 workTook = 0;      // by the last frame before its picture, in seconds as ownTime() counts them
  bool resting = false;  // a still page covers everything: few pictures, until something is touched

  void run();  // until the window is closed or the<Frame>() quits
  void step(f64 seconds, bool drawn = true);
  static f64 ownTime();  // seconds that this thread has worked; others on the machine do not lengthen them

 private:
  struct Pace {
    f64 frames, pictures;  // a second; 0 frames: as fast as it goes
  };
  Pace pace() const;
};
