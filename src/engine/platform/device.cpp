#include "engine/platform/device.h"

#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "engine/core/log.h"
#include "engine/platform/http.h"
#include "engine/platform/languages.h"
#include "engine/platform/preferences.h"

static std::string firstLine(const std::filesystem::path& p) {
  std::ifstream in(p);
  std::string s;
  std::getline(in, s);
  return s;
}

Device::Device() {
  auto& store = the<Preferences>();
  identifier = store.text("DeviceIdentifier");
  if (identifier.empty()) {
    std::random_device random;
    for (int i = 0; i < 4; ++i) {
      char part[9];
      std::snprintf(part, sizeof part, "%08x", random());
      identifier += part;
    }
    store.set("DeviceIdentifier", identifier);
    store.save();
  }
  char host[256] = "";
  gethostname(host, sizeof host - 1);
  name = host;
  model = firstLine("/sys/class/dmi/id/product_name");
  if (utsname u; model.empty() && uname(&u) == 0) model = u.machine;
  if (Client::current().environment.isMobile) kind = "Handheld";
  sv locale;
  for (const char* key : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* v = std::getenv(key); v && *v && locale.empty()) locale = v;
  language = languageOfLocale(locale);
  if (size_t at = locale.find('_'); at != locale.npos) region = locale.substr(at + 1, 2);
}

Device::Battery Device::battery() const {
  std::error_code ignored;
  for (auto& e : std::filesystem::directory_iterator("/sys/class/power_supply", ignored)) {
    if (firstLine(e.path() / "type") != "Battery") continue;
    f32 level = f32(std::atof(firstLine(e.path() / "capacity").c_str())) / 100;
    return {std::clamp(level, 0.f, 1.f), firstLine(e.path() / "status") != "Discharging", true};
  }
  return {};
}

u64 freeBytes(std::filesystem::path p) {
  std::error_code error;
  while (!std::filesystem::exists(p, error) && p.has_relative_path()) p = p.parent_path();
  auto space = std::filesystem::space(p, error);
  return error ? ~u64(0) : space.available;
}

void useDesktopFolders(Environment& e) {
  auto folder = [&](const char* variable, const char* otherwise) -> std::filesystem::path {
    const char *set = std::getenv(variable), *home = std::getenv("HOME");
    if (set && *set == '/') return std::filesystem::path(set) / e.applicationId;
    return std::filesystem::path(home ? home : "/tmp") / otherwise / e.applicationId;
  };
  e.configFolder = folder("XDG_CONFIG_HOME", ".config");
  e.dataFolder = folder("XDG_DATA_HOME", ".local/share");
  e.cacheFolder = folder("XDG_CACHE_HOME", ".cache");
}

UrlOpener::UrlOpener() {
  open = [](const std::string& address) {
    const char* chosen = std::getenv("BROWSER");
    return startProgram({chosen && *chosen ? chosen : "xdg-open", address});
  };
}
bool startProgram(std::vector<std::string> words) {
  std::vector<char*> arguments;
  for (auto& w : words) arguments.push_back(w.data());
  arguments.push_back(nullptr);
  pid_t child;
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return false;
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}
bool UrlOpener::operator()(const std::string& address) {
  if (!isWebAddress(address)) return log(Log::Warning, "an address that is none of the web was not opened"), false;
  return open(address);
}
