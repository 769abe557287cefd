// Durations, sizes, amounts and codes as texts.
#pragma once
#include "data/string_builder.h"

struct MyUtil {
  template <class... A>
  static std::string BuildString(const TextOrId& t, const A&... a) {  // with what the shared builder holds
    StringBuilderManager::AppendFormat(t, a...);
    return StringBuilderManager::ToString(true);
  }

  static std::string SecToString(i64 seconds, bool day, bool hour, bool minute, bool second);  // "1 day 2 hours"
  static std::string SecToString(i64 seconds, bool second) { return SecToString(seconds, true, true, true, second); }
  static std::string SecToStringSimple(i64 seconds);  // the largest unit alone
  static std::string SecToHour(i64 seconds);
  static std::string FormatByteSize(u64 bytes);  // "1.50 KB"
  static std::string IntToDoubleString(i32);     // 7 gives "07"

  static std::string FixString(sv);  // up to the first NUL
  static std::string ToBase64(sv, i32 loops = 1);
  static std::string FromBase64(sv, i32 loops = 1);  // empty when it is no Base64
  static std::string MD5Hash(sv);

  static Color ToColor(u32 bgr);  // red in the lowest byte; 0 gives white
  static u32 FromColor(Color);
};

struct CurrencyConverter {
  static std::string ConvertToString(i64);  // 1.000.000
  static std::string ConvertToFormat(i64);  // 15.000M
};
