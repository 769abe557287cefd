#include "kit/parallel.h"

void parallel(size_t count, const std::function<void(size_t)>& make) {
  static thread_local bool inside = false;
  if (inside || count < 2) {
    for (size_t i = 0; i < count; ++i) make(i);
    return;
  }
  std::atomic<size_t> next = 0;
  std::mutex lock;
  std::exception_ptr failure;
  auto work = [&] {
    inside = true;
    try {
      for (size_t i; (i = next++) < count;) make(i);
    } catch (...) {
      std::lock_guard hold(lock);
      failure = std::current_exception();
      next = count;
    }
    inside = false;
  };
  std::vector<std::thread> threads;
  for (u32 t = 1; t < std::max(1u, std::thread::hardware_concurrency()); ++t) threads.emplace_back(work);
  work();
  for (auto& t : threads) t.join();
  if (failure) std::rethrow_exception(failure);
}
