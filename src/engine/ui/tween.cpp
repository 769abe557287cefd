#include "engine/ui/tween.h"

#include "engine/core/clock.h"

// Each family has one curve that begins slowly; the others are that curve turned around, or both halves.
static f32 bounceOut(f32 t) {
  constexpr f32 n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
  return t -= 2.625f / d, n * t * t + 0.984375f;
}
static f32 elasticIn(f32 t, f32 period) {
  if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
  return -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1 - period / 4) * 6.2831853f / period);
}
static f32 in(int family, f32 t, bool half) {
  switch (family) {
    case 0: return t * t;
    case 1: return t * t * t;
    case 2: return t * t * t * t;
    case 3: return t * t * t * t * t;
    case 4: return 1 - std::cos(t * 1.5707963f);
    case 5: return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
    case 6: return 1 - std::sqrt(std::max(1 - t * t, 0.f));
    case 7: return elasticIn(t, half ? 0.45f : 0.3f);
    case 8: {
      f32 s = 1.70158f * (half ? 1.525f : 1);
      return t * t * ((s + 1) * t - s);
    }
    default: return 1 - bounceOut(1 - t);
  }
}
f32 ease(TweenEasing e, f32 t) {
  if (e == TweenEasing::Swing) e = TweenEasing::OutQuad;
  int n = int(e) - int(TweenEasing::InQuad);
  if (n < 0 || n >= 30) return t;
  switch (n % 3) {
    case 0: return in(n / 3, t, false);
    case 1: return 1 - in(n / 3, 1 - t, false);
    default: return t < 0.5f ? in(n / 3, t * 2, true) / 2 : 1 - in(n / 3, 2 - t * 2, true) / 2;
  }
}

Tween Tween::color(Color from, Color to, f32 seconds, std::function<void(Color)> changed) {
  return {.seconds = seconds, .unscaled = true, .changed = [=, call = std::move(changed)](f32 t) { call(mix(from, to, t)); }};
}

RoutineHandle TweenRunner::start(Component& host, Tween t) {
  stop();
  if (!t.changed) return {};
  if (host.object->activeInHierarchy()) return routine_ = host.start(run(std::move(t)));
  t.changed(t.to);
  return {};
}
Routine TweenRunner::run(Tween t) {
  for (f32 passed = 0; passed < t.seconds;) {
    co_await nextFrame();
    passed += f32(t.unscaled ? Time::unscaledDelta() : Time::delta());
    if (passed < t.seconds) t.changed(mix(t.from, t.to, ease(t.easing, passed / t.seconds)));
  }
  t.changed(t.to);
  if (t.finished) t.finished();
}
