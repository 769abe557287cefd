// Facts about the machine the program runs on, its folders, and the system's browser.
#pragma once
#include "engine/core/client.h"

struct Device {  // the<Device>(); a test may change it before it is asked
  Device();
  std::string identifier;  // stable: made once and stored
  std::string name, model, kind = "Desktop", platform = "Linux";
  std::string language, region;  // of the system: "French", "FR"
  struct Battery {
    f32 level = 1;  // 0 to 1
    bool charging = false, present = false;
  };
  Battery battery() const;
};

constexpr u64 kLeftFree = 64 << 20;  // bytes of a disk that nothing of ours takes: a full one breaks other programs, and drivers
u64 freeBytes(std::filesystem::path);  // of the disk where it lies, or will lie; a lot when that is not known
void useDesktopFolders(Environment&);  // configuration, data and cache where the desktop wants them, by applicationId

bool startProgram(std::vector<std::string> words);  // beside us, without a shell; nobody waits for its end

struct UrlOpener {                               // the<UrlOpener>(): http and https only, never through a shell
  std::function<bool(const std::string&)> open;  // a test records instead; the usual one starts the system's browser
  bool operator()(const std::string& address);
  UrlOpener();
};
