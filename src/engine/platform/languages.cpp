#include "engine/platform/languages.h"

#include "engine/core/parse.h"

namespace {
struct Language {
  sv name, code, locales;  // locales: by which systems name it, where that is not the code
};
constexpr Language kLanguages[] = {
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
    {"ChineseSimplified", "ZH", "-"},
    {"ChineseTraditional", "ZH", "-"},
    {"Unknown", "EN", "-"},
};

}  // namespace

sv languageOfLocale(sv locale) {
  locale = locale.substr(0, locale.find_first_of("_-."));
  for (auto& l : kLanguages) {
    std::string own{char(l.code[0] | 32), char(l.code[1] | 32)};
    for (sv one : l.locales.empty() ? std::vector<sv>{own} : split(l.locales, ' '))
      if (one == locale) return l.name;
  }
  return "Unknown";
}
sv languageCode(sv name) {
  for (auto& l : kLanguages)
    if (l.name == name) return l.code;
  return {};
}
