// Names and passwords, kept by the desktop's secret service. Where none runs, nothing outlives the program.
// A locked keyring may ask the player first, so everything here happens beside the frame, in the order of the calls.
#pragma once
#include "engine/core/worker.h"

class Credentials : public Thing {  // the<Credentials>()
 public:
  using Entries = std::map<std::string, std::string>;

  void load(std::vector<std::string> keys, Thing* owner, std::function<void(const Entries&)>);  // those that are there
  void save(Entries);
  void forget(std::vector<std::string> keys);

  Credentials();

 private:
  void run(std::function<void()>);
  const bool lasting_;  // without folders nothing is written: then only memory_ serves
  std::string application_;
  Entries memory_;      // the worker's
  Worker worker_;       // last: ends before what it uses
};
