// What is done to the finished picture of the world. Settings and events write it, the renderer reads it each frame.
#pragma once
#include "engine/core/math.h"

struct PostEffects {  // the<PostEffects>()
  bool bloom = false;
  f32 bloomIntensity = 1;
  bool gammaOn = true;
  f32 gamma = 0;  // -1 to 1, 0 leaves the picture as it is
  bool chromaticAberration = false;
  struct Vignette {
    bool on = false;
    Color color{0, 0, 0, 1};
    f32 smoothness = 0.2f, intensity = 0.7f;
  } vignette;
  f32 resolutionScale = 1;  // of the world, not of the interface
};
