#include "net/network_settings.h"

#include <fstream>

#include "engine/core/client.h"

namespace {
bool parseKeys(sv text, FrameKeys& keys) {
  std::array<u8, sizeof(FrameKeys)> raw;
  if (text.size() != raw.size() * 2) return false;
  for (size_t i = 0; i < raw.size(); ++i) {
    const char* at = text.data() + i * 2;
    if (std::from_chars(at, at + 2, raw[i], 16).ptr != at + 2) return false;
  }
  FrameKeys read;
  std::memcpy(&read, raw.data(), raw.size());
  auto distinct = [](std::array<u8, 8> k) { return std::set<u8>(k.begin(), k.end()).size() == k.size(); };
  if (!distinct(read.key_1) || !distinct(read.key_2)) return false;
  keys = read;
  return true;
}
}  // namespace

NetworkSettings::NetworkSettings() {
  if (auto& folder = Client::current().environment.configFolder; !folder.empty()) Load(folder / "servers.txt");
}

void NetworkSettings::Load(const std::filesystem::path& file) {
  const std::map<sv, std::string*> texts{{"account-service", &accountService},
                                         {"login-page", &loginPage},
                                         {"account-deletion", &accountDeletion},
                                         {"support-page", &supportPage},
                                         {"host", &host},
                                         {"brightvale-host", &brightvaleHost},
                                         {"test-host", &testHost}};
  std::ifstream in(file);
  int number = 0;
  for (std::string line; ++number, std::getline(in, line);) {
    sv text = trimmed(line), name = text.substr(0, text.find(' ')), value = trimmed(text.substr(name.size()));
    if (text.empty() || text[0] == '#') continue;
    bool known = true;
    if (auto row = texts.find(name); row != texts.end()) *row->second = value;
    else known = name == "keys" && parseKeys(value, keys);
    if (!known) log(Log::Warning, file.string(), ":", number, ": ", name, " is not a setting or has no valid value");
  }
}
