// What effects are made of besides particles, lines and marks: things that grow and beat, and lightning.
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/render/lines.h"

namespace {
// The object's size over time: what grows out of the ground, or beats.
struct Beat : Component {
  f32 every = 3;  // seconds; 0: once
  std::vector<ValueKey> sizes;
  void onCreate() override { whole_ = object->localScale(); }
  void onEnable() override { started_ = Time::now(); }
  void onFrame() override {
    f32 t = f32(Time::now() - started_);
    f32 size = along(sizes, every > 0 ? std::fmod(t, every) : t);
    object->setLocalScale(whole_ * std::max(size, 1e-3f));
  }

 private:
  Vec3 whole_;
  f64 started_ = 0;
};
CONTENT_COMPONENT(Beat, Component, every, sizes)

// A bolt between its object and another point. It changes its shape all the time and is gone between two strokes.
struct Lightning : LineRenderer {
  Vec3 to{0, -4, 0};  // from the object
  f32 every = 2.4f, lasts = 0.5f;
  f32 wide = 0.16f;

  void onEnable() override {
    LineRenderer::onEnable();
    started_ = Time::now();
  }
  void onFrame() override {
    f64 now = Time::now() - started_;
    f32 since = f32(std::fmod(now, f64(every)));
    points.clear();
    if (since > lasts) return;
    constexpr f64 kShapes = 28;  // a second; layers of one bolt have the same
    Vec3 from = object->position();
    u32 dice = u32(now * kShapes) * 2654435761u + u32(i32(from.x * 64 + from.z * 4096));
    auto some = [&] { return f32((dice = dice * 1664525u + 1013904223u) >> 8) / f32(1 << 24) * 2 - 1; };
    const Mat4& world = object->world();
    points = {world.offset(), world.point(to)};
    f32 off = 0.16f * length(to);
    for (int i = 0; i < 5; ++i, off *= 0.52f) {
      std::vector<Vec3> finer{points[0]};
      for (size_t k = 1; k < points.size(); ++k) {
        finer.push_back((points[k - 1] + points[k]) * 0.5f + Vec3{some(), some() * 0.3f, some()} * off);
        finer.push_back(points[k]);
      }
      points = std::move(finer);
    }
    startWidth = wide * (1 - since / lasts), endWidth = startWidth * 0.6f;
  }

 private:
  f64 started_ = 0;
};
CONTENT_COMPONENT(Lightning, LineRenderer, to, every, lasts, wide)
}  // namespace
