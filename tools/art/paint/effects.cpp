// White shapes for particles, ribbons and ground marks; colour comes from the vertices.
#include "engine/core/log.h"
#include "paint/painting.h"
#include "tools/parallel.h"

namespace {
using Shape = f32 (*)(vec2 p, f32 far, f32 angle, f32 rough);  // p from −1 to 1, y up; far from the middle

f32 rising(f32 from, f32 to, f32 v) { return smoothstep(from, to, v); }
f32 within(f32 outer, f32 inner, f32 v) { return 1 - smoothstep(inner, outer, v); }  // 1 below inner, 0 beyond outer
f32 bell(f32 v, f32 wide) { return std::exp(-v * v / (wide * wide)); }
f32 folded(f32 angle, f32 step) {
  return std::fmod(angle + 4 * kPi + step / 2, step) - step / 2;
}  // the same in each part of the circle

f32 softDot(vec2, f32 far, f32, f32) { return std::pow(std::max(0.f, 1 - far), 2.f); }
f32 flame(vec2 p, f32, f32, f32 rough) {  // one tip, bent like an S
  f32 up = (p.y + 1) / 2, bend = 0.3f * up * std::sin(up * 4.4f);
  f32 wide = 0.56f * std::pow(std::max(0.f, 1 - up), 0.8f) * std::sqrt(std::clamp(up * 3.5f, 0.f, 1.f));
  return within(1, 0.3f, std::abs(p.x - bend) / (wide + 0.001f)) * (0.75f + 0.45f * rough);
}
f32 spark(vec2 p, f32 far, f32, f32) {
  return std::max(std::max(0.f, 1 - std::abs(p.x) * 6) * std::max(0.f, 1 - std::abs(p.y)), std::max(0.f, 1 - far * 3));
}
f32 ring(vec2, f32 far, f32, f32) {
  return bell(far - 0.8f, 0.07f) + 0.35f * bell(far - 0.68f, 0.16f) * (far < 0.82f ? 1.f : 0.f);
}
f32 shard(vec2 p, f32, f32, f32) {
  f32 v = std::abs(p.x) / (0.28f * std::min(1.f, (1 - std::abs(p.y)) * 1.6f) + 0.001f);
  return v < 1 ? (p.x < 0 ? 0.95f : 0.55f) * within(1, 0.85f, v) : 0;
}
f32 skillCircle(vec2, f32 far, f32 angle, f32) {  // split circles and ticks
  f32 a = within(0.035f, 0.015f, std::abs(far - 0.92f)) * (std::abs(angle - kPi / 2) < 0.32f ? 0.f : 1.f) +
          within(0.02f, 0.008f, std::abs(far - 0.84f)) +
          within(0.03f, 0.012f, std::abs(far - 0.46f)) * (std::abs(angle + kPi / 2) < 0.4f ? 0.f : 1.f);
  if (far > 0.74f && far < 0.82f) a += within(0.02f, 0.006f, std::abs(folded(angle, kPi / 12)) * far);
  vec2 q = onCircle(folded(angle, kPi / 3)) * far - vec2(0.64f, 0);
  f32 diamond = std::abs(q.x) * 0.8f + std::abs(q.y);
  return a + within(0.018f, 0.006f, std::abs(diamond - 0.075f)) + 0.8f * within(0.03f, 0.015f, diamond) +
         0.1f * within(0.95f, 0.5f, far);
}
f32 smoke(vec2, f32 far, f32, f32 rough) { return within(0.95f, 0.1f, far + (rough - 0.5f) * 0.9f) * 0.8f; }
f32 streak(vec2 p, f32, f32, f32) {
  return std::pow(std::max(0.f, 1 - std::abs(p.y)), 1.8f) * (p.x * 0.5f + 0.5f) *
         (0.7f + 0.6f * clouds(vec2(p.x * 1.6f, p.y * 12.8f) + 17.f, 3));
}
f32 star(vec2 p, f32 far, f32, f32) {
  return std::max(0.f, 1 - std::sqrt(std::abs(p.x)) - std::sqrt(std::abs(p.y))) * 2.2f +
         std::pow(std::max(0.f, 1 - far), 3.f) * 0.6f;
}
f32 bolt(vec2 p, f32, f32, f32) { return bell(p.x, 0.1f) + 0.35f * bell(p.x, 0.42f); }
f32 line(vec2 p, f32 far, f32 angle, f32 rough) { return bolt({p.y, p.x}, far, angle, rough); }
f32 sweep(vec2 p, f32, f32, f32) { return 0.9f * bell(p.y, 0.55f); }
f32 leaf(vec2, f32 far, f32 angle, f32) {
  return within(0.85f, 0.6f, far / (0.25f + 0.7f * std::pow(std::cos(folded(angle, kPi / 2) * 2), 2.f) + 0.001f));
}
f32 arc(vec2, f32 far, f32 angle, f32) {
  f32 t = std::clamp((angle + 1.8f) / 3.6f, 0.f, 1.f), wide = 0.3f * std::sin(kPi * std::pow(t, 1.6f)),
      v = (0.9f - far) / (wide + 0.001f);
  f32 a = v > 0 && v < 1
              ? std::pow(1 - v, 1.5f) * (0.6f + 0.7f * clouds(vec2(angle * 3, far * 14) + 20.f, 3)) * rising(0, 0.25f, t)
              : 0;
  return a + (wide > 0.02f ? bell(far - 0.9f, 0.02f) * t * 0.8f : 0);
}
f32 chevrons(vec2, f32 far, f32 angle, f32) {  // where one walks to
  vec2 q = onCircle(folded(angle, kPi / 2)) * far;
  f32 a = within(0.1f, 0.05f, far);
  for (f32 at : {0.48f, 0.76f})
    a += within(0.075f, 0.045f, std::abs(q.x - at - std::abs(q.y) * 0.9f)) * within(0.3f, 0.25f, std::abs(q.y)) *
         (at < 0.6f ? 1.f : 0.55f);
  return a;
}
f32 fan(vec2, f32 far, f32 angle, f32) {
  f32 t = std::abs(angle + kPi / 2),
      a = far < 0.96f && t < 0.62f ? 0.16f + 0.3f * std::pow(far, 4.f) + within(0.025f, 0.01f, std::abs(far - 0.93f)) : 0;
  return a + (far < 0.95f ? within(0.02f, 0.008f, std::abs(t - 0.61f) * far) : 0);
}
f32 target(vec2, f32 far, f32 angle, f32) {
  f32 wide = 0.05f + 0.07f * std::pow(std::abs(std::cos(angle)), 2.f);
  return within(wide, wide * 0.55f, std::abs(far - 0.82f)) * (std::abs(std::sin(angle)) > 0.95f ? 0.f : 1.f) +
         0.25f * within(0.3f, 0, std::abs(far - 0.78f));
}
f32 drop(vec2 p, f32, f32, f32) {  // rain and splashes
  f32 wide = 0.3f * std::sqrt(std::max(0.f, 0.8f * 0.8f - p.y * p.y)) * (p.y < 0 ? 1.f : 1 - p.y);
  return within(1, 0.5f, std::abs(p.x) / (wide + 0.001f));
}
constexpr std::pair<const char*, Shape> kShapes[] = {
    {"dot", softDot},   {"flame", flame},   {"spark", spark},   {"ring", ring}, {"shard", shard}, {"skill-circle", skillCircle},
    {"smoke", smoke},   {"streak", streak}, {"star", star},     {"bolt", bolt}, {"leaf", leaf},   {"arc", arc},
    {"walk", chevrons}, {"fan", fan},       {"target", target}, {"drop", drop}, {"line", line},   {"sweep", sweep}};
}  // namespace

std::vector<std::pair<std::string, Picture>> effectSprites() {
  constexpr i32 kSize = 128;
  std::vector<std::pair<std::string, Picture>> all(std::size(kShapes));
  parallel(all.size(), [&](size_t i) {
    auto [name, shape] = kShapes[i];
    all[i] = {str("fx-", name), {kSize, kSize, Bytes(kSize * kSize * 4, 255)}};
    for (i32 y = 0; y < kSize; ++y)
      for (i32 x = 0; x < kSize; ++x) {
        vec2 p = (vec2(x, kSize - 1 - y) + 0.5f) / f32(kSize / 2) - 1.f;
        f32 a = shape(p, length(p), std::atan2(p.y, p.x), clouds(vec2(x, y) / 14.f + 31.f * f32(i), 3));
        f32 rim = std::min(1.f, (1 - std::max(std::abs(p.x), std::abs(p.y))) * 20);  // nothing reaches beyond its picture
        if (shape == line || shape == sweep) rim = 1;                                // as long as one likes
        all[i].second.pixels[size_t((y * kSize + x) * 4 + 3)] = u8(std::clamp(a * rim, 0.f, 1.f) * 255);
      }
  });
  return all;
}
