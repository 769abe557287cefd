// Work handed to the main thread: runs at the start of the next frame, in order.
#pragma once
#include "engine/core/thing.h"

class Poster {  // may be kept by any thread; what it posts after the Client's end is dropped
 public:
  void operator()(std::function<void()>) const;
  void operator()(RawRef owner, std::function<void()>) const;  // dropped when the owner is gone by then

 private:
  friend class Inbox;
  struct Queue {
    std::mutex lock;
    std::vector<std::function<void()>> actions;
    bool open = true;
  };
  std::shared_ptr<Queue> queue_;
};

class Inbox {
 public:
  Inbox();
  ~Inbox();
  Poster poster() const { return poster_; }
  void run();  // what is posted meanwhile waits for the next call

 private:
  Poster poster_;
};
