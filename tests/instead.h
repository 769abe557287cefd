// In a test: Instead recorded(Above::RemoveAllLoot, [&] { ++removed; });
#pragma once
#include "assets/open_ends.h"

template <class R, class... A>
class Instead {
 public:
  template <class F>
  Instead(OpenEnd<R(A...)>& end, F f) : end_(end), before_(end.connect(std::move(f))) {}
  ~Instead() { end_.connect(std::move(before_)); }
  Instead(const Instead&) = delete;

 private:
  OpenEnd<R(A...)>& end_;
  std::function<R(A...)> before_;
};
template <class R, class... A, class F>
Instead(OpenEnd<R(A...)>&, F) -> Instead<R, A...>;
