// The graphics card: a context, textures, targets, and the canvas's triangles. OpenGL ES 3.0; without a window it makes a
// context of its own, which needs no display.
#pragma once
#include "engine/render/quads.h"
#include "engine/render/sprite.h"

class Gpu;

class RenderTarget : public Thing {  // a picture that is drawn into; smaller than asked for where the card has a limit
 public:
  RenderTarget(int width, int height, bool depth, int samples = 0);  // samples: 4 for smooth edges
  static void fit(std::unique_ptr<RenderTarget>&, int width, int height, bool depth, int samples = 0);  // one of that size
  ~RenderTarget() override { release(); }
  void prepare();  // on the card; by itself when it is drawn into
  void release();  // what is in it goes, and its memory with it
  int width() const { return texture.width; }
  int height() const { return texture.height; }
  Texture texture;  // y up, unlike loaded ones

 private:
  friend class Graphics;
  void resolve();
  const Vec2i wanted_;
  const bool depth_;
  const int samples_;
  u32 context_ = 0;
  u32 frame_ = 0, sampled_ = 0, buffers_[2] = {};  // sampled_: the frame with several samples a pixel
};

class Graphics {  // the<Graphics>()
 public:
  Graphics();
  ~Graphics();

  bool start();                                       // false when there is no way to draw; says why in the log
  void useWindow(std::function<void()> makeCurrent);  // in place of start(): the window's context
  bool ready() const { return ready_; }
  void renew();  // the context has gone with all that was in it: everything is made anew in another one
  u32 context() const { return context_; }  // its number: what belongs to another one is no more
  bool compileShaders();                    // all there are; false: some fail
  void compileNext();                       // one of them: each frame from the first on, so that no first use interrupts the game

  void begin(RenderTarget*, int width, int height);  // none: the window
  void clear(Color, bool depth = true);
  void clearDepth();
  void drawQuads(const QuadList&, u32 firstBatch, u32 batchCount, const Affine2& toPixels);
  void drawCanvases();  // all of the<Canvases>() onto the current target
  Picture read();       // the current target
  Vec2i size() const;   // of the current target

  void release(Texture&);
  void endFrame();  // frees what lists and textures that are gone have left

  Gpu& gpu();  // for the renderer's other parts

 private:
  struct Body;
  std::unique_ptr<Body> body_;
  bool ready_ = false;
  u32 context_ = 1;
};
