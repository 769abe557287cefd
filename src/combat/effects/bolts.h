// Lines that jump: lightning from an effect to whom it strikes, and arcs between two ends of one effect.
#pragma once
#include "combat/effects/aim.h"
#include "engine/render/lines.h"

struct LighteningScript : Component, AimedEffect {
  Ref<SceneObject> target;
  bool Main = false;  // takes the others of its object along, to the same target
  bool AutoStart = false;
  Ref<Material> mat;  // its texture: the bolt's frames, on a sheet
  i32 columns = 2, rows = 8;
  f32 framesPerSecond = 10;  // so often it takes another shape
  bool randomize = false;    // any frame, not the next one
  std::vector<ColorKey> Gradient;
  i32 points = 5;  // ends included
  f32 pointsDisplacement = 0.1f, lineScale = 1, strength = 1;
  bool distanceBasedDisplacement = true;  // long bolts stray further
  bool zDisplacement = false;

  void StartProcess();
  void Stop();
  void Aim(const EffectAim& aim) override;
  void onEnable() override;
  void onDisable() override { Stop(); }

 private:
  void Initialize();
  Routine TickC();
  void Draw();
  void ShowFrame(i32 frame);
  Ref<LineRenderer> _line;
  i32 _index = 0;
};

struct Electric : Component {
  Ref<SceneObject> transformPointA, transformPointB;
  i32 pointsCount = 5;
  f32 timerTimeOut = 0.05f;  // seconds between two shapes

  void onFrame() override;

 private:
  f32 _timer = 0, _randomness = 0;
};
