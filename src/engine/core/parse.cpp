#include "engine/core/parse.h"

bool parseNumber(sv s, f64& d) {
  auto r = std::from_chars(s.data(), s.data() + s.size(), d);
  return r.ec == std::errc() && r.ptr == s.data() + s.size() && std::abs(d) < 1e30;
}
bool parseInteger(sv s, i64& i, i64 least, i64 most) {
  auto r = std::from_chars(s.data(), s.data() + s.size(), i);
  return r.ec == std::errc() && r.ptr == s.data() + s.size() && i >= least && i <= most;
}
bool parseSigned(sv s, i32& i) {
  s = trimmed(s);
  if (s.starts_with('+') && !s.starts_with("+-")) s.remove_prefix(1);
  return parse(s, i);
}

template <size_t N>
static bool parseNumbers(sv s, f32 (&out)[N]) {
  auto parts = split(s, ' ');
  if (parts.size() != N) return false;
  for (size_t i = 0; i < N; ++i)
    if (!parse(parts[i], out[i])) return false;
  return true;
}

bool parse(sv s, bool& b) {
  b = s == "true";
  return b || s == "false";
}
bool parse(sv s, std::string& o) {
  o = s;
  return true;
}
bool parse(sv s, Vec2& v) {
  f32 n[2];
  if (!parseNumbers(s, n)) return false;
  v = {n[0], n[1]};
  return true;
}
bool parse(sv s, Vec2i& v) {
  auto parts = split(s, ' ');
  return parts.size() == 2 && parse(parts[0], v.x) && parse(parts[1], v.y);
}
bool parse(sv s, Vec3& v) {
  f32 n[3];
  if (!parseNumbers(s, n)) return false;
  v = {n[0], n[1], n[2]};
  return true;
}
bool parse(sv s, Vec4& v) {
  f32 n[4];
  if (!parseNumbers(s, n)) return false;
  v = {n[0], n[1], n[2], n[3]};
  return true;
}
bool parse(sv s, Quat& q) {
  f32 n[3];
  if (!parseNumbers(s, n)) return false;
  q = euler(n[0], n[1], n[2]);
  return true;
}
static bool (*colorNamed)(sv, Color&) = nullptr;
void setColorNames(bool (*f)(sv, Color&)) { colorNamed = f; }
bool parse(sv s, Color& c) {
  if (!s.empty() && s[0] != '#') return colorNamed && colorNamed(s, c);
  if ((s.size() != 7 && s.size() != 9) || s[0] != '#') return false;
  u32 v = 0;
  auto r = std::from_chars(s.data() + 1, s.data() + s.size(), v, 16);
  if (r.ec != std::errc() || r.ptr != s.data() + s.size()) return false;
  c = colorOf(s.size() == 7 ? v << 8 | 255 : v);
  return true;
}

bool parse(sv s, std::vector<std::string>& v) {
  auto parts = split(s, s.find(';') == s.npos ? ' ' : ';');
  v.assign(parts.begin(), parts.end());
  return true;
}
bool parseHtmlColor(sv s, Color& c) {
  static const std::map<sv, u32> names{
      {"red", 0xFF0000FF},    {"cyan", 0x00FFFFFF},   {"blue", 0x0000FFFF},  {"darkblue", 0x0000A0FF}, {"lightblue", 0xADD8E6FF},
      {"purple", 0x800080FF}, {"yellow", 0xFFFF00FF}, {"lime", 0x00FF00FF},  {"fuchsia", 0xFF00FFFF},  {"white", 0xFFFFFFFF},
      {"silver", 0xC0C0C0FF}, {"grey", 0x808080FF},   {"black", 0x000000FF}, {"orange", 0xFFA500FF},   {"brown", 0xA52A2AFF},
      {"maroon", 0x800000FF}, {"green", 0x008000FF},  {"olive", 0x808000FF}, {"navy", 0x000080FF},     {"teal", 0x008080FF},
      {"aqua", 0x00FFFFFF},   {"magenta", 0xFF00FFFF}};
  if (auto i = names.find(s); i != names.end()) return c = colorOf(i->second), true;
  if (!s.starts_with('#')) return false;
  if (s.size() != 4 && s.size() != 5) return parse(s, c);
  std::string full = "#";
  for (char digit : s.substr(1)) full.append(2, digit);
  return parse(full, c);
}

template <class F>
static void eachMember(sv names, F f) {  // f(name, value) until it returns true
  for (i64 next = 0; !names.empty(); ++next) {
    size_t comma = std::min(names.find(','), names.size());
    sv one = trimmed(names.substr(0, comma));
    names.remove_prefix(std::min(comma + 1, names.size()));
    if (size_t eq = one.find('='); eq != one.npos) {
      next = std::strtoll(std::string(one.substr(eq + 1)).c_str(), nullptr, 0);
      one = trimmed(one.substr(0, eq));
    }
    if (f(one, next)) return;
  }
}
bool parseEnum(sv names, sv want, int& out) {
  bool found = false;
  eachMember(names, [&](sv name, i64 value) { return name == want && (out = int(value), found = true); });
  return found;
}
sv enumName(sv names, i64 value) {
  sv result;
  eachMember(names, [&](sv name, i64 v) { return v == value && (result = name, true); });
  return result;
}

sv trimmed(sv s) {
  constexpr sv blank = " \t\r\n";
  size_t from = s.find_first_not_of(blank);
  return from == s.npos ? sv() : s.substr(from, s.find_last_not_of(blank) - from + 1);
}
std::vector<sv> split(sv s, char by) {
  std::vector<sv> out;
  while (!s.empty()) {
    size_t end = std::min(s.find(by), s.size());
    if (sv one = trimmed(s.substr(0, end)); !one.empty()) out.push_back(one);
    s.remove_prefix(std::min(end + 1, s.size()));
  }
  return out;
}
