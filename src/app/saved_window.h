// The desktop's window as the player left it.
#pragma once

struct SavedWindow {
  int width, height;  // pixels
  bool isFull;
  static SavedWindow Read(int width, int height);  // these when none was saved
};
