#include "engine/platform/loop.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/hooks.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"

void Loop::step(f64 seconds) {
  Window& window = the<Window>();
  Graphics& graphics = the<Graphics>();
  if (window.isOpen()) window.update();
  if (beforeFrame) beforeFrame();
  the<Frame>().run(seconds);
  the<Input>().endFrame();
  if (!window.isOpen() || !graphics.ready()) return;
  graphics.begin(nullptr, window.width(), window.height());
  graphics.clear(background);
  the<Cameras>().draw(nullptr, window.width(), window.height());
  graphics.drawCanvases();
  graphics.endFrame();
  window.show();
}

void Loop::run() {
  constexpr f64 kLongest = 0.25;  // a frame after a stall does not jump further
  f64 before = Clock::real();
  while (!the<Frame>().quitting() && !the<Window>().closed()) {
    f64 now = Clock::real();
    step(std::min(now - before, kLongest));
    before = now;
    f64 left = framesPerSecond > 0 ? now + 1 / framesPerSecond - Clock::real() : 0;
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<f64>(left));
  }
  the<Hooks>().quit();
}
