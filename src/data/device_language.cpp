#include <SDL_locale.h>
#include <SDL_stdinc.h>

#include "data/language.h"
#include "engine/core/parse.h"

namespace {
struct DeviceLanguage {
  sv name, iso, locales;  // locales: the codes by which systems name it, where they are not the iso code
};
constexpr DeviceLanguage kLanguages[] = {
    {"Afrikaans", "AF", ""},
    {"Arabic", "AR", ""},
    {"Basque", "EU", ""},
    {"Belarusian", "BY", "be"},
    {"Bulgarian", "BG", ""},
    {"Catalan", "CA", ""},
    {"Chinese", "ZH", ""},
    {"Czech", "CS", ""},
    {"Danish", "DA", ""},
    {"Dutch", "NL", ""},
    {"English", "EN", ""},
    {"Estonian", "ET", ""},
    {"Faroese", "FO", ""},
    {"Finnish", "FI", ""},
    {"French", "FR", ""},
    {"German", "DE", ""},
    {"Greek", "EL", ""},
    {"Hebrew", "IW", "he"},
    {"Hungarian", "HU", ""},
    {"Icelandic", "IS", ""},
    {"Indonesian", "IN", "id"},
    {"Italian", "IT", ""},
    {"Japanese", "JA", ""},
    {"Korean", "KO", ""},
    {"Latvian", "LV", ""},
    {"Lithuanian", "LT", ""},
    {"Norwegian", "NO", "nb nn"},
    {"Polish", "PL", ""},
    {"Portuguese", "PT", ""},
    {"Romanian", "RO", ""},
    {"Russian", "RU", ""},
    {"SerboCroatian", "SH", "sr hr bs"},
    {"Slovak", "SK", ""},
    {"Slovenian", "SL", ""},
    {"Spanish", "ES", ""},
    {"Swedish", "SV", ""},
    {"Thai", "TH", ""},
    {"Turkish", "TR", ""},
    {"Ukrainian", "UK", ""},
    {"Vietnamese", "VI", ""},
    {"ChineseSimplified", "ZH", "zh_Hans"},
    {"ChineseTraditional", "ZH", "zh_Hant"},
    {"Unknown", "EN", "-"},
};

const DeviceLanguage& ofTheDevice() {
  const std::string& locale = the<LanguageHelper>().locale;
  sv code = sv(locale).substr(0, locale.find_first_of("_-."));
  for (auto& l : kLanguages) {
    std::string own{char(l.iso[0] | 32), char(l.iso[1] | 32)};
    if (l.locales.empty() && own == code) return l;
    for (sv other : split(l.locales, ' '))
      if (other == code || (own == code && !other.starts_with("zh") && other != "-")) return l;
  }
  return std::end(kLanguages)[-1];
}
}  // namespace

sv LanguageHelper::GetISO() { return ofTheDevice().iso; }
sv LanguageHelper::GetName() { return ofTheDevice().name; }
bool LanguageHelper::IsName(sv name) {
  return std::any_of(std::begin(kLanguages), std::end(kLanguages), [&](auto& l) { return l.name == name; });
}

std::string LanguageHelper::systemLocale() {
  std::string result;
  if (SDL_Locale* all = SDL_GetPreferredLocales()) {
    if (all->language) result = all->language;
    SDL_free(all);
  }
  return result;
}
