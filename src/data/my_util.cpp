#include "data/my_util.h"

#include "engine/core/encode.h"
#include "engine/core/log.h"

namespace {
constexpr i64 kMinute = 60, kHour = 3600, kDay = 86400;
constexpr i32 kBelowAMinute = 801;

struct Unit {
  i32 one, more;  // general texts with a place for the number
};
constexpr Unit kDays{802, 1281}, kHours{803, 1282}, kMinutes{804, 1283}, kSeconds{805, 1284};

std::string counted(Unit unit, i64 count) { return MyUtil::BuildString(count == 1 ? unit.one : unit.more, count); }
}  // namespace

std::string MyUtil::SecToString(i64 t, bool day, bool hour, bool minute, bool second) {
  i64 days = t / kDay, hours = t / kHour - days * 24, minutes = t / kMinute - t / kHour * 60, seconds = t % kMinute;
  if (minutes <= 0 && hours <= 0 && t < kDay && !second) return TextManager::GetText(kBelowAMinute);
  std::string text;
  auto add = [&](bool shown, Unit unit, i64 count) {
    if (shown && count > 0) text += (text.empty() ? "" : " ") + counted(unit, count);
  };
  add(day, kDays, days);
  add(hour, kHours, hours);
  add(minute, kMinutes, minutes);
  add(second, kSeconds, seconds);
  return text;
}

std::string MyUtil::SecToStringSimple(i64 t) {
  if (t >= kDay) return counted(kDays, t / kDay);
  if (t >= kHour) return counted(kHours, t / kHour);
  return t >= kMinute ? counted(kMinutes, t / kMinute) : TextManager::GetText(kBelowAMinute);
}

std::string MyUtil::SecToHour(i64 t) { return t < kHour ? std::string() : counted(kHours, t / kHour) + " "; }

std::string MyUtil::FormatByteSize(u64 bytes) {
  static constexpr sv units[] = {"B", "KB", "MB", "GB", "TB", "PB", "EB"};
  f64 value = f64(bytes);
  size_t step = 0;
  for (; value >= 1024; ++step) value /= 1024;
  return formatted("{0:0.00} {1}", value, units[step]);
}

std::string MyUtil::IntToDoubleString(i32 v) { return str(v <= 9 ? "0" : "", v); }

std::string MyUtil::Unescaped(std::string text) {
  for (size_t at = 0; (at = text.find('\\', at)) != text.npos && at + 1 < text.size(); ++at) {
    const char c = text[at + 1];
    text.replace(at, 2, 1, c == 'n' ? '\n' : c == 't' ? '\t' : c);
  }
  return text;
}
std::string MyUtil::FixString(sv s) { return std::string(s.substr(0, s.find('\0'))); }

std::string MyUtil::ToBase64(sv s, i32 loops) {
  std::string text = base64(s);
  while (--loops > 0) text = base64(text);
  return text;
}
std::string MyUtil::FromBase64(sv s, i32 loops) {
  std::string text = fromBase64(s);
  while (--loops > 0) text = fromBase64(text);
  return text;
}
std::string MyUtil::MD5Hash(sv s) { return s.empty() ? std::string() : md5(s); }
std::string MyUtil::GetMD5(std::istream* in) {
  return in ? md5Bytes(std::string(std::istreambuf_iterator<char>(*in), {})) : std::string();
}

Color MyUtil::ToColor(u32 bgr) {
  if (bgr == 0) return {};
  return colorOf((bgr & 255) << 24 | (bgr >> 8 & 255) << 16 | (bgr >> 16 & 255) << 8 | 255);
}
u32 MyUtil::FromColor(Color c) {
  u32 rgba = c.rgba();
  return rgba >> 24 | (rgba >> 16 & 255) << 8 | (rgba >> 8 & 255) << 16;
}

std::string CurrencyConverter::ConvertToString(i64 v) {
  if (v > -1000 && v < 1000) return str(v);
  std::string text = formatted("{0:0,0}", v);
  std::replace(text.begin(), text.end(), ',', '.');
  return text;
}

std::string CurrencyConverter::ConvertToFormat(i64 v) {
  struct Step {
    i64 from;
    sv unit;
  };
  for (auto [from, unit] : {Step{1'000'000'000'000, "MM"}, {1'000'000, "M"}, {1000, "K"}})
    if (v >= from) return ConvertToString(v / from) + std::string(unit);
  return str(v);
}
