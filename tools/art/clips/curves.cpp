/*
 * Reads a text of clips and carries, and evaluates the curves in it. readMovements goes line by
 * line through readLine, which either starts a clip, fills a carry, or adds marks and channels to
 * the latest clip, so the order of the lines matters. Curves::at then finds the keys around a time
 * and blends them with a cubic.
 */
#include "clips/curves.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include <fstream>
#include <sstream>

namespace art {
namespace {
using Keys = std::vector<vec2>;

// A key at .3 moves to .8 and one at .7 to .2. Sorting is needed afterwards because Curves::at
// walks the keys in order of time.
Keys halfACycleLater(const Keys& keys) {
  Keys later;
  for (vec2 k : keys) later.push_back({k.x < .5f ? k.x + .5f : k.x - .5f, k.y});
  std::sort(later.begin(), later.end(), [](vec2 a, vec2 b) { return a.x < b.x; });
  return later;
}
// Puts in the zero that the short form leaves out before parsing: ".3" is read as "0.3", "-.04" as
// "-0.04".
float number(const std::string& s) {
  float v;
  if (!parse(s.starts_with('.') || s.starts_with("-.") ? str(s[0] == '-' ? "-0" : "0", s.substr(s[0] == '-')) : s, v))
    throw std::runtime_error(str('"', s, "\" is no number"));
  return v;
}
// A word without a colon becomes a key at time 0, so a single number makes a constant channel.
void readChannel(Curves& c, const std::string& text) {  // "hx 0:0 .3:.04"
  std::istringstream words(text);
  std::string channel, word;
  if (!(words >> channel)) return;
  Keys keys;
  bool thenRight = false;
  while (words >> word) {
    size_t colon = word.find(':');
    if (word == "then-right")
      thenRight = true;
    else if (colon == std::string::npos)
      keys.push_back({0, number(word)});
    else
      keys.push_back({number(word.substr(0, colon)), number(word.substr(colon + 1))});
  }
  if (keys.empty()) throw std::runtime_error(str("channel ", channel, " has no keys"));
  std::string ofOneSide = channel.substr(1);
  // A leading b stands for both sides: "bfx" fills "lfx" and "rfx".
  if (channel[0] == 'b')
    c.keys["l" + ofOneSide] = c.keys["r" + ofOneSide] = keys;
  else
    c.keys[channel] = keys;
  // Comes after the keys are stored, since it replaces the right side with the shifted copy.
  if (thenRight) c.keys["r" + ofOneSide] = halfACycleLater(keys);
}
void readLine(Movements& m, const std::string& line) {
  std::istringstream words(line);
  std::string first, word;
  if (!(words >> first)) return;
  if (first == "carry") {
    std::string name, channel, value;
    words >> name;
    while (words >> channel >> value) m.carries[name][channel] = number(value);
    return;
  }
  if (first == "clip") {
    Curves c;
    words >> c.name >> word;
    c.seconds = number(word);
    while (words >> word)
      if (word == "loop") c.loop = true;
      else if (word == "carried") c.carried = true;
      else if (word.starts_with("speed=")) c.speed = number(word.substr(6));
      else throw std::runtime_error(str('"', word, "\" says nothing about a clip"));
    m.clips.push_back(c);
    return;
  }
  if (m.clips.empty()) throw std::runtime_error("curves before the first clip");
  Curves& c = m.clips.back();
  if (first == "marks") {
    std::string at;
    while (words >> word >> at) c.marks.push_back({word, number(at)});
  } else if (first == "from") {
    words >> word;
    auto from = std::find_if(m.clips.begin(), m.clips.end(), [&](auto& o) { return o.name == word; });
    if (from == m.clips.end()) throw std::runtime_error(str("no clip ", word, " before this one"));
    // Replaces the clip's keys as a whole, so channels written above this line are lost; those
    // below it override the copy. Marks, length and loop are not taken over.
    c.keys = from->keys;
  } else {
    std::istringstream channels(line);
    for (std::string channel; std::getline(channels, channel, ';');) readChannel(c, channel);
  }
}
}  // namespace

Movements readMovements(const std::string& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(str("no file ", file));
  Movements m;
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) try {
      readLine(m, line.substr(0, line.find("//")));
    } catch (const std::exception& e) {
      throw std::runtime_error(str(file, ":", number, ": ", e.what()));
    }
  return m;
}

float Curves::at(const std::string& channel, float time) const {
  auto found = keys.find(channel);
  if (found == keys.end()) return 0;
  const Keys& k = found->second;
  // before ends as the last key at or before the time, or -1 if the time lies ahead of the first.
  int count = int(k.size()), before = -1;
  if (count == 1) return k[0].y;
  while (before + 1 < count && k[size_t(before + 1)].x <= time) before++;
  if (!loop && before >= count - 1) return k.back().y;
  if (!loop && before < 0) return k[0].y;
  auto key = [&](int i) {
    if (!loop) return k[size_t(clamp(i, 0, count - 1))];
    // In a loop the neighbours come from the next or previous round. With keys at .1 and .6 and
    // time .05, b is the last key moved to -.4 and c the first at .1, so u is .9.
    vec2 wrapped = k[size_t((i + count) % count)];
    wrapped.x += i < 0 ? -1 : i >= count ? 1 : 0;
    return wrapped;
  };
  auto slope = [](vec2 a, vec2 b, vec2 c) {  // flat at extremes: no overshoot
    // The nearer neighbour weighs more. At the ends of a clip that does not loop, the clamped key
    // repeats, the distance is 0 and the curve starts or ends flat.
    float l = b.x - a.x, r = c.x - b.x;
    if (l <= 0 || r <= 0) return 0.f;
    float s = (b.y - a.y) / l, t = (c.y - b.y) / r;
    return s * t <= 0 ? 0.f : (s * r + t * l) / (l + r);
  };
  vec2 a = key(before - 1), b = key(before), c = key(before + 1), d = key(before + 2);
  float span = c.x - b.x, u = (time - b.x) / span, u2 = u * u, u3 = u2 * u;
  // Slopes are per unit of time but u runs from 0 to 1, hence the factor span.
  float m0 = slope(a, b, c) * span, m1 = slope(b, c, d) * span;
  return (2 * u3 - 3 * u2 + 1) * b.y + (u3 - 2 * u2 + u) * m0 + (-2 * u3 + 3 * u2) * c.y + (u3 - u2) * m1;
}
}  // namespace art
