// Textured lines that face the camera, and trails behind what moves. The texture runs along the line once, or as often as its
// scale on the material says.
#pragma once
#include "engine/render/gradient.h"
#include "engine/render/renderer.h"

struct LineRenderer : Renderer {
  std::vector<Vec3> points;  // in the world
  f32 startWidth = 0.1f, endWidth = 0.1f;
  std::vector<ColorKey> gradient;  // none: white
  f32 strength = 1;                // up to 4: brighter than the colours
  u8 cover = 0;                    // 0 adds to what is behind, 255 covers it

  Box3 bounds() const override;
  void draw(DrawList&) override;
};

struct TrailRenderer : LineRenderer {  // narrow at the old end when endWidth is smaller
  f32 seconds = 0.5f;                  // how long a place is remembered
  f32 step = 0.08f;                    // units between two points
  bool emitting = true;
  void clearTrail();

  void onLateFrame() override;
  void onDisable() override;

 private:
  std::vector<f64> born_;
};
