#include "data/language.h"

#include "assets/build_settings.h"
#include "assets/data_storage.h"
#include "data/data_files.h"
#include "data/table_reader.h"
#include "data/text_file.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/platform/device.h"
#include "engine/platform/languages.h"

static constexpr sv kEnglish = "English", kChinese = "Chinese", kBundle = "database";

static bool isOfferable(sv name) {
  std::string small = lowerCase(name);
  return !IsBrightvale() || small == "english" || small == "chinese";
}

void LanguageText::SetTranslation(std::string text) {
  if (!_english) _english = _text.empty() ? text : std::move(_text);
  _text = std::move(text);
}
void LanguageText::SetDefaultValue() {
  if (_english) _text = std::move(*_english);
  _english.reset();
}

// ---- look-ups -----------------------------------------------------------------------------------------------------
const LanguageManager::Texts* LanguageManager::GetTexts(LanguageFile file) {
  auto& files = the<LanguageManager>()._files;
  return size_t(file) < kLanguageFiles && files[size_t(file)] ? &*files[size_t(file)] : nullptr;
}
const LanguageText* LanguageManager::GetLanguageText(LanguageFile file, i32 id) {
  auto* texts = GetTexts(file);
  if (!texts) return nullptr;
  auto it = texts->find(id);
  return it == texts->end() ? nullptr : &it->second;
}
const std::string& LanguageManager::GetText(LanguageFile file, i32 id) {
  static const std::string none;
  auto* text = GetLanguageText(file, id);
  return text ? text->Value() : none;
}

std::string TextManager::GetText(i32 id, sv otherwise) {
  const std::string& text = LanguageManager::GetText(LanguageFile::Text, id);
  return text.empty() ? std::string(otherwise) : text;
}
std::string TextManager::GetText(i32 id) {
  const std::string& text = LanguageManager::GetText(LanguageFile::Text, id);
  return text.empty() ? str("Error Text: ", id) : text;
}
sv LanguageHelper::GetISO() {
  sv code = languageCode(the<Device>().language);
  return code.empty() ? "EN" : code;
}
bool TextManager::IsText(i32 id) { return !LanguageManager::GetText(LanguageFile::Text, id).empty(); }

// ---- loading ------------------------------------------------------------------------------------------------------
void LanguageManager::LoadDatabase(bool init) {
  for (size_t i = 0; i < kLanguageFiles; ++i) LoadLanguageFile(LanguageFile(i), init);
}

void LanguageManager::LoadLanguageFile(LanguageFile file, bool init) {
  auto& self = the<LanguageManager>();
  auto& table = self._files[size_t(file)];
  if (!table && !init) return;
  if (!table) table.emplace();
  for (auto& [id, text] : *table) text.SetDefaultValue();
  if (!init && self.CurrentSystemLanguage == kEnglish) return;  // the base texts are English

  std::string bundle = init ? std::string(kBundle) : str(kBundle, "_", lowerCase(self.CurrentSystemLanguage));
  sv asset = nameOf(file);
  try {
    ReadTextFile(the<DataFiles>().read(bundle, asset), [&](i32 id, std::string text) {
      if (init) table->insert_or_assign(id, LanguageText(std::move(text)));
      else if (auto it = table->find(id); it != table->end()) it->second.SetTranslation(std::move(text));
    });
  } catch (...) { the<DataFiles>().damaged(bundle, asset); }
}

void LanguageManager::ChangeLanguage(sv language, bool isDisplayName) {
  auto& self = the<LanguageManager>();
  std::string key(language);
  for (auto& l : self.languages) {
    if (!isDisplayName || l.name != language) continue;
    key = l.key;
    break;
  }
  if (key != self.CurrentSystemLanguage) self.OnChooseLanguage.raise(key);
  self.CurrentSystemLanguage = key;
  SaveRegistry();
  LoadDatabase(false);
  self.OnChangeLanguage.raise();
}

// ---- the choice ---------------------------------------------------------------------------------------------------
LanguageManager::LanguageManager() {
  if (auto stored = DataStorage::Read<LanguageRegistry>(DataStorageKey::Language)) CurrentSystemLanguage = stored->Language;
  if (CurrentSystemLanguage == "ChineseSimplified" || CurrentSystemLanguage == "ChineseTraditional")
    CurrentSystemLanguage = kChinese;
  if (languageCode(CurrentSystemLanguage).empty()) {
    const std::string& device = the<Device>().language;
    CurrentSystemLanguage = IsBrightvale() || device.starts_with(kChinese) ? std::string(kChinese) : device;
  }
}

void LanguageManager::SaveRegistry() {
  DataStorage::Save(DataStorageKey::Language, LanguageRegistry{the<LanguageManager>().CurrentSystemLanguage}, true);
}

void LanguageManager::LoadLanguage(const std::function<void(const std::string&)>& addOption) {
  auto& self = the<LanguageManager>();
  self.CurrentLanguageID = 0;
  for (size_t i = 0; i < self.languages.size(); ++i) {
    if (self.languages[i].key == self.CurrentSystemLanguage) self.CurrentLanguageID = i32(i);
    addOption(self.languages[i].name);
  }
  if (self.languages.empty()) addOption(self.CurrentSystemLanguage);
}

void LanguageManager::AddLanguage(sv name) {
  if (name.empty() || !isOfferable(name)) return;
  std::string key(name);
  key[0] = char(std::toupper(u8(key[0])));
  auto& all = the<LanguageManager>().languages;
  if (std::none_of(all.begin(), all.end(), [&](auto& l) { return l.key == key; })) all.push_back({key, key});
}

void LanguageManager::AddLanguageFromBundle(sv bundle) {
  constexpr sv prefix = "database_";
  if (!bundle.starts_with(prefix)) return;
  bundle.remove_prefix(prefix.size());
  AddLanguage(bundle.substr(0, bundle.find('_')));
}

void LanguageManager::LoadLanguageName() {
  try {
    FileReader reader("Languages");
    for (auto& row : reader.Lines) {
      std::string key = row.GetString();
      UpdateLanguage(key, row.GetString());
    }
  } catch (...) { the<DataFiles>().damaged(kBundle, "Languages"); }
}

void LanguageManager::UpdateLanguage(sv key, sv displayName) {
  if (IsBrightvale() && key != kEnglish && key != kChinese) return;
  for (auto& l : the<LanguageManager>().languages)
    if (l.key == key) l.name = displayName;
}

void LanguageManager::FinishLoading() {
  auto& self = the<LanguageManager>();
  auto& all = self.languages;
  if (std::none_of(all.begin(), all.end(), [&](auto& l) { return l.key == self.CurrentSystemLanguage; }))
    self.CurrentSystemLanguage = kEnglish;
  ChangeLanguage(std::string(self.CurrentSystemLanguage), false);  // stores it as well
}
