// Names and passwords, kept by the desktop's secret service. Where none runs, nothing outlives the program.
// A locked keyring may ask the player first, so everything here happens beside the frame, in the order of the calls.
#pragma once
#include "engine/core/worker.h"

struct _GCancellable;

class Credentials : public Thing {  // the<Credentials>()
 public:
  using Entries = std::map<std::string, std::string>;

  void load(std::vector<std::string> keys, Thing* owner, std::function<void(const Entries&)>);  // those that are there
  void save(Entries);
  void forget(std::vector<std::string> keys);

  Credentials();
  ~Credentials() override;  // gives what still runs two seconds: nobody may ever answer the keyring's question

 private:
  void run(std::function<void()> job, std::function<void()> then = [] {});
  std::shared_ptr<_GCancellable> cancelled_;
  std::atomic<int> waiting_ = 0;  // jobs that have not ended
  const bool lasting_;            // without folders nothing is written: then only memory_ serves
  std::string application_;
  Entries memory_;  // the worker's
  Worker worker_;   // last: ends before what it uses
};
