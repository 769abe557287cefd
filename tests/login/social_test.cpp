// Out to the login page in the browser and back by a link; what links may do, and what they may not.
#include <gmock/gmock.h>

#include "assets/scene_loader.h"
#include "engine/core/encode.h"
#include "engine/platform/app_links.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "login/windows/login_handler.h"
#include "net/login_data.h"
#include "net/network_settings.h"
#include "net/server_data.h"
#include "tests/login/scene_fixture.h"

using enum PacketCodeCSS;

namespace {
struct SocialTest : SceneTest {
  std::vector<std::string> opened;
  std::vector<std::string> linked;  // to the account that is signed in
  Thing listener;

  void SetUp() override {
    the<NetworkSettings>().accountService = realm.httpAddress("");
    the<UrlOpener>().open = [this](const std::string& address) { return opened.push_back(address), true; };
    object()->add<DeepLinks>();
    the<FakeBrowser>().OnCompleteLoginAction.on(&listener, [this](LoginDataType type, const SocialData& data, bool accMgr) {
      if (accMgr) linked.push_back(str(int(type), data.id));
    });
    load("scene-login");
  }
  // What the browser does: reads the page and follows the first link of that person.
  std::string linkFor(sv person) {
    auto page = the<Http>().get({.address = opened.at(opened.size() - 1)});
    EXPECT_TRUE(until([&] { return page->done; }));
    std::string text(page->text());
    size_t end = text.find(str("\">", person)), begin = text.rfind("vrmkz:", end);
    std::string link = text.substr(begin, end - begin);
    for (size_t at; (at = link.find("&amp;")) != link.npos;) link.replace(at, 5, "&");
    return link;
  }
  void follow(const std::string& link) {
    the<AppLinks>().deliver(link);
    settle();
  }
  LoginHandler::State state() { return part<LoginHandler>().GetState(); }
};

TEST_F(SocialTest, ANewPersonCompletesTheAccountAndSignsIn) {
  part<LoginHandler>().OnClickLoginGoogle();
  follow(linkFor("maren"));
  ASSERT_TRUE(until([&] { return state() == LoginHandler::REGISTERUPDATE; }));
  EXPECT_EQ(named<InputField>("registerLegacy/emailInput").text, "maren@example.org");
  fill("registerLegacy/accountInput", "maren");
  fill("registerLegacy/passwordInput", "p");
  fill("registerLegacy/repasswordInput", "p");
  press("registerLegacy/confirmButton");
  ASSERT_TRUE(until([&] { return state() == LoginHandler::SELECT_SERVER; }));

  load("scene-login");  // and next time it is known
  part<LoginHandler>().OnClickLoginGoogle();
  follow(linkFor("maren"));
  ASSERT_TRUE(until([&] { return state() == LoginHandler::SELECT_SERVER; }));
  EXPECT_TRUE(the<LoginData>().IsSocial);
  EXPECT_EQ(the<LoginData>().SocialProvider, 1);
}

TEST_F(SocialTest, ALinkThatDiedMeanwhileSendsNobodyBackToTheBrowser) {
  realm.on(SOCIAL_LOGIN, [this, answer = realm.handler(SOCIAL_LOGIN)](Peer& p, InPacket&) {
    realm.on(SOCIAL_LOGIN, answer);
    p.close();
  });
  part<LoginHandler>().OnClickLoginGoogle();
  setLogLevel(Log(int(Log::Error) + 1));
  follow(linkFor("maren"));
  EXPECT_TRUE(until([&] { return state() == LoginHandler::REGISTERUPDATE; }));
  setLogLevel(Log::Warning);
}

TEST_F(SocialTest, WhoComesBackWithoutAConnectionReadsOfIt) {
  part<LoginHandler>().OnClickLoginGoogle();
  realm.on(SOCIAL_LOGIN, [](Peer&, InPacket&) {});
  follow(linkFor("maren"));
  pass(30);  // nobody knows before that the link is dead
  realm.greetConnect = [](Peer& p) { p.close(); };
  setLogLevel(Log(int(Log::Error) + 1));
  for (auto& peer : std::vector(realm.peers)) peer->close();
  settle();
  pass(11);
  EXPECT_EQ(named<Text>("wait/text").shown(), text(204201));
  setLogLevel(Log::Warning);
}

TEST_F(SocialTest, WhoComesBackOnTheWayToAServerGoesThereWithTheLastAccount) {
  realm.state.account("tobbin", "p")->services.emplace_back(1, "tobbin-google");
  realm.on(PacketCode::LOGIN,
           [](Peer& p, InPacket&) { p.after(5, [](Peer& late) { late.send(OutPacket(PacketCode::LOGIN).AddUInt8(0)); }); });
  part<LoginHandler>().OnClickLoginGoogle();
  const std::string link = linkFor("tobbin");
  fill("loginWindow/usernameInput", "mallow");
  fill("loginWindow/passwordInput", "secret");
  press("loginButton");
  ASSERT_TRUE(until([&] { return state() == LoginHandler::SELECT_SERVER; }));
  ServerData::SelectServer(1);
  part<UIServerList>().OnConnect.raise();
  settle();
  ASSERT_EQ(state(), LoginHandler::CONNECT_TO_SERVER);
  follow(link);
  pass(6);
  EXPECT_TRUE(SceneLoader::IsLogin()) << "as " << the<LoginData>().AccountID;
  EXPECT_EQ(state(), LoginHandler::PLAY_NOW);
}

TEST_F(SocialTest, AnOldAccountGetsANameOfItsOwn) {
  auto& old = *realm.state.account("old", "");
  old.mail = "old@example.org";
  old.services.emplace_back(1, "maren-google");
  part<LoginHandler>().OnClickLoginGoogle();
  follow(linkFor("maren"));
  ASSERT_TRUE(until([&] { return state() == LoginHandler::REGISTERUPDATE; }));
  EXPECT_EQ(named<InputField>("registerLegacy/emailInput").text, old.mail);
  for (auto name : {"mallow", "maren"}) {  // the first one is taken
    fill("registerLegacy/accountInput", name);
    fill("registerLegacy/passwordInput", "p");
    fill("registerLegacy/repasswordInput", "p");
    press("registerLegacy/confirmButton");
    if (name != sv("mallow")) break;
    press("wait/button");  // the answer still comes
    EXPECT_EQ(dialog(), text(200132));
  }
  ASSERT_TRUE(until([&] { return state() == LoginHandler::SELECT_SERVER; }));
  EXPECT_EQ(old.name, "maren");
  EXPECT_EQ(the<LoginData>().AccountID, old.id);
}

TEST_F(SocialTest, OnlyAnAnswerLinksAnAccount) {
  the<LoginData>().AccountID = 7;
  LoginSocialHandler::AppleLogin(true);
  std::string answer = linkFor("maren"), foreign = answer;
  setLogLevel(Log::Error);
  LoginSocialHandler::GoogleLogin(false);  // another page since
  follow(answer);
  EXPECT_TRUE(linked.empty());
  EXPECT_EQ(the<LoginData>().SocialMetadata, "");

  LoginSocialHandler::AppleLogin(true);
  foreign.replace(foreign.find("provider=apple"), 14, "provider=google");
  follow(foreign);
  EXPECT_TRUE(linked.empty());
  the<LoginData>().AccountID = 8;  // somebody else has signed in
  follow(answer);
  EXPECT_TRUE(linked.empty());
  the<LoginData>().AccountID = 7;
  follow(answer);
  follow(answer);
  EXPECT_EQ(linked, std::vector<std::string>{"3maren-apple"});
  setLogLevel(Log::Warning);
  EXPECT_TRUE(realm.received(SOCIAL_LOGIN).empty());

  the<LoginData>().IsAppleTest = true;  // the page lets the player choose
  LoginSocialHandler::AppleLogin(true);
  EXPECT_EQ(queryOf(opened.back()).count("s"), 0u);
  follow(foreign);
  EXPECT_EQ(linked.size(), 2u);
}

TEST_F(SocialTest, NobodyIsSignedInByALinkFromElsewhere) {
  part<LoginHandler>().OnClickLoginGoogle();
  std::string link = linkFor("maren"), other = link;
  other.replace(other.find("provider=google"), 15, "provider=apple");
  setLogLevel(Log::Error);
  follow(other);
  EXPECT_EQ(state(), LoginHandler::LOGIN);
  follow(link);
  ASSERT_TRUE(until([&] { return state() == LoginHandler::REGISTERUPDATE; }));
  load("scene-login");
  follow(link);  // once more
  EXPECT_EQ(state(), LoginHandler::LOGIN);
  setLogLevel(Log::Warning);

  for (bool yes : {false, true}) {  // the program has just been started by it
    the<SceneState>().CurrentScene = SceneLoader::kUpdate;
    follow(link);
    load("scene-login");
    frames(2, 0.1);
    EXPECT_THAT(dialog(yes), testing::HasSubstr("maren@example.org"));
    EXPECT_EQ(until([&] { return state() == LoginHandler::REGISTERUPDATE || !yes; }), true);
    EXPECT_EQ(state(), yes ? LoginHandler::REGISTERUPDATE : LoginHandler::LOGIN);
  }

  setLogLevel(Log::Error);
  for (std::string opened : {str(std::time(nullptr) - 601), str(std::time(nullptr) + 60), std::string()}) {
    the<Preferences>().set(FakeBrowser::kOpenedAt, opened);  // nobody waits for it: a stranger may have sent it
    the<SceneState>().CurrentScene = SceneLoader::kUpdate;
    follow(link);
    load("scene-login");
    frames(2, 0.1);
    EXPECT_FALSE(UIPopUpManager::IsOpen()) << opened;
  }
  setLogLevel(Log::Warning);
}

TEST_F(SocialTest, OtherLinksAreReportedAndBrokenOnesDropped) {
  follow("vrmkz://shop?coupon=a b");
  ASSERT_EQ(realm.received(DEEPLINK_METRICS_LOGIN).size(), 1u);
  EXPECT_EQ(InPacket(0, realm.received(DEEPLINK_METRICS_LOGIN)[0]).GetString(), "vrmkz://shop?coupon=a b");
  ASSERT_TRUE(until([&] { return the<LoginData>().MetricResult.has_value(); }));
  EXPECT_TRUE(the<LoginData>().MetricResult->status);

  setLogLevel(Log(int(Log::Error) + 1));
  std::string callback = base64(R"({"id":"secret-identity","email":"x"})");
  follow(str("vrmkz://login?callback=", callback, "&status=1&provider=google&accMgr=False"));  // no "error"
  follow("vrmkz://login?callback=$$secret&error=&status=1&provider=google&accMgr=False");
  EXPECT_EQ(takeFaults().size(), 2u);
  setLogLevel(Log::Warning);
  for (auto& report : realm.exceptions) EXPECT_EQ(report.find("secret"), report.npos) << report;
  EXPECT_EQ(realm.exceptions.size(), 2u);
  follow(str("vrmkz://login?callback=", callback, "&error=&status=0&provider=google&accMgr=False"));
  EXPECT_TRUE(realm.received(SOCIAL_LOGIN).empty());
}

TEST(FakeBrowser, DecodesWhatBrowsersMakeOfBase64) {
  std::string text = "{\"id\":\">>>??~\"}", code = base64(text);
  ASSERT_NE(code.find('+'), code.npos);
  std::string blanks = code, bare = code.substr(0, code.find('='));
  std::replace(blanks.begin(), blanks.end(), '+', ' ');
  for (auto& variant : {code, blanks, bare, bare + "#_=_", bare + "_"})
    EXPECT_EQ(FakeBrowser::DecodeBase(variant), text) << variant;
  EXPECT_THROW(FakeBrowser::DecodeBase("!"), std::runtime_error);
}

TEST(AppLinks, GoToTheProgramThatRuns) {
  TemporaryFolder folder;
  Client first({.dataFolder = folder.path});
  std::vector<std::string> got;
  Thing listener;
  the<AppLinks>().listen();
  {
    Client second({.dataFolder = folder.path});
    EXPECT_TRUE(the<AppLinks>().handOver("vrmkz://a"));
    EXPECT_TRUE(the<AppLinks>().handOver("file:///etc/passwd"));
    the<AppLinks>().listen();  // leaves the first one alone
  }
  setLogLevel(Log::Error);
  for (int i = 0; i < 3; ++i) the<Frame>().run(0.01);
  the<AppLinks>().on(&listener, [&](const std::string& link) { got.push_back(link); });
  the<Frame>().run(0.01);
  setLogLevel(Log::Warning);
  EXPECT_EQ(got, std::vector<std::string>{"vrmkz://a"});
}
}  // namespace
