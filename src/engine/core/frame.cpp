#include "engine/core/frame.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/inbox.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"

void Frame::raise(Moment m) {
  static constexpr sv names[] = {"inbox", "fixed step", "pointer", "animation", "layout", "end of frame", "draw"};
  try {
    at(m).raise();
  } catch (...) { reportFault(str("frame, ", names[size_t(m)])); }
}

void Frame::run(f64 seconds) {
  constexpr f64 kMostDebt = 0.3;  // after a stall the world does not run to catch up
  Clock& clock = the<Clock>();
  Hooks& hooks = the<Hooks>();
  Routines& routines = the<Routines>();
  if (!halfway_) {
    clock.advance(seconds);
    the<Inbox>().run();
    raise(Moment::Inbox);
  } else {
    clock.wall += seconds;
  }
  halfway_ = !the<Scenes>().update();
  if (halfway_) {  // packets and everybody else wait until the scene is whole; only its cover is drawn
    raise(Moment::Layout);
    return hooks.free();
  }

  hooks.firstFrames();  // a fixed step, too, finds what they prepared
  fixedDebt_ = std::min(fixedDebt_ + clock.delta, kMostDebt);
  while (fixedDebt_ >= Clock::kFixedStep - 1e-9) {
    fixedDebt_ -= Clock::kFixedStep;
    clock.fixedNow += Clock::kFixedStep;
    ++clock.fixedSteps;
    clock.inFixedStep = true;
    raise(Moment::FixedStep);
    hooks.run(kFixedStepHook, &Component::onFixedStep);
    routines.run(WaitFor::FixedStep);
    clock.inFixedStep = false;
  }

  raise(Moment::Pointer);
  hooks.firstFrames();
  hooks.run(kFrameHook, &Component::onFrame);
  hooks.runLater(clock.now);
  routines.run(WaitFor::NextFrame);
  raise(Moment::Animation);
  hooks.firstFrames();
  hooks.run(kLateFrameHook, &Component::onLateFrame);
  raise(Moment::Layout);
  raise(Moment::EndOfFrame);
  routines.run(WaitFor::EndOfFrame);
  raise(Moment::Draw);
  hooks.free();
}
