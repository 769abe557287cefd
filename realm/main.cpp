#include "realm/realm.h"

// realm [folder of bundles]
int main(int argc, char** argv) try {
  Realm realm({true, argc > 1 ? argv[1] : ""});
  log(Log::Info, "realm: account service at ", realm.httpAddress("/api/cs"));
  for (auto before = std::chrono::steady_clock::now();;) {
    realm.wait();
    auto now = std::chrono::steady_clock::now();
    realm.run(std::chrono::duration<f64>(now - std::exchange(before, now)).count());
  }
} catch (const std::exception& e) {
  log(Log::Error, "realm: ", e.what());
  return 1;
}
