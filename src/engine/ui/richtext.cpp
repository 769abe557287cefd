#include "engine/ui/plain_text.h"
#include "engine/ui/text.h"

namespace {
struct Reader {
  RichText& out;
  f32 width;
  std::vector<Color> colors;
  std::vector<f32> sizes, indents;
  f32 baseSize;

  void run(const TextRun& next) {  // from here on
    u32 at = u32(out.plain.size());
    TextRun& last = out.runs.back();
    if (last.from == at) {
      last = next;
      last.from = at;
      return;
    }
    last.to = at;
    out.runs.push_back(next);
    out.runs.back().from = at;
  }
  template <class T>
  void set(std::vector<T>& stack, T value, T TextRun::* field) {
    stack.push_back(value);
    TextRun next = out.runs.back();
    next.*field = value;
    run(next);
  }
  template <class T>
  void end(std::vector<T>& stack, T TextRun::* field) {
    if (stack.size() < 2) return;
    stack.pop_back();
    TextRun next = out.runs.back();
    next.*field = stack.back();
    run(next);
  }
  static bool percent(sv s, f32& v) { return s.ends_with('%') && parse(s.substr(0, s.size() - 1), v) && v >= 0 && v <= 1000; }

  bool tag(sv t) {  // without < and >
    Color c;
    f32 p;
    if (t == "br") return out.plain += '\n', true;
    if (t.starts_with("color=") && parse(t.substr(6), c)) return set(colors, c, &TextRun::color), true;
    if (t.starts_with("size=") && percent(t.substr(5), p)) return set(sizes, baseSize * p / 100, &TextRun::size), true;
    if (t.starts_with("indent=") && percent(t.substr(7), p)) return set(indents, width * p / 100, &TextRun::indent), true;
    if (t == "/color") return end(colors, &TextRun::color), true;
    if (t == "/size") return end(sizes, &TextRun::size), true;
    if (t == "/indent") return end(indents, &TextRun::indent), true;
    return false;
  }
};
}  // namespace

void parseRichText(sv s, const TextRun& base, f32 width, RichText& out) {
  constexpr size_t kLongestTag = 24;
  out.plain.clear();
  out.runs.assign(1, base);
  out.runs[0].from = 0;
  Reader r{out, width, {base.color}, {base.size}, {base.indent}, base.size};
  while (!s.empty()) {
    size_t open = std::min(s.find_first_of("<\r"), s.size());
    out.plain += s.substr(0, open);
    s.remove_prefix(open);
    if (s.starts_with('\r')) {
      s.remove_prefix(1);
      continue;
    }
    if (s.empty()) break;
    size_t close = s.substr(0, kLongestTag).find('>');
    if (close != s.npos && r.tag(s.substr(1, close - 1))) {
      s.remove_prefix(close + 1);
    } else {
      out.plain += '<';
      s.remove_prefix(1);
    }
  }
  out.runs.back().to = u32(out.plain.size());
}

std::string asPlain(sv s) {
  std::string out;
  out.reserve(s.size());
  for (char c : s) {
    out += u8(c) < 32 || c == 127 ? ' ' : c;
    if (c == '<') out += '\r';  // not shown, but no tag begins that way
  }
  return out;
}
