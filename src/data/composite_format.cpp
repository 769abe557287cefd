#include "data/composite_format.h"

namespace {

struct Decimal {  // 0.digits × 10^point
  bool negative = false;
  std::string digits;
  int point = 0;

  void roundTo(int count) {  // digits; halves away from zero
    if (count >= int(digits.size())) return;
    bool up = count >= 0 && digits[size_t(count)] >= '5';
    digits.resize(size_t(std::max(count, 0)));
    while (up && !digits.empty() && digits.back() == '9') digits.pop_back();
    if (up && digits.empty()) digits = "1", ++point;
    else if (up) ++digits.back();
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
    if (digits.empty()) negative = false, point = 0;
  }
};

template <class F>
Decimal decimalOf(F v) {  // the shortest digits that give the number back
  char text[64] = {};
  auto end = std::to_chars(text, text + sizeof text, std::abs(v), std::chars_format::scientific).ptr;
  sv all(text, size_t(end - text));
  size_t e = all.find('e');
  Decimal d{std::signbit(v), {}, std::atoi(text + e + 1) + 1};
  for (char c : all.substr(0, e))
    if (c != '.') d.digits += c;
  while (!d.digits.empty() && d.digits.back() == '0') d.digits.pop_back();
  if (d.digits.empty()) d = {};
  return d;
}
Decimal decimalOf(u64 v, bool negative) {
  if (v == 0) return {};
  Decimal d{negative, std::to_string(v), 0};
  d.point = int(d.digits.size());
  return d;
}

void appendFixed(std::string& out, const Decimal& d, int leastWhole, int decimals, bool grouped) {
  if (d.negative) out += '-';
  auto digit = [&](int place) { return place >= 0 && place < int(d.digits.size()) ? d.digits[size_t(place)] : '0'; };
  for (int left = std::max(d.point, leastWhole); left > 0; --left) {
    out += digit(d.point - left);
    if (grouped && left > 1 && left % 3 == 1) out += ',';
  }
  if (decimals > 0) out += '.';
  for (int i = 0; i < decimals; ++i) out += digit(d.point + i);
}

void appendPlain(std::string& out, Decimal d, int precision) {  // as short as it goes
  if (d.point <= precision) d.roundTo(precision);
  int decimals = std::max(int(d.digits.size()) - d.point, 0);
  if (d.point > -4 && d.point <= 20) return appendFixed(out, d, 1, decimals, false);
  int exponent = d.point - 1;
  d.point = 1;
  appendFixed(out, d, 1, int(d.digits.size()) - 1, false);
  out += exponent < 0 ? "E-" : "E+";
  out += std::to_string(std::abs(exponent));
}

bool appendPattern(std::string& out, Decimal d, sv pattern) {
  if (pattern.starts_with('P')) {
    int decimals = 2;
    sv count = pattern.substr(1);
    if (!count.empty() && (count.size() > 1 || !std::isdigit(u8(count[0])))) return false;
    if (!count.empty()) decimals = count[0] - '0';
    d.point += d.digits.empty() ? 0 : 2;
    d.roundTo(d.point + decimals);
    appendFixed(out, d, 1, decimals, true);
    out += " %";
    return true;
  }
  size_t dot = std::min(pattern.find('.'), pattern.size());
  sv whole = pattern.substr(0, dot), fraction = pattern.substr(std::min(dot + 1, pattern.size()));
  if (whole.find_first_not_of("0,") != whole.npos || fraction.find_first_not_of('0') != fraction.npos || pattern.size() > 30)
    return false;
  d.roundTo(d.point + int(fraction.size()));
  appendFixed(out, d, int(std::count(whole.begin(), whole.end(), '0')), int(fraction.size()), whole.find(',') != whole.npos);
  return true;
}

}  // namespace

bool FormatArgument::appendTo(std::string& out, sv pattern) const {
  if (auto* text = std::get_if<sv>(&_value)) return out += *text, true;
  Decimal d;
  int precision = 20;
  if (auto* whole = std::get_if<i64>(&_value)) {
    bool negative = *whole < 0 && !_large;
    d = decimalOf(negative ? 0 - u64(*whole) : u64(*whole), negative);
  } else {
    f64 real = _value.index() == 2 ? f64(std::get<f32>(_value)) : std::get<f64>(_value);
    if (!std::isfinite(real)) return out += real != real ? "NaN" : real > 0 ? "Infinity" : "-Infinity", true;
    d = _value.index() == 2 ? decimalOf(std::get<f32>(_value)) : decimalOf(real);
    precision = _value.index() == 2 ? 7 : 15;
  }
  if (!pattern.empty()) return appendPattern(out, d, pattern);
  appendPlain(out, d, precision);
  return true;
}

bool appendFormat(std::string& out, sv format, std::span<const FormatArgument> arguments) {
  bool good = true;
  for (size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
    if (c != '{' && c != '}') {
      size_t end = std::min(format.find_first_of("{}", i), format.size());
      out += format.substr(i, end - i);
      i = end - 1;
    } else if (i + 1 < format.size() && format[i + 1] == c) {
      out += c;
      ++i;
    } else {
      size_t end = c == '{' ? format.find('}', i) : format.npos;
      sv place = end == format.npos ? sv() : format.substr(i + 1, end - i - 1);
      u32 index = 0;
      auto number = std::from_chars(place.data(), place.data() + place.size(), index);
      sv pattern = place.substr(size_t(number.ptr - place.data()));
      bool known =
          !place.empty() && number.ec == std::errc() && index < arguments.size() && (pattern.empty() || pattern[0] == ':');
      if (known && arguments[index].appendTo(out, pattern.substr(std::min<size_t>(1, pattern.size())))) {
        i = end;
      } else {
        out += c;
        good = false;
      }
    }
  }
  return good;
}

std::string formatted(sv text, std::initializer_list<FormatArgument> arguments) {
  std::string out;
  appendFormat(out, text, {arguments.begin(), arguments.size()});
  return out;
}
