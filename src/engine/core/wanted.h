// What several may want at once: it holds while anybody does, each for as long as he lives.
#pragma once
#include "engine/core/thing.h"

class Wanted {
 public:
  void set(const Thing& by, bool on) {
    std::erase_if(by_, [&](auto& who) { return !who.thing() || who.thing() == &by; });
    if (on) by_.push_back(RawRef(&by));
  }
  operator bool() const {
    return std::ranges::any_of(by_, [](auto& who) { return who.thing(); });
  }

 private:
  std::vector<RawRef> by_;
};
