#include "assets/asset_bundle_id.h"

#include "assets/build_settings.h"
#include "engine/core/client.h"
#include "engine/core/unicode.h"

static std::string foreignLanguage() {  // empty for English, and before anything is chosen
  const std::string& l = the<CurrentContent>().language;
  return l == "English" ? "" : l;
}
std::string AssetBundleID::DB_LANG() {
  std::string l = foreignLanguage();
  return l.empty() ? std::string(DB) : str(DB, "_", lowerCase(l));
}
std::string AssetBundleID::CurrentLangDir() {
  std::string l = foreignLanguage();
  return l.empty() ? "Database/" : str("Database_", l, "/");
}
std::string AssetBundleID::CURRENT_WORLD() { return str(WORLD, the<CurrentContent>().world + 1); }
std::string AssetBundleID::CURRENT_CLASSIC_WORLD() { return CURRENT_WORLD() + "_c"; }
std::string AssetBundleID::GetCharacterBundle(i32 classId) { return str(IsBrightvale() ? "" : "new_", CHARACTER, "_", classId); }

bool AssetBundleID::IsValidBundle(sv n) {
  enum For { Standard, Brightvale };
  struct Row {
    For edition;
    bool fits;
  };
  const Row rows[] = {
      // the first that fits decides
      {Standard, n == "character_portrait"},
      {Brightvale, n == "character_portrait_c"},
      {Brightvale, n.starts_with("character_")},
      {Standard, n.starts_with("new_character_")},
      {Standard, n == "icon_character"},
      {Brightvale, n == "icon_character_c"},
      {Brightvale, n.starts_with("world") && n.ends_with("_c")},
  };
  for (auto& r : rows)
    if (r.fits) return (r.edition == Brightvale) == IsBrightvale();
  return !n.empty();
}
