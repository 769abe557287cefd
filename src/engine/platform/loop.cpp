#include "engine/platform/loop.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/core/scene.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"

f64 Loop::ownTime() {
  timespec t{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return f64(t.tv_sec) + f64(t.tv_nsec) / 1e9;
}

void Loop::step(f64 seconds, bool drawn) {
  Window& window = the<Window>();
  Graphics& graphics = the<Graphics>();
  if (window.isOpen()) window.update();
  if (window.takeNewContext()) graphics.renew();
  if (beforeFrame) beforeFrame();
  f64 begun = ownTime();
  the<Frame>().run(seconds);
  if (!the<Frame>().halfway()) the<Input>().endFrame();
  else drawn = drawn && the<Scenes>().covered();  // else the last picture stays
  workTook = ownTime() - begun;
  if (!drawn || !window.isOpen() || !graphics.ready()) return;
  graphics.begin(nullptr, window.width(), window.height());
  graphics.clear(background);
  the<Cameras>().draw(nullptr, window.width(), window.height());
  graphics.drawCanvases();
  graphics.compileNext();
  graphics.endFrame();
  window.show();
}

// Packets, sounds and timers go on whatever is seen.
Loop::Pace Loop::pace() const {
  constexpr Pace kHidden{8, 0}, kAside{15, 15}, kResting{10, 2};
  constexpr f64 kAwake = 3;  // seconds after a touch
  const Window& w = the<Window>();
  if (w.isOpen() && !w.isShown()) return kHidden;
  if (w.isOpen() && resting && Clock::real() - w.lastTouch() > kAwake) return kResting;
  bool slower = framesPerSecond > 0 && framesPerSecond <= kAside.frames;
  return the<Input>().hasFocus() || slower ? Pace{framesPerSecond, framesPerSecond} : kAside;
}

void Loop::run() {
  constexpr f64 kLongest = 0.25;  // a frame after a stall does not jump further
  f64 before = Clock::real(), picture = 0;
  while (!the<Frame>().quitting() && !the<Window>().closed()) {
    f64 now = Clock::real();
    Pace p = pace();
    bool drawn = p.pictures == p.frames || (p.pictures > 0 && now >= picture + 1 / p.pictures);
    if (drawn) picture = now;
    const f64 passed = now - before, counted = std::min(passed, kLongest);
    the<Clock>().wall += passed - counted;
    step(counted, drawn);
    before = now;
    f64 left = p.frames > 0 ? now + 1 / p.frames - Clock::real() : 0;
    if (left > 0 && !the<Frame>().halfway()) std::this_thread::sleep_for(std::chrono::duration<f64>(left));
  }
  the<Hooks>().quit();
}
