// Durations, sizes, amounts and codes as texts.
#pragma once
#include "data/string_builder.h"

namespace MyUtil {  // the half that works on the interface stands with the canvas
// A text of the translators with its values: BuildString(902, name). A place that it names wrongly stays as it is written.
// A text that is being put together in the shared builder is left alone.
template <class... A>
std::string BuildString(const TextOrId& t, const A&... a) {
  return formatted(t.text, a...);
}

std::string SecToString(i64 seconds, bool day, bool hour, bool minute, bool second);  // "1 day 2 hours"
inline std::string SecToString(i64 seconds, bool second) { return SecToString(seconds, true, true, true, second); }
std::string SecToStringSimple(i64 seconds);  // the largest unit alone
std::string SecToHour(i64 seconds);
std::string FormatByteSize(u64 bytes);  // "1.50 KB"
std::string IntToDoubleString(i32);     // 7 gives "07"

std::string Unescaped(std::string);  // "\n" and "\t" as translators write them
std::string FixString(sv);           // up to the first NUL
std::string ToBase64(sv, i32 loops = 1);
std::string FromBase64(sv, i32 loops = 1);  // empty when it is no Base64
std::string MD5Hash(sv);                    // 32 small hexadecimal digits
std::string GetMD5(std::istream*);          // the 16 bytes, of what is left in it; empty without one

Color ToColor(u32 bgr);  // red in the lowest byte; 0 gives white
u32 FromColor(Color);
}  // namespace MyUtil

struct CurrencyConverter {
  static std::string ConvertToString(i64);  // 1.000.000
  static std::string ConvertToFormat(i64);  // 15.000M
};
