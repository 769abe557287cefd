// Texts to values, strictly: the whole text must be the value. Used by templates, tables and settings.
#pragma once
#include "engine/core/math.h"

bool parseNumber(sv, f64&);  // finite, below 1e30
bool parseInteger(sv, i64& value, i64 least, i64 most);
bool parseSigned(sv, i32&);  // as people and older versions write it: blanks around it and a plus are no fault
bool parseEnum(sv names, sv, int&);

bool parse(sv, bool&);
bool parse(sv, std::string&);
bool parse(sv, Vec2&);  // "x y"
bool parse(sv, Vec2i&);
bool parse(sv, Vec3&);
bool parse(sv, Vec4&);
bool parse(sv, Color&);           // "#RRGGBB", "#RRGGBBAA", or a name that setColorNames knows
bool parseHtmlColor(sv, Color&);  // of servers: also "#RGB", "#RGBA" and names as "red"
void setColorNames(bool (*)(sv, Color&));
bool parse(sv, Quat&);  // "yaw pitch roll" in degrees

template <class T>
  requires std::is_arithmetic_v<T>
bool parse(sv s, T& v) {
  if constexpr (std::is_integral_v<T>) {
    i64 i;
    bool ok =
        parseInteger(s, i, i64(std::numeric_limits<T>::min()), sizeof(T) == 8 ? INT64_MAX : i64(std::numeric_limits<T>::max()));
    if (ok) v = T(i);
    return ok;
  } else {
    f64 d;
    bool ok = parseNumber(s, d);
    if (ok) v = T(d);
    return ok;
  }
}

// An enumeration whose members templates and tables can name: ENUM(VisualState, Shown, Hidden). Members may carry "= value".
#define ENUM(E, ...) ENUM_OF(E, int, __VA_ARGS__)
#define ENUM_OF(E, Type, ...)          \
  enum class E : Type { __VA_ARGS__ }; \
  inline sv enumNames(E) { return #__VA_ARGS__; }
#define ENUM_IN_CLASS(E, ...)         \
  enum class E : int { __VA_ARGS__ }; \
  friend sv enumNames(E) { return #__VA_ARGS__; }
template <class T>
  requires std::is_enum_v<T>
bool parse(sv s, T& v) {
  int i;
  if (!parseEnum(enumNames(v), s, i)) return false;
  v = T(i);
  return true;
}
sv enumName(sv names, i64 value);  // empty when no member has the value
template <class T>
  requires std::is_enum_v<T>
sv nameOf(T v) {
  return enumName(enumNames(v), i64(v));
}

bool parse(sv, std::vector<std::string>&);  // "one two", or "the first; the second"
// "1 2 3"
template <class T>
  requires(!std::is_same_v<T, bool>)
bool parse(sv s, std::vector<T>& v) {
  for (v.clear(); !s.empty();) {
    size_t end = std::min(s.find(' '), s.size());
    T one{};
    if (end != 0) {
      if (!parse(s.substr(0, end), one)) return false;
      v.push_back(std::move(one));
    }
    s.remove_prefix(std::min(end + 1, s.size()));
  }
  return true;
}

std::vector<sv> split(sv, char by);  // trimmed, without empty pieces
sv trimmed(sv);                      // blanks, tabs and line ends
