// The program's window: SDL feeds the<Input>(), the renderer draws into its context.
#pragma once
#include "engine/core/math.h"

class Window {  // the<Window>()
 public:
  Window();
  ~Window();

  // Throws with the reason when no window can be had.
  void open(std::string title, int width, int height);
  bool isOpen() const { return body_ != nullptr; }
  void update();  // events into the<Input>(), size into the<Canvases>(); by the loop before each frame
  void show();    // what was drawn
  void makeCurrent();

  int width() const { return width_; }  // pixels
  int height() const { return height_; }
  bool closed() const { return closed_; }                              // the player closed it
  bool takeNewContext() { return std::exchange(newContext_, false); }  // a phone had given the old one, and all in it, away
  bool isShown() const { return shown_; }                              // not minimised, hidden or in a phone's background
  f64 lastTouch() const { return lastTouch_; }                         // Clock::real() of the last finger, button or key
  void setFullScreen(bool);
  bool isFullScreen() const;
  void setSize(int width, int height);

 private:
  struct Body;
  std::unique_ptr<Body> body_;
  int width_ = 0, height_ = 0;
  Box2 safe_;  // pixels without cut-outs
  bool closed_ = false, shown_ = true, newContext_ = false;
  f64 lastTouch_ = -1e9;
};
