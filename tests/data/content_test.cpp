#include "tests/content.h"

#include "engine/platform/device.h"
#include "tests/data/data_fixture.h"

TEST_F(DataTest, TheContentThatShipsLoadsWithoutAComplaint) {
  std::vector<std::string> missing;
  the<DataFiles>().read = [&](sv bundle, sv asset) {
    std::string text = readContent(bundle, asset);
    if (text.empty() && bundle == "database") missing.emplace_back(asset);
    return text;
  };
  the<Device>().language = "Spanish";
  LanguageManager::LoadDatabase(true);
  LanguageManager::ChangeLanguage(the<LanguageManager>().CurrentSystemLanguage, false);
  Database::load(the<Database::Tables>());
  EXPECT_EQ(damaged, std::vector<std::string>());
  EXPECT_EQ(missing, std::vector<std::string>());
  EXPECT_EQ(TextManager::GetText(83), "Personaje nuevo");
  EXPECT_EQ(DatabaseManager::GetCharacterName(1), "Alguacil");
  EXPECT_EQ(LanguageManager::GetText(LanguageFile::SkillName, 22), "Tajo ascendente");
  EXPECT_EQ(LanguageManager::GetText(LanguageFile::WorldName, 0), "Thornwater");  // has no translation
  EXPECT_EQ(DatabaseManager::GetMaxCharacterClass(), 14);
}
