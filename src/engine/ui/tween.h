// Values that move from one to another over time, along one of 32 curves.
//   Tween t{.from = 0, .to = 1, .seconds = 0.5f, .changed = [=](f32 v) { group->setAlpha(v); }};   runner.start(*this, t);
#pragma once
#include "engine/core/object.h"

ENUM(TweenEasing, Linear, Swing, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
     InQuint, OutQuint, InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic,
     OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)
f32 ease(TweenEasing, f32 t);  // t from 0 to 1

struct Tween {
  f32 from = 0, to = 1, seconds = 0;
  TweenEasing easing = TweenEasing::Linear;
  bool unscaled = false;
  std::function<void(f32)> changed;  // without it nothing runs
  std::function<void()> finished;

  static Tween color(Color from, Color to, f32 seconds, std::function<void(Color)> changed);  // unscaled
};

class TweenRunner {  // one value of one component: a new tween ends the one before
 public:
  RoutineHandle start(Component& host, Tween);  // to wait for; on an inactive object it is at its end at once
  void stop() { routine_.stop(); }
  bool running() const { return routine_.running(); }
  RoutineHandle end() const { return routine_; }  // co_await runner.end();

 private:
  static Routine run(Tween);
  RoutineHandle routine_;
};
