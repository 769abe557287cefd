/*
 * Reads window size and mode from the ini file, falling back to the caller's size and to a window.
 */
#include "app/saved_window.h"

#include "assets/ini_worker.h"

SavedWindow SavedWindow::Read(int width, int height) {
  using Keys = IniWorker::Keys;
  constexpr int kLeast = 320, kMost = 16384;  // the file can be written by hand
  auto read = [](Keys key, int usual) {
    int value = 0;
    return parse(IniWorker::IniReadValue(IniWorker::Sections::Game, key, ""), value) ? value : usual;
  };
  const int w = read(Keys::ResolutionWidth, 0), h = read(Keys::ResolutionHeight, 0);
  // Width and height count only as a pair: 1920 by 100 is dropped whole.
  if (std::min(w, h) >= kLeast && std::max(w, h) <= kMost) width = w, height = h;
  // Only a stored 0 means full screen.
  return {width, height, read(Keys::WindowMode, 1) == 0};
}
