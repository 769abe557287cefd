// Cameras draw the world each frame: those with a target of their own into that, the others onto the screen, lowest order
// first, below the interface.
#pragma once
#include "engine/core/object.h"
#include "engine/render/graphics.h"

struct View;

struct Camera : Component {
  ENUM_IN_CLASS(Clear, Color, Depth, Nothing)
  i32 order = 0;
  u32 layers = ~0u;      // one bit an object layer
  f32 fieldOfView = 25;  // degrees, from top to bottom
  f32 nearPlane = 0.3f, farPlane = 250;
  bool orthographic = false;
  f32 height = 10;  // orthographic: what is seen of the world, in units
  Clear clear = Clear::Color;
  Color background{0, 0, 0, 1};  // clear ones show what lies behind the picture
  Vec4 area{0, 0, 1, 1};         // of the target: left, bottom, right, top
  Ref<RenderTarget> target;      // none: the screen

  Vec2 pixels() const;             // the size of what it draws into
  Ray rayAt(Vec2 pixel) const;     // counted from the lower left
  Vec3 pixelOf(Vec3 world) const;  // z: how far before the camera; behind it below 0
  View view() const;

  void draw();  // now, into its target

  void onEnable() override;
  void onDisable() override;
};

struct PostEffects {  // what the picture of the world goes through; each part may be off
  struct Bloom {
    bool active = false;
    f32 intensity = 1;
  } bloom;
  struct Vignette {
    bool active = false;
    Color color{0, 0, 0, 1};
    f32 intensity = 0, smoothness = 0.2f;
  } vignette;
  struct ChromaticAberration {
    bool active = false;
    f32 intensity = 0.6f;
  } chromaticAberration;
  struct LiftGammaGain {
    bool active = false;
    Vec4 gamma;  // 0 leaves it as it is, below darker
  } liftGammaGain;
};

class Cameras {  // the<Cameras>()
 public:
  PostEffects effects;
  f32 resolution = 1;    // of the world's picture: 1 is that of the screen
  bool covered = false;  // something opaque lies over the whole screen: what is below it is not drawn

  void draw(RenderTarget* screen, int width, int height);  // by the loop; none: the window
  const std::vector<Camera*>& all() const { return all_; }
  Camera* main() const;  // the lowest of those that draw onto the screen; what players click on

 private:
  friend struct Camera;
  std::vector<Camera*> all_;
};
