/*
 * Parses motions from text and evaluates their channels. readMotions hands each line to a Reader,
 * which keeps the motions so far and the carry being filled; a channel line goes to whichever was
 * opened last. Later clips can copy from earlier ones by name, so a clip must stand below those it
 * refers to. Calling a Motion gives the track's value at a time plus the constant offset of its
 * carry.
 */
#include "clips/motion.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

f32 Track::at(f32 t, bool loop) const {  // cubic through the keys, flat at the extremes: it never overshoots
  i32 n = i32(keys.size());
  if (n == 0) return 0;
  if (n == 1) return keys[0].y;
  // Outside the list a loop borrows the key from the neighbouring round, moved by 1 in time;
  // otherwise the end key repeats, which makes the slope there 0.
  auto key = [&](i32 i) {
    if (!loop) return keys[size_t(std::clamp(i, 0, n - 1))];
    vec2 k = keys[size_t((i + n) % n)];
    return vec2(k.x + (i < 0 ? -1.f : i >= n ? 1.f : 0.f), k.y);
  };
  i32 i = -1;
  while (i + 1 < n && keys[size_t(i + 1)].x <= t) ++i;
  // Before the first key and from the last one on, the value is held. This also keeps wide from
  // being 0 at the ends.
  if (!loop && (i < 0 || i >= n - 1)) return key(i).y;
  vec2 a = key(i - 1), b = key(i), c = key(i + 1), d = key(i + 2);
  auto slope = [](vec2 p, vec2 q, vec2 r) {
    f32 before = q.x - p.x, after = r.x - q.x;
    if (before <= 0 || after <= 0) return 0.f;
    f32 s = (q.y - p.y) / before, u = (r.y - q.y) / after;
    return s * u <= 0 ? 0.f : (s * after + u * before) / (before + after);
  };
  f32 wide = c.x - b.x, u = (t - b.x) / wide, u2 = u * u, u3 = u2 * u;
  return (2 * u3 - 3 * u2 + 1) * b.y + (u3 - 2 * u2 + u) * slope(a, b, c) * wide + (3 * u2 - 2 * u3) * c.y +
         (u3 - u2) * slope(b, c, d) * wide;
}

// A channel missing from the tracks or the carry counts as 0 there, so a carry can move a channel
// that the clip itself leaves alone.
f32 Motion::operator()(sv channel, f32 time) const {
  auto t = tracks.find(channel);
  auto c = carried.find(channel);
  return (t == tracks.end() ? 0 : t->second.at(time, loop)) + (c == carried.end() ? 0 : c->second);
}

namespace {
f32 number(sv word) {
  f32 v;
  if (word.starts_with('.') || word.starts_with("-.")) {  // the short form of the tables
    std::string full(word);
    full.insert(full.find('.'), "0");
    if (parse(full, v)) return v;
  }
  if (!parse(word, v)) throw std::runtime_error(str("\"", word, "\" is no number"));
  return v;
}
// Keys at 0 and .25 move to .5 and .75, those at .5 and .75 to 0 and .25; the sort restores the
// order Track::at needs.
Track halfLater(Track t) {
  for (vec2& k : t.keys) k.x = k.x >= 0.5f ? k.x - 0.5f : k.x + 0.5f;
  std::sort(t.keys.begin(), t.keys.end(), [](vec2 a, vec2 b) { return a.x < b.x; });
  return t;
}

struct Reader {
  std::vector<Motion> motions;
  std::map<std::string, std::map<std::string, f32, std::less<>>, std::less<>> carries;
  // Points into carries while one is being filled, null while lines belong to a clip. Map entries
  // stay in place when others are added, so the pointer holds.
  std::map<std::string, f32, std::less<>>* carry = nullptr;

  const Motion& find(sv name) {
    for (auto& m : motions)
      if (m.name == name) return m;
    throw std::runtime_error(str("no clip ", name, " before this one"));
  }
  void clip(const std::vector<sv>& words) {
    Motion m;
    size_t next = 2;
    auto word = [&] { return next < words.size() ? words[next++] : throw std::runtime_error("something is missing at the end"); };
    // The length is optional and recognised by not starting with a letter.
    if (words.size() > 2 && !std::isalpha(words[2][0])) m.seconds = number(word());
    while (next < words.size()) {
      sv what = word();
      if (what == "loop" || what == "once") m.loop = what == "loop";
      else if (what == "wind") m.wind = number(word());
      else if (what == "like") {
        f32 seconds = m.seconds;
        // Overwrites everything read so far, so loop, wind and marks must follow "like" to count.
        // "clip b 0.8 like a" keeps 0.8, while "clip b like a" takes the length of a.
        m = find(word());
        if (words[2] != "like") m.seconds = seconds;
      } else if (what == "legs") {
        // Copies just the channels whose name begins with h or has f as its second letter.
        for (auto& [name, track] : find(word()).tracks)
          if (name[0] == 'h' || (name.size() > 1 && name[1] == 'f')) m.tracks[name] = track;
      } else if (what == "carry") {
        auto c = carries.find(word());
        if (c == carries.end()) throw std::runtime_error("carried how?");
        m.carried = c->second;
      } else m.marks.push_back({std::string(what), number(word())});
    }
    // Set at the end, because "like" also copies the other motion's name.
    m.name = words[1];
    motions.push_back(std::move(m));
    carry = nullptr;
  }
  void channel(const std::vector<sv>& words) {
    std::string name(words[0]);
    Track t;
    bool half = words.back() == "half";
    for (size_t i = 1; i < words.size() - half; ++i) {
      size_t colon = words[i].find(':');
      t.keys.push_back(colon == sv::npos ? vec2(0, number(words[i]))
                                         : vec2(number(words[i].substr(0, colon)), number(words[i].substr(colon + 1))));
    }
    if (t.keys.empty()) throw std::runtime_error(str(name, " has no value"));
    auto set = [&](const std::string& to, const Track& value) {
      // A carry is constant: it keeps the value of the first key and drops the times.
      if (carry) (*carry)[to] = value.keys[0].y;
      else if (motions.empty()) throw std::runtime_error("a clip must begin first");
      else motions.back().tracks[to] = value;
    };
    bool both = name[0] == 'b';
    set(both ? "l" + name.substr(1) : name, t);
    if (both) set("r" + name.substr(1), t);
    // Must follow the line for both sides, as it replaces the right side with the shifted track.
    if (half) set("r" + name.substr(1), halfLater(t));
  }
};
}  // namespace

std::vector<Motion> readMotions(sv text) {
  Reader r;
  for (sv line : split(text, '\n')) {
    auto words = split(line, ' ');
    if (words[0] == "//") continue;
    try {
      // The first word decides where a line goes; a line that opens neither a clip nor a carry is
      // read as channels parted by semicolons. Errors from any of them are thrown again with the
      // line's text.
      if (words[0] == "clip" && words.size() > 1) r.clip(words);
      else if (words[0] == "carry" && words.size() == 2) r.carry = &r.carries[std::string(words[1])];
      else
        for (sv part : split(line, ';')) r.channel(split(part, ' '));
    } catch (const std::exception& e) { throw std::runtime_error(str("clips: ", e.what(), " in \"", line, "\"")); }
  }
  return r.motions;
}
