#include "engine/core/unicode.h"

#include <hb.h>

char32_t takeCharacter(sv& s) {
  if (s.empty()) return 0;
  u8 first = u8(s[0]);
  size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  char32_t c = length == 1 ? first : length ? first & (0x7Fu >> length) : 0;
  size_t at = 1;
  for (; at < length && at < s.size() && (u8(s[at]) & 0xC0) == 0x80; ++at) c = c << 6 | (u8(s[at]) & 0x3F);
  static constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
  bool whole = length && at == length && c >= least[length] && c <= 0x10FFFF && (c < 0xD800 || c > 0xDFFF);
  s.remove_prefix(whole ? length : 1);
  return whole ? c : 0xFFFD;
}

void appendCharacter(std::string& s, char32_t c) {
  if (c < 0x80) {
    s += char(c);
  } else if (c < 0x800) {
    s += {char(0xC0 | c >> 6), char(0x80 | (c & 63))};
  } else if (c < 0x10000) {
    s += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
  } else {
    s += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 63)), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
  }
}

i32 utf16Length(sv s) {
  i32 n = 0;
  while (!s.empty()) n += takeCharacter(s) > 0xFFFF ? 2 : 1;
  return n;
}

bool isLetterOrDigit(char32_t c) {
  if (c < 0x80) return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z');
  auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
  return (kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER) ||
         kind == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER;
}

bool isOfOtherScript(char32_t c) {
  switch (hb_unicode_script(hb_unicode_funcs_get_default(), c)) {
    case HB_SCRIPT_LATIN:
    case HB_SCRIPT_COMMON:
    case HB_SCRIPT_INHERITED:
    case HB_SCRIPT_UNKNOWN: return false;
    default: return true;
  }
}

static char32_t lowered(char32_t c) {
  struct Range {
    char32_t from, to;
    i32 shift;  // 0: capitals and small letters in turn, the capital first
  };
  static constexpr Range ranges[] = {
      {'A', 'Z', 32},      {0xC0, 0xD6, 32},    {0xD8, 0xDE, 32},     {0x100, 0x12F, 0},    {0x130, 0x130, -199},
      {0x132, 0x137, 0},   {0x139, 0x148, 0},   {0x14A, 0x177, 0},    {0x178, 0x178, -121}, {0x179, 0x17E, 0},
      {0x1A0, 0x1A5, 0},   {0x1AF, 0x1B0, 0},   {0x1CD, 0x1DC, 0},    {0x1DE, 0x1EF, 0},    {0x1F8, 0x21F, 0},
      {0x222, 0x233, 0},   {0x386, 0x386, 38},  {0x388, 0x38A, 37},   {0x38C, 0x38C, 64},   {0x38E, 0x38F, 63},
      {0x391, 0x3A1, 32},  {0x3A3, 0x3AB, 32},  {0x400, 0x40F, 80},   {0x410, 0x42F, 32},   {0x460, 0x481, 0},
      {0x48A, 0x4BF, 0},   {0x4C0, 0x4C0, 15},  {0x4C1, 0x4CE, 0},    {0x4D0, 0x52F, 0},    {0x531, 0x556, 48},
      {0x1E00, 0x1E95, 0}, {0x1EA0, 0x1EFF, 0}, {0xFF21, 0xFF3A, 32},
  };
  for (auto& r : ranges) {
    if (c < r.from) break;
    if (c > r.to) continue;
    return r.shift ? char32_t(i32(c) + r.shift) : (c - r.from) % 2 ? c : c + 1;
  }
  return c;
}
std::string lowerCase(sv s) {
  std::string out;
  out.reserve(s.size());
  while (!s.empty()) appendCharacter(out, lowered(takeCharacter(s)));
  return out;
}
bool containsIgnoringCase(sv text, sv part) { return lowerCase(text).find(lowerCase(part)) != std::string::npos; }
