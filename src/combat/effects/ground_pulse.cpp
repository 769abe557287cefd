// A mark on the ground that grows and fades once: waves, cracks, scorched earth.
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/render/gradient.h"
#include "engine/render/marks.h"

namespace {
struct GroundPulse : GroundMark {
  f32 startDelay = 0, lasts = 1;  // seconds
  std::vector<ColorKey> colors;   // times its colour
  std::vector<ValueKey> sizes;    // times its size

  void onCreate() override { _whole = size, _full = color, size = 0; }
  void onEnable() override {
    GroundMark::onEnable();
    _started = Time::now();
    size = 0;
  }
  void onFrame() override {
    const f32 t = (f32(Time::now() - _started) - startDelay) / std::max(lasts, 0.01f);
    const bool isThere = t >= 0 && t < 1;
    size = isThere ? _whole * along(sizes, t) : 0;
    color = _full * along(colors, t);
  }

 private:
  f32 _whole = 1;
  Color _full;
  f64 _started = 0;
};
CONTENT_COMPONENT(GroundPulse, GroundMark, startDelay, lasts, colors, sizes)
}  // namespace
