// Drives the program from outside, by tests and by hand: one command a line from standard input, "ok" or why not as answer.
//   click NAME | use NAME | type NAME TEXT | key NAME | see TEXT | gone TEXT | wait SECONDS | picture FILE
//                 NAME: an object's path, in which a number stands for that child; or the text on it; or who is in view
//                 use: with the right button, so with the chosen skill; both wait until a press counts there
//   hold KEY SECONDS | down X Y | up      the pointer: X, Y are pixels from the upper left, as in a picture
//   reach X Z     the player's figure stands there, or comes there; without a place it answers where that is
//   pace          answers how fast frames have come since the last time, and how long the slowest ones took
//   longest       answers the longest frame since the last time, without and with its picture: this thread's own milliseconds
#pragma once
#include "engine/core/thing.h"

class Drive : public Thing {  // the<Drive>()
 public:
  ~Drive();
  void start();                                // reads on a thread of its own
  void step();                                 // before each frame
  std::optional<std::string> run(sv command);  // an answer, empty when all went well; none: not done yet

 private:
  void obey();
  std::string picture(const std::string& file);
  std::mutex _lock;
  std::deque<std::string> _lines;
  bool _ended = false;
  std::string _current;
  f64 _since = 0;
  std::vector<f64> _frameTimes;  // since the last "pace"
  f64 _lastFrame = 0;
  f64 _begun = 0, _longestWork = 0, _longestFrame = 0;  // since the last "longest"
  std::thread _thread;
};
