/*
 * Checks how settings and the language are kept in Preferences and read back. The settings sit
 * there as one JSON record under "Settings", read when SettingsManager is first asked, so a test
 * must put its records into the store before its first question. Missing or unreadable records
 * give way to defaults, and single keys from the older layout are moved into the table.
 */
#include "data/settings.h"

#include "assets/app_helper.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "tests/data/data_fixture.h"

struct SettingsTest : DataTest {
  // Bound before the test body runs, so tests that open a Client of their own ask
  // the<Preferences>() again.
  Preferences& store = the<Preferences>();
};
using Id = SettingId;

TEST_F(SettingsTest, AFirstStartStoresTheOldDefaults) {
  EXPECT_TRUE(SettingsManager::ContainsKey(Id::VSync));
  // The whole text is compared, so the order of the keys counts too, as does the spelling: numbers
  // and truth values are both stored as strings, the latter as "True" and "False".
  EXPECT_EQ(
      store.text("Settings"),
      R"({"data":[{"key":"MapObjectDistance","value":"100"},{"key":"MusicVolume","value":"100"},{"key":"SoundVolume","value":"100"},)"
      R"({"key":"AmbientVolume","value":"100"},{"key":"MovementType","value":"0"},{"key":"PotionBindPosition","value":"0"},)"
      R"({"key":"QualityLevel","value":"3"},{"key":"ShadowDisplay","value":"0"},{"key":"PlayerVisualEffectDisplay","value":"0"},)"
      R"({"key":"PlayerSoulDisplay","value":"100"},{"key":"MonsterSoulDisplay","value":"100"},{"key":"NameDisplay","value":"0"},)"
      R"({"key":"HPDisplay","value":"0"},{"key":"MapGrassDisplay","value":"True"},{"key":"MapDisplay","value":"True"},)"
      R"({"key":"MapEnvironmentDisplay","value":"True"},{"key":"Bloom","value":"False"},{"key":"ZoomEnabled","value":"False"},)"
      R"({"key":"VSync","value":"True"},{"key":"ItemNameFloor","value":"True"},{"key":"DialogDisplay","value":"True"},)"
      R"({"key":"DisplayExperienceGain","value":"True"},{"key":"DisplayZenLoot","value":"True"},)"
      R"({"key":"DisplayDamageEnemies","value":"True"},{"key":"ItemVisualEffect","value":"True"}]})");
  EXPECT_TRUE(SettingsManager::GetBool(Id::MovementType, true));  // a number is no choice
  // FPS is not among the stored defaults, so the caller's fallback comes back.
  EXPECT_EQ(SettingsManager::GetInt(Id::FPS, -1), -1);
}

TEST_F(SettingsTest, OldKeysAreTakenOverOnceAndRemoved) {
  store.set("MusicVolume", 30);
  // DisplayTerrain is the older name of what is now MapDisplay.
  store.set("DisplayTerrain", 0);
  store.set("VSync", 0);
  // The entries {"key":5} and 7 are no settings and are passed over without losing the rest. " +2
  // " still reads as the number 2.
  store.set(
      "Settings",
      R"({"data":[{"key":"VSync","value":"true"},{"key":"HPDisplay","value":"1"},{"key":"HPDisplay","value":" +2 "},{"key":5},7]})");
  EXPECT_EQ(SettingsManager::GetInt(Id::MusicVolume, 0), 30);
  EXPECT_FALSE(SettingsManager::GetBool(Id::MapDisplay, true));
  EXPECT_TRUE(SettingsManager::GetBool(Id::VSync, false));  // what is in the table counts
  EXPECT_EQ(SettingsManager::GetInt(Id::HPDisplay, 0), 2);  // the last one counts
  // VSync goes as well, although its old value lost to the table.
  for (sv old : {"MusicVolume", "DisplayTerrain", "VSync"}) EXPECT_FALSE(store.has(old)) << old;
}

TEST_F(SettingsTest, WrittenValuesComeBackInTheNextStart) {
  // The folder is declared outside the block so that it outlives the first client, which must be
  // gone before the second one reads what it left.
  TemporaryFolder folder;
  {
    Client first({.configFolder = folder.path});
    SettingsManager::UpdateSetting(Id::SoundVolume, 55.0f);
    SettingsManager::UpdateSetting(Id::Bloom, true);
    // A number without a named setting is kept and found again like the others.
    SettingsManager::UpdateSetting(Id(99), -7);
    LanguageManager::ChangeLanguage("French", false);
  }
  Client second({.configFolder = folder.path});
  EXPECT_EQ(SettingsManager::GetString(Id::SoundVolume, ""), "55");
  EXPECT_TRUE(SettingsManager::GetBool(Id::Bloom, false));
  EXPECT_EQ(SettingsManager::GetInt(Id(99), 0), -7);
  EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, "French");
}

TEST_F(SettingsTest, AnUnreadableRecordStartsTheTableAnew) {
  for (const char* record : {"{", "[]", "5", R"({"data":5})", R"({"data":{"key":"VSync"}})"}) {
    // Each record needs a fresh client, because the table is read only once.
    Client client;
    the<Preferences>().set("Settings", record);
    // The fallback is 0, so the 3 can only come from the rebuilt defaults. DPI has no default and
    // returns the fallback.
    EXPECT_EQ(SettingsManager::GetInt(Id::QualityLevel, 0), 3) << record;
    EXPECT_EQ(SettingsManager::GetInt(Id::DPI, 3), 3) << record;
  }
  EXPECT_EQ(SettingsManager::GetDPI(-1) + SettingsManager::GetDPI(5), 2);
  EXPECT_EQ(SettingsManager::GetDPI(0), 0.1875f);
  for (i32 fps : {25, 30, 45, 60, 144, -1}) EXPECT_EQ(AppHelper::ConvertToFPS(AppHelper::ConvertFromFPS(fps)), fps);
  // 50 is not one of the offered rates and falls to 25.
  EXPECT_EQ(AppHelper::ConvertToFPS(AppHelper::ConvertFromFPS(50)), 25);
}

TEST_F(SettingsTest, AStoredLanguageMustBeOne) {
  struct Case {
    const char *stored, *language;
  };
  // Names are matched with their exact case, so "english" is refused and the device's German is
  // used, as it is for a number or broken JSON. "ChineseTraditional" is accepted as "Chinese".
  for (auto& c : {Case{R"({"Language":"ChineseTraditional"})", "Chinese"},
                  {R"({"Language":"english"})", "German"},
                  {R"({"Language":7})", "German"},
                  {"{", "German"}}) {
    Client client;
    the<Device>().language = "German";
    the<Preferences>().set("Language", c.stored);
    EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, c.language) << c.stored;
  }
}
