/*
 * Maps channel names to factories for the whole process; a ChannelNames makes its own instance at
 * the first find and returns that one afterwards.
 */
#include "assets/channel.h"

static std::map<std::string, ChannelNames::Make, std::less<>>& declared() {
  // Made on first use, since declarations in several source files run before main in no fixed
  // order; never deleted.
  static auto* all = new std::map<std::string, ChannelNames::Make, std::less<>>;
  return *all;
}

void ChannelNames::declare(const char* name, Make make) {
  auto [place, fresh] = declared().emplace(name, make);
  if (!fresh && place->second != make) {
    std::fprintf(stderr, "channel %s is declared twice\n", name);
    std::abort();
  }
}

Asset* ChannelNames::find(sv name) {
  if (auto i = _made.find(name); i != _made.end()) return i->second.get();
  auto d = declared().find(name);
  if (d == declared().end()) return nullptr;
  auto& place = _made[std::string(name)] = d->second();
  place->name = name;
  return place.get();
}

std::vector<std::string> ChannelNames::all() {
  std::vector<std::string> names;
  for (auto& [name, make] : declared()) names.push_back(name);
  return names;
}
