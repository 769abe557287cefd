// What the window is told, in the order of the player's hands. SDL speaks of all keys since the last time, and then of what the
// input method made of those that it took for itself.
// While somebody writes, a frame gets no more than it can tell apart: text, and then one key that edits or leads elsewhere. A
// press and a shortcut wait until all before them is written. Nobody loses anything by that: the rest is for the next frame.
#pragma once
#include <SDL2/SDL.h>

#include "engine/core/types.h"

class EventQueue {
 public:
  struct Event {
    SDL_Event sdl;
    bool isMade;  // by the input method; else a text belongs to the key before it
    bool isMute;  // nobody wrote yet: of a key comes no text
  };
  ~EventQueue();
  void read(bool isComposing);                // once a frame; a field may have ended what was composed
  std::optional<Event> next(bool isWriting);  // none: the rest is for the next frame

 private:
  void sort(size_t from);
  std::deque<Event> waiting_;
  bool composing_ = false;            // behind the last one that is sorted
  bool wrote_ = false, led_ = false;  // in this frame
  SDL_Keycode last_ = 0;              // that led
};
