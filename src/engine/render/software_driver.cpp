// A driver that draws with the processor frees the record of a finished picture while one of its threads may still be letting go
// of the mutex in it. That writes a 0 into memory which has another owner by then. So in this program a mutex ends only once
// nobody holds it.
#ifndef SANITIZED  // they have this function themselves
#include <dlfcn.h>
#include <pthread.h>

extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
  static const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
  timespec until{};
  clock_gettime(CLOCK_REALTIME, &until);
  ++until.tv_sec;  // a thread that ends a mutex which it holds itself gets on, too
  if (pthread_mutex_timedlock(mutex, &until) == 0) pthread_mutex_unlock(mutex);
  return destroy(mutex);
}
#endif
