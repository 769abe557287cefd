#include "items/item_filter.h"

#include "data/language.h"
#include "engine/core/unicode.h"

std::vector<i32> FindItemsByName(sv text) {
  std::vector<i32> found;
  if (auto* names = LanguageManager::GetTexts(LanguageFile::ItemName))
    for (auto& [id, name] : *names)
      if (containsIgnoringCase(name.Value(), text)) found.push_back(id);
  std::sort(found.begin(), found.end());
  return found;
}
