// Work beside the frame: jobs run one after the other on a thread of their own, what follows a job runs on the main thread.
#pragma once
#include "engine/core/inbox.h"

class Worker {  // the<Worker>()
 public:
  Worker();
  ~Worker();                                                        // waits for the job that runs; the others are dropped
  void run(std::function<void()> job, std::function<void()> then);  // what the job throws is reported, then comes in any case

 private:
  struct Job {
    std::function<void()> work, then;
  };
  void work();
  Poster post_;
  std::mutex lock_;
  std::condition_variable wake_;
  std::deque<Job> jobs_;
  bool stop_ = false;
  std::thread thread_;
};
