// The texts of the game in the chosen language, over the English ones; and the languages on offer.
// A text is returned as a reference that stays; what it says changes with the language.
#pragma once
#include "assets/asset_bundle_id.h"
#include "data/language_file.h"
#include "engine/core/client.h"
#include "engine/core/fields.h"
#include "engine/core/signal.h"

class LanguageText {
 public:
  explicit LanguageText(std::string english) : _text(std::move(english)) {}
  const std::string& Value() const { return _text; }
  const std::string& DefaultValue() const { return _english ? *_english : _text; }
  void SetTranslation(std::string);
  void SetDefaultValue();

 private:
  std::string _text;
  std::optional<std::string> _english;  // while another language is shown
};

struct LanguageRegistry {  // stored
  std::string Language;
};
RECORD(LanguageRegistry, Language)

class LanguageManager : public Thing {
 public:
  using Texts = std::unordered_map<i32, LanguageText>;

  static const std::string& GetText(LanguageFile, i32 id);  // empty when there is none
  static const LanguageText* GetLanguageText(LanguageFile, i32 id);
  static const Texts* GetTexts(LanguageFile);

  static void ChangeLanguage(sv language, bool isDisplayName);  // stored, told to the game server, shown at once
  static void LoadDatabase(bool init);                          // init: the English base texts
  static void LoadLanguageFile(LanguageFile, bool init);
  static void SaveRegistry();
  static void LoadLanguage(const std::function<void(const std::string& name)>& addOption);  // fills the language switch

  // ---- at start-up: what is on offer
  static void AddLanguage(sv name);
  static void AddLanguageFromBundle(sv bundle);  // "database_french" offers French
  static void LoadLanguageName();
  static void UpdateLanguage(sv key, sv displayName);
  static void FinishLoading();

  struct Offered {
    std::string key, name;
  };
  std::vector<Offered> languages;  // English first
  std::string& CurrentSystemLanguage = the<CurrentContent>().language;
  i32 CurrentLanguageID = 0;                    // what the language switch shows: a place among those on offer
  Signal<const std::string&> OnChooseLanguage;  // another one is about to take the place of the current
  Signal<> OnChangeLanguage;

  LanguageManager();

 private:
  std::array<std::optional<Texts>, kLanguageFiles> _files;
};

// The general interface texts.
struct TextManager {
  static std::string GetText(i32 id);  // "Error Text: 7" when 7 is missing or empty
  static std::string GetText(i32 id, sv otherwise);
  static bool IsText(i32 id);
};

struct LanguageHelper {
  static sv GetISO();  // two letters, of the device's language
};
