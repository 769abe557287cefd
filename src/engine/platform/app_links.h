// Links of the program's own scheme, "vrmkz://…". The desktop starts the program with one; if it runs already, the one that runs
// gets the link and the new one ends.
#pragma once
#include "engine/core/signal.h"

class AppLinks : public Thing {  // the<AppLinks>()
 public:
  static constexpr sv kScheme = "vrmkz";
  static constexpr size_t kLongest = 65536;

  AppLinks();
  ~AppLinks();
  bool handOver(const std::string& link);  // false: no other one runs
  void listen();                           // from now on as the one that runs; what does not fit or is no link is dropped
  void registerScheme();                   // with the desktop: a file in the player's own folder
  void deliver(const std::string& link);   // kept until somebody is there to take it

  template <class C, class F>
  void on(C* owner, F f) {
    activated_.on(owner, std::move(f));
  }

 private:
  void update();
  std::filesystem::path place_;  // of the socket; empty without folders
  int socket_ = -1;
  std::vector<int> visitors_;
  std::vector<std::string> waiting_;
  Signal<const std::string&> activated_;
};
