// Clips as curves; the file content/art/clips.txt says how they are written.
#pragma once
#include "engine/core/std.h"
#include "kit/noise.h"

namespace art {
struct Curves {
  std::string name;
  float seconds = 1, speed = 0;  // speed: of the feet, in units a second
  bool loop = false, carried = false;
  std::vector<std::pair<std::string, float>> marks;  // time 0 to 1
  std::map<std::string, std::vector<vec2>> keys;     // by channel: time 0 to 1, value

  float at(const std::string& channel, float time) const;  // 0 for a channel without keys
};
using Carry = std::map<std::string, float>;  // more on these channels

struct Movements {
  std::vector<Curves> clips;
  std::map<std::string, Carry> carries;
};
Movements readMovements(const std::string& file);  // throws with file, line and value
}  // namespace art
