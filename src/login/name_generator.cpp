#include "login/name_generator.h"

#define PCRE2_CODE_UNIT_WIDTH 16
#include <pcre2.h>

#include "data/defines.h"
#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "net/packet_receiver.h"

namespace {
std::u16string unitsOf(sv text) {
  std::u16string units;
  while (!text.empty()) {
    char32_t c = takeCharacter(text);
    if (c > 0xFFFF) units += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 + (c & 0x3FF))};
    else units += char16_t(c);
  }
  return units;
}

// Each unit is searched alone, so half of a pair is a character of its own here.
std::function<bool(char16_t)> compiled(const std::string& pattern) {
  if (pattern.empty()) return {};
  std::u16string text = unitsOf(pattern);
  int error;
  size_t at;
  auto* context = pcre2_compile_context_create(nullptr);
  pcre2_set_compile_extra_options(context, PCRE2_EXTRA_ALT_BSUX);  // \u00E4
  std::shared_ptr<pcre2_code> code(
      pcre2_compile(reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), PCRE2_UCP, &error, &at, context), pcre2_code_free);
  pcre2_compile_context_free(context);
  if (!code) {
    log(Log::Error, "the pattern for names is not valid after ", at, " characters: all characters are allowed");
    return {};
  }
  std::shared_ptr<pcre2_match_data> match(pcre2_match_data_create(1, nullptr), pcre2_match_data_free);
  return [code, match](char16_t unit) {
    return pcre2_match(code.get(), reinterpret_cast<PCRE2_SPTR>(&unit), 1, 0, 0, match.get(), nullptr) >= 0;
  };
}
}  // namespace

void NameGenerator::HandleCharacterFilter(InPacket& p) {
  _validPattern = compiled(p.GetString());
  _invalidPattern = unitsOf(p.GetString());
  _verifyTextLength = p.GetBool();
  _validSingleCharacter = unitsOf(p.GetString());
}

std::string NameGenerator::Filter(sv text, const Keep& keep) {
  std::string out;
  while (!text.empty()) {
    sv rest = text;
    takeCharacter(rest);
    sv one = text.substr(0, text.size() - rest.size());
    std::u16string units = unitsOf(one);
    if (std::all_of(units.begin(), units.end(), keep)) out += one;
    text = rest;
  }
  return out;
}
std::string NameGenerator::CheckValid(sv input) {
  auto& valid = the<NameGenerator>()._validPattern;
  return valid ? Filter(input, valid) : std::string(input);
}
std::string NameGenerator::CheckInvalid(sv input) {
  return Filter(input, [&denied = the<NameGenerator>()._invalidPattern](char16_t unit) { return !Match(unit, denied); });
}

std::string NameGenerator::ValidateTextLength(sv text, i32 maxLength) {
  auto& rules = the<NameGenerator>();
  if (!rules._verifyTextLength || maxLength <= 0) return std::string(text);
  i32 width = 0;
  sv rest = text;
  while (!rest.empty() && width < maxLength) {
    sv from = rest;
    takeCharacter(rest);
    for (char16_t unit : unitsOf(from.substr(0, from.size() - rest.size())))
      width += unit < 128 || Match(unit, rules._validSingleCharacter) ? 1 : 2;
    if (width > maxLength) return std::string(text.substr(0, text.size() - from.size()));
  }
  return std::string(text.substr(0, text.size() - rest.size()));
}

std::string NameGenerator::ValidateName(sv input, i32 maxLength) {
  return ValidateTextLength(CheckInvalid(CheckValid(input)), maxLength);
}

i32 NameGenerator::LongestForeign() { return saturate<i32>(3.0 * the<GameDefines>().NameLenghtMax); }

PACKETS(Always, {CHARACTER_FILTER, to<&NameGenerator::HandleCharacterFilter>})
