#include "assets/asset_bundle_id.h"
#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "engine/bundle/cache.h"
#include "engine/core/fault_reports.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/small_server.h"

namespace {
TEST(AssetBundleID, EditionsKeepTheirOwn) {
  struct {
    sv name;
    bool standard, brightvale;
  } cases[] = {{"", false, false},
               {"character_portrait", true, false},
               {"character_portrait_c", false, true},
               {"character_3", false, true},
               {"new_character_3", true, false},
               {"icon_character", true, false},
               {"icon_character_c", false, true},
               {"world3", true, true},
               {"world3_c", false, true},
               {"items_5_3", true, true},
               {"character", true, true}};
  for (auto& c : cases) {
    Environment e;
    Client standard(e);
    EXPECT_EQ(AssetBundleID::IsValidBundle(c.name), c.standard) << c.name;
    e.productName = "Brightvale";
    Client other(e);
    EXPECT_EQ(AssetBundleID::IsValidBundle(c.name), c.brightvale) << c.name;
  }
}

TEST(AssetBundleID, NamesFromNumbersAndLanguage) {
  Client c;
  std::string& language = the<CurrentContent>().language;
  language = "Spanish";
  EXPECT_EQ(AssetBundleID::DB_LANG(), "database_spanish");
  EXPECT_EQ(AssetBundleID::CurrentLangDir(), "Database_Spanish/");
  language = "English";
  EXPECT_EQ(AssetBundleID::DB_LANG(), "database");
  EXPECT_EQ(AssetBundleID::GetMonsterBundle(149), "monster2");
  EXPECT_EQ(AssetBundleID::GetItemModelBundle(5, 37), "items_5_3");
  EXPECT_EQ(AssetBundleID::GetCharacterBundle(4), "new_character_4");
}

TEST(AssetBundleManager, FollowsTheCatalogueAndTheCache) {
  TemporaryFolder folder;
  Environment e;
  e.cacheFolder = folder.path;
  Client c(e);
  using M = AssetBundleManager;
  M::LoadData("https://a.example/", {{"database", 10, "v1"}, {"../up?", 20, "v1"}});
  EXPECT_EQ(M::GetAssetBundleData("../up?")->URL, "https://a.example/..%2Fup%3F");
  EXPECT_TRUE(M::GetAssetBundleData("database")->IsUpdateRequired);

  BundleWriter w;
  w.add("Tips", EntryType::Text, bytesOf("a"));
  auto file = w.finish();
  SmallServer server(page({reinterpret_cast<char*>(file.data()), file.size()}));
  auto r = the<BundleCache>().request(server.address, "database", "v1");
  for (int i = 0; i < 1000 && !r->done; ++i) the<Frame>().run(0.01), usleep(2000);
  AssetManager::AddAssetBundle("database", r->bundle);

  M::LoadData("file:///", {{"database", 99, "v1"}, {"new", 1, "v1"}});
  EXPECT_FALSE(M::GetAssetBundleData("database")->IsUpdateRequired);
  EXPECT_EQ(M::GetAssetBundleData("database")->Size, 10u);
  EXPECT_EQ(M::GetAssetBundleData("new")->URL, "");
  EXPECT_FALSE(M::GetAssetBundleData("../up?"));
  M::LoadData("https://a.example/", {{"database", 99, "v2"}});
  EXPECT_TRUE(M::GetAssetBundleData("database")->IsUpdateRequired);

  std::string reported;
  Thing listener;
  the<FaultReports>().OnReport.on(&listener, [&](sv, sv data) { reported = data; });
  try {
    throw std::runtime_error("cell 2 is no number");
  } catch (...) { M::CorruptedFile("Tips", "database"); }
  EXPECT_EQ(reported, "Tips");
  EXPECT_EQ(takeFaults().size(), 1u);
  EXPECT_FALSE(M::GetAssetBundleData("database") || the<BundleCache>().has("database", "v1"));
  EXPECT_TRUE(AssetManager::HasAssetBundle("database"));
}
}  // namespace
