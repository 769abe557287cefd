#include <fstream>
#include <iostream>

#include "engine/core/clock.h"
#include "engine/core/parse.h"
#include "realm/script.h"

static constexpr sv kUsage =
    "realm [--with-client] [FOLDER] [SCRIPT...] [PICTURE...]\n"
    "  Serves accounts, servers and the bundles of FOLDER on this machine. The scripts add to what it answers.\n"
    "  Pictures (.jpg, .png) are announcements.\n"
    "  --pace N       one grows N times as fast, and beasts come back sooner: for tests\n"
    "  --with-client  takes any free ports, prints the account service's address and ends when its input does\n";

int main(int argc, char** argv) try {
  bool withClient = false, isPace = false;
  f64 pace = 1;
  std::filesystem::path bundles;
  std::vector<std::string> scripts;
  std::vector<std::filesystem::path> pictures;
  for (std::string option : std::span(argv + 1, size_t(argc - 1))) {
    if (std::exchange(isPace, option == "--pace")) {
      if (!parse(option, pace) || pace < 1) throw std::runtime_error(str("--pace ", option, ": a number from 1 on"));
      continue;
    }
    if (isPace) continue;
    if (option == "--with-client") withClient = true;
    else if (option.starts_with("-")) return std::cerr << kUsage, option == "--help" ? 0 : 1;
    else if (std::filesystem::is_directory(option)) bundles = option;
    else if (option.ends_with(".jpg") || option.ends_with(".png")) pictures.push_back(option);
    else scripts.push_back(option);
  }

  Realm realm({.fixedPorts = !withClient, .bundles = bundles, .pace = pace});
  realm.state.announcements = pictures;
  for (auto& file : scripts) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file + " cannot be read");
    loadScript(realm, std::string(std::istreambuf_iterator<char>(in), {}), file);
  }
  std::cout << realm.httpAddress("") << std::endl;
  static std::atomic<bool> ended = false;
  if (withClient)
    std::thread([] {
      while (std::cin.get() != EOF) continue;
      ended = true;
    }).detach();

  for (f64 before = Clock::real(); !ended;) {
    realm.wait();
    f64 now = Clock::real();
    realm.run(now - std::exchange(before, now));
  }
} catch (const std::exception& e) {
  log(Log::Error, "realm: ", e.what());
  return 1;
}
