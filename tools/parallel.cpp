#include "tools/parallel.h"

static std::atomic<i32> freeCores = i32(std::max(1u, std::thread::hardware_concurrency())) - 1;
static bool takeCore() {
  if (freeCores.fetch_sub(1) > 0) return true;
  ++freeCores;
  return false;
}

void parallel(size_t count, const std::function<void(size_t)>& make) {
  std::atomic<size_t> next = 0;
  std::mutex lock;
  std::exception_ptr failure;
  auto work = [&] {
    try {
      for (size_t i; (i = next++) < count;) make(i);
    } catch (...) {
      std::lock_guard hold(lock);
      failure = std::current_exception();
      next = count;
    }
  };
  std::vector<std::thread> threads;
  while (threads.size() + 1 < count && takeCore())
    threads.emplace_back([&] {
      work();
      ++freeCores;
    });
  work();
  for (auto& t : threads) t.join();
  if (failure) std::rethrow_exception(failure);
}
