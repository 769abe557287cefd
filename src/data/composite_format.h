// Texts with places for values: formatted("{0} of {1:0.0}", 3, 4.56) gives "3 of 4.6".
// A place is {number}, or {number:pattern} with a pattern 00, 0.0, 0,0 or P1; a doubled brace stands for itself. Always the
// point as decimal sign. Values are put in as they are, never read again as a format.
#pragma once
#include "engine/core/types.h"

class FormatArgument {
 public:
  FormatArgument(sv v) : _value(v) {}
  FormatArgument(const std::string& v) : _value(sv(v)) {}
  FormatArgument(const char* v) : _value(sv(v)) {}
  FormatArgument(std::same_as<bool> auto v) : _value(v ? sv("True") : sv("False")) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  FormatArgument(T v) : _value(i64(v)), _large(v > 0 && u64(v) > u64(INT64_MAX)) {}
  FormatArgument(f32 v) : _value(v) {}
  FormatArgument(f64 v) : _value(v) {}

  bool appendTo(std::string&, sv pattern) const;  // false when the pattern does not fit

 private:
  std::variant<sv, i64, f32, f64> _value;
  bool _large = false;  // the number is unsigned
};

// False when the format is malformed or names a value that is not there: such a place stays as it is written.
bool appendFormat(std::string&, sv format, std::span<const FormatArgument>);

std::string formatted(sv text, std::initializer_list<FormatArgument>);
template <class... A>
std::string formatted(sv text, const A&... a) {
  return formatted(text, {a...});
}
