// Tables of content/art: a name a row, then key=value in any order. Comments start with //.
#pragma once
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "kit/noise.h"
#include <fstream>
#include <sstream>

namespace art {
inline bool parseColor(sv text, vec3& linear) {
  Color c;
  if (!parse(text, c)) return false;
  auto byte = [](f32 v) { return uint32_t(std::lround(v * 255)); };
  linear = hex(byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b));
  return true;
}
// bool set(T&, sv key, sv value) says whether it took the value. Throws with file, line and word.
template <class T>
std::vector<T> readRows(const std::string& file, bool (*set)(T&, sv, sv)) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(str("no file ", file));
  std::vector<T> rows;
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) {
    std::istringstream words(line.substr(0, line.find("//")));
    T row;
    if (!(words >> row.name)) continue;
    for (std::string word; words >> word;) {
      size_t is = word.find('=');
      if (is == std::string::npos || !set(row, sv(word).substr(0, is), sv(word).substr(is + 1)))
        throw std::runtime_error(str(file, ":", number, ": \"", word, "\" is not known here"));
    }
    rows.push_back(std::move(row));
  }
  return rows;
}
}  // namespace art
