#include "engine/core/worker.h"

#include "engine/core/client.h"
#include "engine/core/log.h"

Worker::Worker() : post_(the<Inbox>().poster()) {}
Worker::~Worker() {
  {
    std::lock_guard hold(lock_);
    stop_ = true;
  }
  wake_.notify_one();
  if (thread_.joinable()) thread_.join();
}

void Worker::run(std::function<void()> job, std::function<void()> then) {
  std::lock_guard hold(lock_);
  if (!thread_.joinable()) thread_ = std::thread([this] { work(); });
  jobs_.push_back({std::move(job), std::move(then)});
  wake_.notify_one();
}

void Worker::work() {
  std::unique_lock hold(lock_);
  for (;;) {
    wake_.wait(hold, [&] { return stop_ || !jobs_.empty(); });
    if (stop_) return;
    Job job = std::move(jobs_.front());
    jobs_.pop_front();
    hold.unlock();
    try {
      job.work();
    } catch (...) { reportFault("a job beside the frame"); }
    job.work = nullptr;
    post_(std::move(job.then));
    hold.lock();
  }
}
