// What can be changed of an account and of a character; and that secrets stay where they belong.
#include <fstream>

#include "character/user_manager.h"
#include "data/defines.h"
#include "data/element_attribute.h"
#include "engine/core/log.h"
#include "engine/platform/credentials.h"
#include "login/channels.h"
#include "net/login_data.h"
#include "net/network_settings.h"
#include "tests/login/scene_fixture.h"
#include "ui/window.h"
#include "ui/world_events.h"

using enum PacketCodeCSS;

namespace {
struct AccountTest : SceneTest {
  using SceneTest::SceneTest;
  void signIn(std::string name, std::string password) {
    load("scene-login");
    fill("loginWindow/usernameInput", std::move(name));
    fill("loginWindow/passwordInput", std::move(password));
    press("loginButton");
    ASSERT_TRUE(until([&] { return !realm.received(SERVER_LIST).empty() && !realm.received(NORMAL_LOGIN).empty(); }));
    settle();
  }
};

TEST_F(AccountTest, ANewPasswordCountsEverywhere) {
  load("scene-login");
  UIWindow& window = named<UIWindow>("account");
  window.Show();
  EXPECT_FALSE(window.IsOpen());  // nobody is signed in
  the<Credentials>().save({{"WPU", "mallow"}, {"DSX", "secret"}});
  signIn("mallow", "secret");
  named<Toggle>("rememberMe").set(true);
  auto& open = named<UIWindow>("account");
  open.Show();
  ASSERT_TRUE(until([&] { return !named<SceneObject>("account/spinner").active(); }));
  struct Case {
    sv first, second;
    i32 refusal;
  };
  for (auto& c : {Case{"new", "", 1384}, {"new", "other", 1385}}) {
    fill("account/inputPassword", std::string(c.first));
    fill("account/inputRePassword", std::string(c.second));
    press("account/passwordButton");
    EXPECT_EQ(dialog(), text(c.refusal));
  }
  EXPECT_TRUE(realm.received(PASSWORD_CHANGE).empty());
  the<Credentials>().save({{"WPU", "mallow"}, {"DSX", "secret"}});
  fill("account/inputRePassword", "new");
  press("account/passwordButton");
  EXPECT_EQ(dialog(), text(200130));
  EXPECT_FALSE(open.IsOpen());
  EXPECT_EQ(account.password, "new");
  EXPECT_EQ(the<LoginData>().Password, "new");
  Thing owner;
  std::optional<Credentials::Entries> saved;
  settle();
  the<Credentials>().load({"DSX"}, &owner, [&](auto& e) { saved = e; });
  ASSERT_TRUE(until([&] { return saved.has_value(); }));
  EXPECT_EQ(saved->at("DSX"), "new");
}

TEST_F(AccountTest, ANewPasswordCountsHoweverLateItIsAccepted) {
  signIn("mallow", "secret");
  named<UIWindow>("account").Show();
  fill("account/inputPassword", "new");
  fill("account/inputRePassword", "new");
  realm.on(PASSWORD_CHANGE, [](Peer&, InPacket&) {});
  press("account/passwordButton");
  load("scene-gameplay");
  for (i32 asked = 0; asked < 2; ++asked) realm.sendAll(OutPacket(PASSWORD_CHANGE).AddBool(true).AddInt32(200130), false);
  settle();
  EXPECT_EQ(the<LoginData>().Password, "new");
}

TEST_F(AccountTest, ANewPasswordIsThatOfItsAccount) {
  realm.state.account("ilse", "other");
  signIn("mallow", "secret");
  named<UIWindow>("account").Show();
  fill("account/inputPassword", "new");
  fill("account/inputRePassword", "new");
  realm.on(PASSWORD_CHANGE, [](Peer&, InPacket&) {});
  press("account/passwordButton");
  signIn("ilse", "other");
  realm.sendAll(OutPacket(PASSWORD_CHANGE).AddBool(true).AddInt32(200130), false);
  settle();
  EXPECT_EQ(the<LoginData>().Password, "other");
}

TEST_F(AccountTest, TheWindowOfAnAccountGoesWithIt) {
  signIn("mallow", "secret");
  auto& window = named<UIWindow>("account");
  window.Show();
  EXPECT_TRUE(window.IsOpen());
  the<AccountEvents>().OnSignedIn.raise(false);
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(AccountTest, AServiceThatIsNoLongerOfferedTakesItsPageAlong) {
  signIn("mallow", "secret");
  auto& window = named<UIWindow>("account");
  window.Show();
  settle();
  named<Toggle>("account/socialTab").set(true);
  window.Hide();
  realm.on(GET_SOCIAL_NETWORKS, [](Peer& p, InPacket&) { p.send(OutPacket(GET_SOCIAL_NETWORKS).AddUInt8(1)); });
  window.Show();
  settle();
  EXPECT_TRUE(named<SceneObject>("account/password").activeInHierarchy());
  EXPECT_FALSE(named<SceneObject>("account/social").active());
  the<AccountEvents>().OnTabs.raise(false);  // another service has signed in
  EXPECT_FALSE(named<SceneObject>("account/password").active());
  EXPECT_FALSE(named<SceneObject>("account/social").active());
}

TEST_F(AccountTest, ALostLinkUnlocksTheForm) {
  signIn("mallow", "secret");
  named<UIWindow>("account").Show();
  named<Toggle>("account/emailTab").set(true);
  realm.on(EMAIL_CHANGE, [](Peer& p, InPacket&) { p.close(); });
  fill("account/inputEmail", " m@b.example");
  fill("account/inputReEmail", " m@b.example");
  setLogLevel(Log(int(Log::Error) + 1));
  press("account/emailButton");
  EXPECT_FALSE(named<Button>("account/emailButton").interactable);
  EXPECT_TRUE(until([&] { return named<Button>("account/emailButton").interactable; }));
  setLogLevel(Log::Warning);
  EXPECT_EQ(InPacket(0, realm.received(EMAIL_CHANGE).at(0)).GetString(), "m@b.example");
}

TEST_F(AccountTest, AFailedDeletionIsTold) {
  the<NetworkSettings>().accountService = realm.httpAddress("");
  std::vector<WebRequest> requests;
  i32 status = 500;
  realm.onHttp("/delete-account", [&](const WebRequest& r) { return requests.push_back(r), WebAnswer{status, ""}; });
  the<LoginData>().IsAppleTest = true;
  signIn("mallow", "secret");
  the<LoginData>().SocialMetadata = "a+b&c";
  UIWindow& window = named<UIWindow>("account");
  window.Show();
  frames(1, 0.05);
  pressLabelled(1457);
  window.Hide();
  frames(2);
  EXPECT_FALSE(scene()->inside<UIPopUp>()) << "its Yes would be about whoever signs in next";
  window.Show();
  frames(1, 0.05);
  pressLabelled(1457);
  EXPECT_NE(dialog().find(the<NetworkSettings>().supportPage), std::string::npos);
  EXPECT_EQ(dialog(), "The request could not be sent. Please try again.");
  ASSERT_EQ(requests.size(), 1u);
  EXPECT_EQ(requests[0].query["b"], "a+b&c");
  EXPECT_EQ(requests[0].query["a"], str(account.id));
}

TEST_F(AccountTest, NamesAndOwnersChangeInTheWorld) {
  connectGame();
  ASSERT_TRUE(until([&] { return !realm.received(PacketCode::LOGIN).empty(); }));
  the<GameDefines>().NameLenghtMin = 3, the<GameDefines>().NameLenghtMax = 10;
  the<UserManager>().ID = account.characters[0].id;
  load("scene-gameplay");
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
  settle();

  kCharacterNameDisplay->RaiseEvent();
  struct Case {
    sv first, second;
    i32 refusal;
  };
  for (auto& c : {Case{"ab", "ab", 85}, {"Sorrel", "Sorrex", 1244}}) {
    fill("change-name/nameInput", std::string(c.first));
    fill("change-name/nameConfirmInput", std::string(c.second));
    press("change-name/change");
    EXPECT_EQ(dialog(), text(c.refusal));
  }
  realm.state.account("other", "x")->characters[0].name = "Taken";
  for (auto* field : {"change-name/nameInput", "change-name/nameConfirmInput"}) fill(field, "Taken");
  press("change-name/change");
  EXPECT_EQ(dialog(), text(1433));
  EXPECT_EQ(dialog(), text(1248));
  for (auto* field : {"change-name/nameInput", "change-name/nameConfirmInput"}) fill(field, "Sorrel");
  press("change-name/change");
  EXPECT_EQ(dialog(false), text(1433));
  press("change-name/change");
  EXPECT_EQ(dialog(), text(1433));
  EXPECT_EQ(dialog(), text(1245));
  EXPECT_EQ(the<UserManager>().Name, "Sorrel");
  EXPECT_EQ(realm.received(PacketCode::CHANGE_NAME).size(), 2u);

  kCharacterTransferDisplay->RaiseEvent();
  EXPECT_EQ(dialog(), text(1513));
  the<WorldEvents>().OnSafeZone.raise(true, 0);
  for (auto [typed, sent] : {std::pair{"0", 0u}, {"4294967296", 0u}, {"x7", 0u}, {"999", 1u}, {"1", 2u}}) {
    SCOPED_TRACE(typed);
    kCharacterTransferDisplay->RaiseEvent();
    fill("character-transfer/account", typed);
    pressLabelled(200115);
    settle();
    if (sent > realm.received(PacketCode::CHARACTER_TRANSFER).size()) EXPECT_EQ(dialog(), text(1533));
    if (sent == 1) EXPECT_EQ(dialog(), text(1584));
    settle();
    EXPECT_EQ(realm.received(PacketCode::CHARACTER_TRANSFER).size(), sent);
  }
  EXPECT_FALSE(the<ElementMarks>().Find(0) || the<ElementMarks>().Find(6));
  for (i32 element = 1; element <= 5; ++element) {
    Sprite* mark = the<ElementMarks>().Find(element);
    ASSERT_TRUE(mark && mark->texture);
    EXPECT_LT(mark->texture->width, 256) << "names show all of it";
  }
}

struct Folders {
  TemporaryFolder all;
};
struct SecretTest : Folders, AccountTest {
  SecretTest()
      : AccountTest(Environment{
            .configFolder = all.path / "config", .dataFolder = all.path / "data", .cacheFolder = all.path / "cache"}) {}
};
TEST_F(SecretTest, NeitherFilesNorLinesHoldThem) {
  std::string lines;
  auto before = setLogSink([&](Log, sv line) { lines += line; });
  setLogLevel(Log::Info);
  account.password = "marked-password";
  signIn("mallow", "marked-password");
  std::string token = account.token;
  ASSERT_FALSE(token.empty());
  setLogLevel(Log::Warning);
  setLogSink(before);
  for (auto& secret : {std::string("marked-password"), token}) {
    EXPECT_EQ(lines.find(secret), lines.npos);
    for (auto& e : std::filesystem::recursive_directory_iterator(all.path)) {
      if (!e.is_regular_file()) continue;
      std::ifstream in(e.path(), std::ios::binary);
      std::string text((std::istreambuf_iterator<char>(in)), {});
      EXPECT_EQ(text.find(secret), text.npos) << e.path();
    }
    for (auto& report : realm.exceptions) EXPECT_EQ(report.find(secret), report.npos);
  }
}
}  // namespace
