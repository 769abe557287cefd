// One loop on all cores.
#pragma once
#include <thread>
#include <vector>

namespace art {
void onAllCores(size_t count, auto work) {
  size_t threads = std::max(2u, std::thread::hardware_concurrency());
  std::vector<std::jthread> running;
  for (size_t t = 0; t < threads; ++t)
    running.emplace_back([=, &work] {
      for (size_t i = t; i < count; i += threads) work(i);
    });
}
}  // namespace art
