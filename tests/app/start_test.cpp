// The road from the logo to the login scene, against the realm, with the content as it is shipped.
#include "client/start.h"
#include "app/check_update.h"
#include "app/saved_window.h"
#include "app/store.h"
#include "app/world_loading.h"
#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"
#include "assets/ini_worker.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "realm/realm.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "ui/popup.h"

#include <gmock/gmock.h>

#include <arpa/inet.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>

namespace {
namespace fs = std::filesystem;

struct Folders {  // what stays between two starts
  TemporaryFolder all;
  fs::path offered = all.path / "offered";
  Folders() {
    setenv("BUNDLES", kBundles, 1);
    fs::create_directories(offered);
    for (auto name : {"database", "database_spanish"}) fs::copy(fs::path(kBundles) / "content" / name, offered / name);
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

bool isTold(sv words) {
  return std::ranges::any_of(the<Scenes>().all<Text>(), [&](Text* t) { return t->shown().find(words) != sv::npos; });
}

TEST(DesktopWindow, OpensAsThePlayerLeftIt) {
  struct {
    const char *width, *height, *mode;
    Vec2i size;
    bool full;
  } cases[] = {{"", "", "", {1280, 720}, false}, {"1600", "900", "0", {1600, 900}, true}, {"9", "x", "1", {1280, 720}, false}};
  for (auto& c : cases) {
    TemporaryFolder folder;
    Client client({.configFolder = folder.path, .dataFolder = folder.path, .cacheFolder = folder.path});
    using Keys = IniWorker::Keys;
    for (auto [key, value] :
         {std::pair(Keys::ResolutionWidth, c.width), {Keys::ResolutionHeight, c.height}, {Keys::WindowMode, c.mode}})
      if (*value) IniWorker::IniWriteValue(IniWorker::Sections::Game, key, value);
    const auto saved = SavedWindow::Read(1280, 720);
    EXPECT_EQ((Vec2i{saved.width, saved.height}), c.size) << c.width;
    EXPECT_EQ(saved.isFull, c.full) << c.width;
  }
}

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

TEST_F(StartTest, ADownloadWithoutAnAnswerSaysSoAndGoesOn) {
  Start run(folders);
  bool away = true;
  count(run.realm, [&](WebAnswer& a) {
    if (away) a = {503, ""};
  });
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  run.question()->Accept();
  auto told = [] { return isTold("doesn't answer"); };
  ASSERT_TRUE(run.until([&] { return fetched == 1; }));
  EXPECT_FALSE(told());
  ASSERT_TRUE(run.until(told));
  EXPECT_EQ(fetched, 2);
  away = false;
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
}

TEST_F(StartTest, DamagedDownloadsAreFetchedAgain) {
  for (bool cut : {true, false}) {
    SCOPED_TRACE(cut ? "cut short" : "one wrong byte");
    Folders own;
    std::swap(own.all.path, folders.all.path);
    std::swap(own.offered, folders.offered);
    Start run(folders);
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
    EXPECT_EQ(fetched, 4);
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
    std::swap(own.all.path, folders.all.path);
    std::swap(own.offered, folders.offered);
  }
}

// In a hotel every address gives the page where guests sign in.
TEST_F(StartTest, WithoutItsTextsTheGameWaitsAndSaysSo) {
  Start run(folders);
  bool isHotel = true;
  count(run.realm, [&](WebAnswer& a) {
    if (isHotel) a = {200, "<html>Welcome!</html>", "text/html"};
  });
  setLogLevel(Log::Error);
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  run.question()->Accept();
  ASSERT_TRUE(run.until([] { return isTold("doesn't answer"); }));
  for (int i = 0; i < 400; ++i) run.realm.run(0.05), the<Frame>().run(0.05), usleep(500);
  EXPECT_FALSE(run.atLogin());
  EXPECT_TRUE(isTold("doesn't answer"));
  isHotel = false;
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
  EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
  EXPECT_TRUE(AssetManager::GetAssetBundle("database_spanish")) << "given up in the hotel, and forgotten";
  setLogLevel(Log::Warning);
}

TEST_F(StartTest, AnOlderCopyOnTheWayIsPassedBy) {
  BundleWriter old;
  old.add("ColorPallete", EntryType::Text, bytesOf("1\tred"));
  const Bytes yesterday = old.finish();
  Start run(folders);
  int asked = 0;
  run.realm.onHttp("/bundles/", [&](const WebRequest& r) {
    ++asked;
    if (r.query.empty()) return WebAnswer{200, {yesterday.begin(), yesterday.end()}};
    std::ifstream in(folders.offered / fs::path(r.path).filename(), std::ios::binary);
    return WebAnswer{200, std::string(std::istreambuf_iterator<char>(in), {})};
  });
  setLogLevel(Log::Error);
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  run.question()->Accept();
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
  setLogLevel(Log::Warning);
  EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
  EXPECT_EQ(asked, 4);
}

TEST_F(StartTest, AKilledStartIsRepairedByTheNextOne) {
  const char* steps[] = {"at the question", "in the first download", "in the second", "when everything is there"};
  for (int step = 0; step < 4; ++step) {
    SCOPED_TRACE(steps[step]);
    fs::remove_all(folders.all.path / "cache");
    pid_t killed = fork();
    if (killed == 0) {
      Start run(folders);
      count(run.realm);
      run.until([&] { return run.question(); });
      if (step > 0) run.question()->Accept();
      run.until([&] { return step == 3 ? run.atLogin() : fetched == step; });
      kill(getpid(), SIGKILL);
    }
    int status = 0;
    waitpid(killed, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    Start run(folders);
    ASSERT_TRUE(run.until([&] { return run.atLogin() || run.question(); }));
    if (run.question()) run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
  }
}

TEST_F(StartTest, AFullDiskDoesNotKeepPlayersOut) {
  struct FullDisk {  // as good as: no file may grow further
    rlimit before;
    explicit FullDisk(u64 most) {
      signal(SIGXFSZ, SIG_IGN);
      getrlimit(RLIMIT_FSIZE, &before);
      rlimit small{most, before.rlim_max};
      setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
  };
  // The large one comes again into memory, and once more by the next start.
  for (auto [full, fetches] : {std::pair(true, 3), {false, 1}, {false, 0}}) {
    std::optional<FullDisk> disk;
    if (full) disk.emplace(fs::file_size(folders.offered / "database") - 1);
    Start run(folders);
    fetched = 0;
    count(run.realm);
    ASSERT_TRUE(run.until([&] { return run.question() || run.atLogin(); }));
    if (run.question()) run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
    EXPECT_EQ(fetched, fetches);
  }
}

TEST_F(StartTest, ABadRowIsReportedOnceAndTheRestIsThere) {
  auto file = folders.offered / "database";
  BundleWriter changed;
  auto whole = Bundle::open(file);
  for (auto& e : whole->entries())
    if (e.name == "ColorPallete") changed.add(e.name, e.type, bytesOf("1\tred"));
    else changed.add(e.name, e.type, whole->find(e.name, e.type)->bytes);
  Bytes bytes = changed.finish();
  std::ofstream(file, std::ios::binary).write(reinterpret_cast<char*>(bytes.data()), i64(bytes.size()));
  for (int start = 0; start < 2; ++start) {
    Start run(folders);
    ASSERT_TRUE(run.until([&] { return run.question(); })) << "fetched again by the next start";
    run.question()->Accept();
    ASSERT_TRUE(run.until([&] { return run.atLogin() && !run.realm.exceptions.empty(); }));
    EXPECT_EQ(run.realm.exceptions.size(), 1u);
    EXPECT_THAT(takeFaults(), testing::ElementsAre(testing::HasSubstr("ColorPallete:1: cell 2")));
    EXPECT_TRUE(DatabaseManager::GetItemInfo(0));
    EXPECT_NE(TextManager::GetText(424), "");
  }
}

TEST_F(StartTest, OfThreeHostsOneIsDeadAndOneSilent) {
  Start run(folders);
  int silent = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in place{
      .sin_family = AF_INET, .sin_port = htons(run.realm.connectPort), .sin_addr = {inet_addr("127.0.0.3")}, .sin_zero = {}};
  ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
  listen(silent, 4);  // takes every call and says nothing
  run.realm.onHttp("/api/cs", [&](const WebRequest&) {
    return WebAnswer{
        200, str(R"({"connect_ip":"127.0.0.2","servers":["127.0.0.3","127.0.0.1"],"connect_port":)", run.realm.connectPort, "}")};
  });
  EXPECT_TRUE(run.until([&] { return run.question(); }));
  close(silent);
}

TEST_F(StartTest, TheStoresOwnUpdateGoesFirst) {
  struct Case {
    UpdateStore::Availability found;
    const char* error;
    bool runs;
  };
  for (auto& c : {Case{UpdateStore::Availability::Available, "", true}, Case{UpdateStore::Availability::None, "", false},
                  Case{UpdateStore::Availability::Available, "offline", false}}) {
    Start run(folders);
    auto info = std::make_shared<UpdateStore::Info>();
    info->availability = c.found, info->error = c.error, info->done = true;
    auto screens = std::make_shared<StoreAnswer>();
    bool shown = false;
    the<UpdateStore>() = {[&] { return info; }, [&] { return shown = true, screens; }};
    ASSERT_TRUE(run.until([&] { return shown || run.question(); }));
    EXPECT_EQ(shown, c.runs);
    if (!shown) continue;
    for (int i = 0; i < 20; ++i) run.realm.run(0.05), the<Frame>().run(0.05);
    EXPECT_EQ(run.catalogues(), 0u);
    screens->done = true;  // the player has left them
    EXPECT_TRUE(run.until([&] { return run.question(); }));
  }
}

TEST_F(StartTest, ALinkThatDropsTwiceChangesNothing) {
  Start run(folders);
  count(run.realm);
  int loads = 0, logins = 0;
  Thing listener;
  the<StartEvents>().OnTablesReady.on(&listener, [&] { ++loads; });
  SceneLoader::OnLoadScene().on(&listener, [&](i32 id) { logins += id == 1; });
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
  EXPECT_EQ(std::tuple(fetched, loads, logins), std::tuple(2, 1, 1));
}

TEST_F(StartTest, OnlyTheWorldThatIsEnteredIsOpened) {
  fs::copy(fs::path(kBundles) / "content/world19", folders.offered / "world19");
  Start run(folders);
  count(run.realm);
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  run.question()->Accept();
  ASSERT_TRUE(run.until([&] { return run.atLogin(); }));
  EXPECT_FALSE(AssetManager::HasAssetBundle("world19"));

  the<UserManager>().World = 18;
  the<Scenes>().load("scene-gameplay");
  ASSERT_TRUE(run.until([] { return AssetManager::HasAssetBundle("world19"); }));
  EXPECT_EQ(fetched, 3) << "it was in the cache";
}

TEST_F(StartTest, AnOldProgramIsSentToTheStore) {
  Start run(folders);
  run.realm.on(PacketCodeCSS::UPDATE_BUNDLES,
               [](Peer& p, InPacket&) { p.send(OutPacket(PacketCodeCSS::UPDATE_BUNDLES).AddUInt8(1).AddUInt32(57)); });
  ASSERT_TRUE(run.until([&] { return run.question(); }));
  EXPECT_THAT(run.question()->_contentText->shown(), testing::HasSubstr("57"));
  run.question()->Accept();
  EXPECT_TRUE(run.until([] { return the<Frame>().quitting(); }));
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
