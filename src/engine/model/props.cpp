#include "engine/model/props.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

PropList readProps(sv text) {
  PropList out;
  std::map<std::pair<std::string, i32>, size_t, std::less<>> known;
  size_t number = 0;
  for (sv line : split(text, '\n')) {
    ++number;
    if (line.empty()) continue;
    auto w = split(line, ' ');
    auto unusable = [&] { return std::runtime_error(str("props, line ", number, ": \"", line, "\" cannot be used")); };
    i32 id = 0;
    if (w.size() < 4 || !parse(w[2], id)) throw unusable();
    std::pair key(std::string(w[1]), id);
    if (w[0] == "prop" && w.size() == 4) {
      if (known.emplace(key, out.kinds.size()).second) out.kinds.push_back({key.first, id, std::string(w[3])});
      continue;
    }
    auto kind = known.find(key);
    f32 n[5];
    bool ok = w[0] == "at" && w.size() == 8 && kind != known.end();
    for (size_t i = 0; ok && i < 5; ++i) ok = parse(w[i + 3], n[i]) && std::abs(n[i]) < 1e5f;
    if (!ok) throw unusable();
    out.placed.push_back({kind->second, {n[0], n[1], n[2]}, n[3], n[4]});
  }
  return out;
}
