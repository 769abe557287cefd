#include "assets/app_helper.h"
#include "assets/data_storage.h"
#include "assets/ini_worker.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"
#include "tests/fixture.h"

struct TestSetting {
  std::string key;
  i32 value = 0;
};
RECORD(TestSetting, key, value)
struct TestRecord {
  std::string Language;
  u32 id = 0xFFFFFFFF;
  f32 part = 0.5f;
  bool on = false;
  std::vector<TestSetting> data;
};
RECORD(TestRecord, Language, id, part, on, data)

namespace {
struct StoreTest : testing::Test {
  StoreTest() { e.configFolder = folder.path / "config", e.dataFolder = folder.path / "data"; }
  TemporaryFolder folder;
  Environment e;
  using K = DataStorageKey;
};

TEST_F(StoreTest, RecordsSurviveAndDamageGivesNone) {
  TestRecord r{"Sp\"an\nish", 4000000000, 0.25f, true, {{"a", -1}, {"b", 2}}};
  {
    Client c(e);
    EXPECT_FALSE(DataStorage::Read<TestRecord>(K::Settings));
    DataStorage::Save(K::Settings, r, true);
    DataStorage::Save(K::StoredServer, TestSetting{"x", 1}, true);
    EXPECT_EQ(the<Preferences>().text("StoredServer"), R"({"key":"x","value":1})");
    DataStorage::Remove(K::StoredServer, true);
  }
  Client c(e);
  auto back = DataStorage::Read<TestRecord>(K::Settings);
  ASSERT_TRUE(back);
  EXPECT_EQ(back->Language, r.Language);
  EXPECT_EQ(back->id, r.id);
  EXPECT_EQ(back->part, r.part);
  EXPECT_TRUE(back->on);
  ASSERT_EQ(back->data.size(), 2u);
  EXPECT_EQ(back->data[0].value, -1);
  EXPECT_FALSE(DataStorage::Read<TestSetting>(K::StoredServer));
  setLogLevel(Log::Error);
  for (sv bad : {"{", "[]x", R"({"value":"many"})", R"({"value":99999999999})", R"({"data":3})", "7"}) {
    the<Preferences>().set("Settings", bad);
    EXPECT_FALSE(DataStorage::Read<TestSetting>(K::Settings) && DataStorage::Read<TestRecord>(K::Settings)) << bad;
  }
  setLogLevel(Log::Warning);
}

TEST_F(StoreTest, TheSettingsFileKeepsOtherLines) {
  auto text = [&] { return readWhole(e.dataFolder / "Settings.ini").value_or(""); };
  {
    Client c(e);
    IniWorker::IniWriteValue(IniWorker::Sections::Game, IniWorker::Keys::WindowMode, "0");
    IniWorker::IniWriteValue(IniWorker::Sections::Game, IniWorker::Keys::WindowMode, "1");
    EXPECT_EQ(text(), "[Game]\nWindowMode = 1\n");
    IniWorker::IniWriteValue("Other", "a", "two\r\nlines = 2");
  }
  Client c(e);
  EXPECT_EQ(IniWorker::IniReadValue("Other", "a", ""), "two lines = 2");
  IniWorker::IniWriteValue("Game", "WindowMode", "0");
  EXPECT_EQ(text(), "[Game]\nWindowMode = 0\n[Other]\na = two lines = 2\n");
}

TEST_F(StoreTest, SingleKeysAreStoredWhenTheyChange) {
  Client c(e);
  auto stored = [&] { return readWhole(e.configFolder / "preferences").value_or(""); };
  EXPECT_EQ(AppHelper::GetStringKey("name", "x", false), "x");
  EXPECT_EQ(stored(), "");
  EXPECT_EQ(AppHelper::GetIntKey("count", 3), 3);
  EXPECT_EQ(stored(), "icount\t3\n");
  AppHelper::UpdateIntKey("count", 4, false);
  EXPECT_EQ(AppHelper::GetIntKey("count", 3), 4);
  AppHelper::UpdateIntKey("count", 4, true);  // nothing new, so nothing is written
  EXPECT_EQ(stored(), "icount\t3\n");
  AppHelper::UpdateStringKey("count", "four", true);
  EXPECT_EQ(stored(), "scount\tfour\n");
}

TEST_F(StoreTest, FilesAndTheDelayedQuit) {
  Client c(e);
  std::string path = folder.path / "new" / "log-";
  EXPECT_TRUE(AppHelper::WriteFile(path, "1.txt", "abc"));
  EXPECT_EQ(AppHelper::CheckMD5(path + "1.txt"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_THROW(AppHelper::CheckMD5(path + "2.txt"), std::runtime_error);
  AppHelperQuiter::Instance()->Quit();
  the<Frame>().run(4.9);
  EXPECT_FALSE(the<Frame>().quitting());
  the<Frame>().run(0.2);
  EXPECT_TRUE(the<Frame>().quitting());
}
}  // namespace
