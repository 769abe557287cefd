// The road from the logo to the login scene, against the realm, with the content as it is shipped.
#include "client/start.h"
#include "app/above.h"
#include "app/check_update.h"
#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "realm/realm.h"
#include "tests/fixture.h"
#include "tests/instead.h"
#include "ui/popup.h"

#include <fstream>

namespace {
namespace fs = std::filesystem;

struct Folders {  // what stays between two starts
  TemporaryFolder all;
  fs::path offered = all.path / "offered";
  Folders() {
    setenv("BUNDLES", PACKED, 1);
    fs::create_directories(offered);
    for (auto name : {"database", "database_spanish"}) fs::copy(fs::path(PACKED) / "content" / name, offered / name);
    fs::create_directories(all.path / "cache");
  }
  Environment environment() const {
    return {.configFolder = all.path / "config", .dataFolder = all.path / "data", .cacheFolder = all.path / "cache"};
  }
};

struct Start {  // one start of the program
  explicit Start(const Folders& f) : client(f.environment()), realm({.bundles = f.offered}) {
    openBuiltIn();
    the<NetworkSettings>().accountService = realm.httpAddress("");
    the<Scenes>().load("scene-update");
  }
  template <class Test>
  bool until(Test holds, f64 step = 0.05) {  // game time runs ahead of the clock: logos and pauses take no time
    for (f64 start = Clock::real(); !holds();) {
      if (Clock::real() - start > 20) return false;
      realm.run(step);
      the<Frame>().run(step);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
  UIPopUp* question() { return the<Scenes>().current()->inside<UIPopUp>(); }
  bool atLogin() { return SceneLoader::IsLogin(); }
  size_t catalogues() { return realm.received(PacketCodeCSS::UPDATE_BUNDLES).size(); }

  Client client;
  Realm realm;
};

struct StartTest : testing::Test {
  Folders folders;
  int fetched = 0;
  void count(Realm& realm, std::function<void(WebAnswer&)> change = {}) {
    realm.onHttp("/bundles/", [this, change](const WebRequest& r) {
      ++fetched;
      std::ifstream in(folders.offered / fs::path(r.path).filename(), std::ios::binary);
      WebAnswer answer{200, std::string(std::istreambuf_iterator<char>(in), {}), "application/octet-stream"};
      if (change) change(answer);
      return answer;
    });
  }
};

TEST_F(StartTest, TheFirstStartAsksAndTheSecondIsQuiet) {
  {
    Start run(folders);
    count(run.realm);
    ASSERT_TRUE(run.until([&] { return run.question(); }));
    EXPECT_FALSE(run.atLogin());
    run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
    EXPECT_EQ(fetched, 2);
    EXPECT_NE(TextManager::GetText(424), "");
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
    EXPECT_TRUE(run.realm.exceptions.empty());
  }
  Start run(folders);
  count(run.realm);
  ASSERT_TRUE(run.until([&] { return run.atLogin() || run.question(); }));
  EXPECT_FALSE(run.question());
  EXPECT_EQ(fetched, 2);
}

TEST_F(StartTest, DamagedDownloadsAreFetchedAgain) {
  for (bool cut : {true, false}) {
    SCOPED_TRACE(cut ? "cut short" : "one wrong byte");
    Folders own;
    std::swap(own.all.path, folders.all.path);
    std::swap(own.offered, folders.offered);
    Start run(folders);
    setLogLevel(Log(int(Log::Error) + 1));
    int bad = 2;
    count(run.realm, [&](WebAnswer& a) {
      if (bad-- <= 0) return;
      if (cut) a.body.resize(a.body.size() / 2);
      else a.body[a.body.size() / 2] ^= 1;
    });
    fetched = 0;
    ASSERT_TRUE(run.until([&] { return run.question(); }));
    run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
    setLogLevel(Log::Warning);
    EXPECT_EQ(fetched, 4);
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
    std::swap(own.all.path, folders.all.path);
    std::swap(own.offered, folders.offered);
  }
}

TEST_F(StartTest, AKilledDownloadIsRepairedByTheNextStart) {
  {
    Start run(folders);
    count(run.realm);
    ASSERT_TRUE(run.until([&] { return run.question(); }));
    run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return fetched == 1; }));
  }  // ends in the middle
  Start run(folders);
  count(run.realm);
  ASSERT_TRUE(run.until([&] { return run.atLogin() || run.question(); }));
  if (run.question()) run.question()->Accept();
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
  EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
}

TEST_F(StartTest, ALinkThatDropsTwiceChangesNothing) {
  Start run(folders);
  count(run.realm);
  int loads = 0, logins = 0;
  Instead once(Above::InitUserManager, [&] { ++loads; });
  Thing listener;
  SceneLoader::OnLoadScene().on(&listener, [&](i32 id) { logins += id == 1; });
  setLogLevel(Log(int(Log::Error) + 1));
  auto cut = [&] {
    for (auto& p : std::vector(run.realm.peers))
      if (!p->game) p->close();
  };
  int asked = 0;
  run.realm.on(PacketCodeCSS::CONNECT_SUCCESS, [&](Peer& p, InPacket&) {
    if (asked++ == 0) p.close();  // before the catalogue
    else p.send(OutPacket(PacketCodeCSS::IN_APP_UPDATE));
  });
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  cut();
  ASSERT_TRUE(run.until([&] { return run.catalogues() >= 2; }));
  run.question()->Accept();
  ASSERT_TRUE(run.until([&] { return fetched > 0; }));
  cut();
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
  run.until([&] { return run.catalogues() >= 3; });
  for (int i = 0; i < 50; ++i) run.realm.run(0.05), the<Frame>().run(0.05);
  setLogLevel(Log::Warning);
  EXPECT_EQ(std::tuple(fetched, loads, logins), std::tuple(2, 1, 1));
}

TEST_F(StartTest, NoMeansTheEnd) {
  Start run(folders);
  count(run.realm);
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  run.question()->Cancel();
  EXPECT_TRUE(run.until([] { return the<Frame>().quitting(); }));
  EXPECT_EQ(fetched, 0);
}
}  // namespace
