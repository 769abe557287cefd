// What an option of an item says of itself: "Life +4%". In tooltips, and where the player chooses among options.
// Empty where the languages have no text for it.
#pragma once
#include "data/composite_format.h"
#include "data/database.h"
#include "data/language.h"

struct Item;

namespace OptionText {
template <class... A>
std::string Get(LanguageFile file, i32 id, const A&... values) {
  auto& text = LanguageManager::GetText(file, id);
  return text.empty() ? "" : formatted(text, values...);
}
std::string Excellent(const Item&, const Database::ItemInfo&, i32 bit);  // 0 to 5; likewise when its kind has no such option
std::string Harmony(const Database::ItemHarmonyEnhanced&, i32 grade);
std::string Earring(const Item&, const Database::ItemEarring&, const Database::OptionValue&);
std::string Guardian(const Item&, const Database::ItemGuardianOptionValue&);
std::string GuardianElite(const Item&, const Database::ItemGuardianEliteOptionValue&, size_t part);
}  // namespace OptionText
