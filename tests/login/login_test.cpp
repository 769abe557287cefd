// From the login form to a connection with a game server.
#include "assets/data_storage.h"
#include "assets/scene_loader.h"
#include "engine/platform/credentials.h"
#include "engine/platform/input.h"
#include "login/windows/login_handler.h"
#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/server_data.h"
#include "tests/login/scene_fixture.h"

using enum PacketCodeCSS;

namespace {
struct LoginTest : SceneTest {
  using SceneTest::SceneTest;
  void SetUp() override { load("scene-login"); }
  LoginHandler& login() { return part<LoginHandler>(); }
  bool reaches(LoginHandler::State s) {
    return until([&] { return login().GetState() == s; });
  }
  void signIn(std::string name, std::string password) {
    fill("loginWindow/usernameInput", std::move(name));
    fill("loginWindow/passwordInput", std::move(password));
    press("loginButton");
  }
  void create(std::string name) {
    pressLabelled(40);
    fill("register/accountInput", std::move(name));
    fill("register/emailInput", "l@b.example");
    fill("register/passwordInput", "new");
    fill("register/repasswordInput", "new");
    press("register/confirmButton");
    settle();
  }
  void chooseServer(u32 id) {
    for (auto* row : the<Scenes>().all<UIServer>())
      if (row->ID() == id) row->_toggle->set(true);
    press("serverList/selectButton");
  }
  void answerLate(std::initializer_list<PacketCodeCSS> codes) {  // by a second
    for (auto code : codes)
      realm.on(code, [answer = realm.handler(code)](Peer& p, InPacket& in) {
        p.after(1, [answer, sent = in.Payload()](Peer& late) {
          InPacket request(0, sent);
          answer(late, request);
        });
      });
  }
  size_t gameLogins() { return realm.received(PacketCode::LOGIN).size(); }
  void cut(bool game) {
    for (auto& p : std::vector(realm.peers))
      if (p->game == game) p->close();
  }
};

TEST_F(LoginTest, WrongThenRightPassword) {
  EXPECT_FALSE(named<Button>("loginButton").interactable);
  signIn("mallow", "wrong");
  EXPECT_EQ(login().GetState(), LoginHandler::WAITING);
  login().OnClickLogin();  // once is enough
  EXPECT_EQ(dialog(), text(34));
  EXPECT_EQ(realm.received(NORMAL_LOGIN).size(), 1u);
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  EXPECT_EQ(named<InputField>("loginWindow/passwordInput").text, "");
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_FALSE(named<Button>("serverList/selectButton").interactable);
  chooseServer(1);
  ASSERT_TRUE(until([&] { return gameLogins() == 1; }));
  EXPECT_EQ(the<ServerData>().StoredServer.id, 1u);
}

TEST_F(LoginTest, ADoubleClickConnectsOnce) {  // to a server that takes its time
  realm.greetGame = [greet = realm.greetGame](Peer& p) { p.after(1, greet); };
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  chooseServer(1);
  settle();
  press("serverList/selectButton");
  settle();
  EXPECT_FALSE(UIPopUpManager::IsOpen());
  pass(1);
  EXPECT_TRUE(until([&] { return gameLogins() == 1; }));
}

TEST_F(LoginTest, TheKeyboardIsEnough) {
  auto press = [&](Key k) {
    the<Input>().setKey(k, true);
    frames(1);
    the<Input>().setKey(k, false);
    the<Input>().endFrame();
  };
  auto &name = named<InputField>("loginWindow/usernameInput"), &password = named<InputField>("loginWindow/passwordInput");
  name.focus();
  frames(1);
  press(Key::Return);  // nothing to send yet
  press(Key::Tab);
  EXPECT_TRUE(password.isFocused());
  press(Key::Tab);
  EXPECT_TRUE(name.isFocused());
  name.set("mallow");
  password.set("wrong");
  press(Key::Return);
  ASSERT_TRUE(until([&] { return UIPopUpManager::IsOpen(); }));
  password.set("secret");
  press(Key::Return);  // answers the dialog, and only that
  settle();
  EXPECT_FALSE(UIPopUpManager::IsOpen());
  EXPECT_EQ(realm.received(NORMAL_LOGIN).size(), 1u);
}

TEST_F(LoginTest, AServerWithTwoMirrors) {
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  for (bool again : {false, true}) {
    chooseServer(3);
    settle();
    EXPECT_EQ(gameLogins(), 0u);
    if (again) break;
    part<UIServerList>().OnClickClose();
    EXPECT_FALSE(named<UIWindow>("mirrorWindow").IsOpen());
    login().OnClickSelectServerManually();
  }
  ASSERT_TRUE(named<Button>("mirrorWindow/selectButton").interactable);
  press("mirrorWindow/selectButton");  // the first one
  ASSERT_TRUE(until([&] { return gameLogins() == 1; }));
  EXPECT_EQ(the<ServerData>().StoredServer.mirror_id, 1u);
  ASSERT_EQ(realm.peers.size(), 2u);
  EXPECT_EQ(realm.peers.back()->port, realm.state.groups[0].channels[2].mirrorPorts[0]);
}

TEST_F(LoginTest, AnotherGroupBeginsWithoutAChoice) {
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  for (auto* row : the<Scenes>().all<UIServer>()) row->_toggle->set(true);
  for (auto* group : the<Scenes>().all<UIServerGroup>())
    if (group->ID() == 2) group->_toggle->set(true);
  auto rows = the<Scenes>().all<UIServer>();
  ASSERT_EQ(rows.size(), 2u);
  for (auto* row : rows) EXPECT_FALSE(row->_toggle->isOn);
  EXPECT_FALSE(named<Button>("serverList/selectButton").interactable);
  cut(false);  // the account's link is not needed any more
  settle();
  chooseServer(12);
  ASSERT_TRUE(until([&] { return gameLogins() == 1; }));
  EXPECT_TRUE(the<LoginData>().isServerRush);
}

TEST_F(LoginTest, TheServerOfTheLastTimeIsOffered) {
  DataStorage::Save(DataStorageKey::StoredServer, StoredServerId{2, 0}, true);
  for (bool listed : {true, false}) {
    SCOPED_TRACE(listed);
    if (!listed) realm.state.groups[0].channels.erase(realm.state.groups[0].channels.begin() + 1);
    load("scene-login");
    auto& eye = *named<SceneObject>("loginWindow/passwordInput").inside<Toggle>();
    eye.set(true);
    signIn("mallow", "secret");
    ASSERT_TRUE(reaches(listed ? LoginHandler::PLAY_NOW : LoginHandler::SELECT_SERVER));
    if (!listed) continue;
    EXPECT_EQ(named<Text>("storedServer").shown(), "Reedfolk - 2 Thornwater");
    fill("register/emailInput", "mallow@thornwater.example");
    pressLabelled(200112);  // and go on with another account
    settle();
    for (sv field : {"loginWindow/usernameInput", "loginWindow/passwordInput", "register/emailInput"})
      EXPECT_EQ(named<InputField>(field).text, "") << field;
    EXPECT_FALSE(eye.isOn) << "a remembered password would be there to be read";
    signIn("mallow", "secret");
    ASSERT_TRUE(reaches(LoginHandler::PLAY_NOW));
    press("playButton");
    ASSERT_TRUE(until([&] { return SceneLoader::IsCharacterSelect(); }));
  }
}

TEST_F(LoginTest, WhatIsOfferedIsWhereOneGets) {
  the<ServerData>().StoredServer = {1, 0};
  DataStorage::Save(DataStorageKey::StoredServer, the<ServerData>().StoredServer, true);
  load("scene-login");
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::PLAY_NOW));
  const std::string offered = login()._storedServer->text;
  login().OnClickSelectServerManually();
  settle();
  chooseServer(3);
  settle();
  named<UIWindow>("mirrorWindow").Hide();
  login().OnClickGoToPlayNow();
  settle();
  EXPECT_EQ(login()._storedServer->text, offered);
  login().HandleClickPlayNow();
  ASSERT_TRUE(until([&] { return gameLogins() == 1; }));
  EXPECT_EQ(the<ServerData>().StoredServer.id, 1u) << "offered was: " << offered;
}

TEST_F(LoginTest, RememberMeKeepsWhatTheServerSaid) {
  auto saved = [&] {
    Thing owner;
    std::optional<Credentials::Entries> found;
    the<Credentials>().load({LoginData::AccountKey, LoginData::PasswordKey}, &owner, [&](auto& e) { found = e; });
    until([&] { return found.has_value(); });
    return *found;
  };
  named<Toggle>("rememberMe").set(true);
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(saved(), (Credentials::Entries{{"WPU", "mallow"}, {"DSX", "secret"}}));
  load("scene-login");
  ASSERT_TRUE(until([&] { return named<InputField>("loginWindow/usernameInput").text == "mallow"; }));
  EXPECT_EQ(named<InputField>("loginWindow/passwordInput").text, "secret");
  EXPECT_TRUE(named<Toggle>("rememberMe").isOn);
  named<Toggle>("rememberMe").set(false);
  press("loginButton");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(saved(), Credentials::Entries());
}

TEST_F(LoginTest, ARememberedPasswordIsThereForTheNextTry) {
  the<Credentials>().save({{LoginData::AccountKey, "mallow"}, {LoginData::PasswordKey, "secret"}});
  DataStorage::Save(DataStorageKey::StoredServer, StoredServerId{1, 0}, true);
  load("scene-login");
  ASSERT_TRUE(until([&] { return named<Button>("loginButton").interactable; }));
  press("loginButton");
  ASSERT_TRUE(reaches(LoginHandler::PLAY_NOW));
  realm.on(PacketCode::LOGIN, [](Peer& p, InPacket&) { p.send(OutPacket(PacketCode::LOGIN).AddUInt8(2)); });
  press("playButton");
  EXPECT_EQ(dialog(), text(37));  // already in the game: once more in a moment
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  EXPECT_TRUE(until([&] { return named<Button>("loginButton").interactable; }));
}

TEST_F(LoginTest, ALostLinkLeavesAWayOn) {
  setLogLevel(Log(int(Log::Error) + 1));
  signIn("mallow", "secret");
  cut(false);
  EXPECT_EQ(dialog(), text(1214));
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);

  realm.on(SERVER_LIST, [](Peer& p, InPacket&) { p.close(); });
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::LOAD_SERVERS));
  ASSERT_TRUE(reaches(LoginHandler::LOGIN));
  EXPECT_EQ(dialog(), text(1214));

  addConnectServer(realm);
  fill("loginWindow/passwordInput", "secret");
  press("loginButton");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  realm.on(PacketCode::CONNECT_SUCCESS, [](Peer& p, InPacket&) { p.close(); });
  chooseServer(1);
  EXPECT_EQ(dialog(), text(1214));
  EXPECT_EQ(login().GetState(), LoginHandler::SELECT_SERVER);
  realm.on(PacketCode::CONNECT_SUCCESS, [](Peer& p, InPacket&) { p.send(OutPacket(PacketCode::CONNECT_SUCCESS).AddUInt8(3)); });
  chooseServer(1);
  EXPECT_EQ(dialog(), text(35));
  addGameServer(realm);
  chooseServer(1);
  ASSERT_TRUE(until([&] { return gameLogins() == 1; }));
  setLogLevel(Log::Warning);
}

TEST_F(LoginTest, WhoSignsInHearsThatNobodyAnswers) {
  setLogLevel(Log(int(Log::Error) + 1));
  NetworkManagerCSS::ReceivedData(R"({"connect_ip":"127.0.0.1","connect_port":9})");  // nobody is there
  cut(false);
  settle();
  signIn("mallow", "secret");
  for (int i = 0; i < 11; ++i) pass(1);
  EXPECT_EQ(named<Text>("wait/text").shown(), text(204201));
  NetworkManagerCSS::ReceivedData(str(R"({"connect_ip":"127.0.0.1","connect_port":)", realm.connectPort, "}"));
  for (int i = 0; i < 11; ++i) pass(1);
  EXPECT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  setLogLevel(Log::Warning);
}

TEST_F(LoginTest, AGameServerMayRefuse) {
  signIn("mallow", "secret");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  u8 result = 1;
  realm.on(PacketCode::LOGIN, [&](Peer& p, InPacket&) { p.send(OutPacket(PacketCode::LOGIN).AddUInt8(result)); });
  for (i32 reason : {36, 37, 38, 38, 2816}) {
    SCOPED_TRACE(result);
    chooseServer(1);
    EXPECT_EQ(dialog(), text(reason));
    EXPECT_EQ(login().GetState(), LoginHandler::SELECT_SERVER);
    ++result;
  }
  chooseServer(1);
  EXPECT_EQ(login().GetState(), LoginHandler::CONNECT_TO_SERVER);
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));  // without a word
  EXPECT_FALSE(UIPopUpManager::IsOpen());

  result = 1;
  named<UIServerList>("serverList").OnClickClose();
  press("playButton");
  EXPECT_EQ(dialog(), text(36));
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
}

TEST_F(LoginTest, SomeLoginsComeWithAWarning) {
  realm.on(NORMAL_LOGIN, [](Peer& p, InPacket&) {
    OutPacket answer(NORMAL_LOGIN);
    p.send(answer.AddUInt8(0).AddUInt32(1).AddString("data").AddBool(false).AddString("t").AddString("a").AddString("b"));
  });
  signIn("mallow", "secret");
  press("wait/button");  // the answer still comes
  EXPECT_EQ(dialog(), text(1474));
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));

  load("scene-login");
  realm.forget();
  signIn("mallow", "secret");
  EXPECT_EQ(dialog(false), text(1474));
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  EXPECT_TRUE(realm.received(SERVER_LIST).empty());
  press("loginButton");
  ASSERT_TRUE(until([&] { return scene()->inside<UIPopUp>(); }));
  auto& question = *scene()->inside<UIPopUp>();
  cut(false);
  ASSERT_TRUE(reaches(LoginHandler::LOGIN));
  frames(1);
  EXPECT_FALSE(question.isRunning()) << "nobody is signed in any more";
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  EXPECT_EQ(dialog(), text(1214));
  press("loginButton");
  EXPECT_EQ(dialog(), text(1474));
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
}

TEST_F(LoginTest, AListThatComesAfterItsWindowWasClosedIsShown) {
  auto list = realm.handler(SERVER_LIST);
  Peer* asked = nullptr;
  realm.on(SERVER_LIST, [&](Peer& p, InPacket&) { asked = &p; });
  signIn("mallow", "secret");
  ASSERT_TRUE(until([&] { return asked; }));
  part<UIServerList>().OnClickClose();
  EXPECT_EQ(login().GetState(), LoginHandler::PLAY_NOW);
  cut(false);  // and it will not come
  ASSERT_TRUE(reaches(LoginHandler::LOGIN));
  EXPECT_EQ(dialog(), text(1214));

  asked = nullptr;
  signIn("mallow", "secret");
  ASSERT_TRUE(until([&] { return asked; }));
  part<UIServerList>().OnClickClose();
  InPacket request(0, {});
  list(*asked, request);
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
}

TEST_F(LoginTest, WithoutServersTheFormComesBack) {
  realm.state.groups.clear();
  signIn("mallow", "secret");
  EXPECT_EQ(dialog(), text(46));
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
}

TEST_F(LoginTest, ACancelledListStaysAway) {
  DataStorage::Save(DataStorageKey::StoredServer, StoredServerId{2, 0}, true);
  load("scene-login");
  Peer* asked = nullptr;
  realm.on(SERVER_LIST, [&](Peer& p, InPacket&) { asked = &p; });
  signIn("mallow", "secret");
  ASSERT_TRUE(until([&] { return asked; }));
  press("wait/button");
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  addConnectServer(realm);
  OutPacket(SERVER_LIST).SendCSS();
  settle();
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);  // nobody is signed in any more
}

TEST_F(LoginTest, AForgottenPassword) {
  press("loginWindow/forgotten");
  auto send = [&](sv name, sv password, sv again) {
    fill("recoverAccountInput", std::string(name));
    fill("recoverPasswordInput", std::string(password));
    fill("recoverValidPasswordInput", std::string(again));
    press("passRecoveryConfirmButton");
  };
  send("mallow", " ", "new");
  EXPECT_EQ(dialog(), text(1384));
  send("mallow", "new", "old");
  EXPECT_EQ(dialog(), text(1385));
  EXPECT_TRUE(realm.received(PASSWORD_RECOVERY).empty());
  send("nobody", "new", "new");
  EXPECT_EQ(dialog(), text(200133));
  EXPECT_EQ(login().GetState(), LoginHandler::RECOVER);

  realm.on(PASSWORD_RECOVERY, [](Peer& p, InPacket&) { p.close(); });
  setLogLevel(Log(int(Log::Error) + 1));
  send("mallow", "new", "new");
  EXPECT_FALSE(named<Button>("passRecoveryConfirmButton").interactable);
  ASSERT_TRUE(until([&] { return named<Button>("passRecoveryConfirmButton").interactable; }));
  setLogLevel(Log::Warning);
  addAccounts(realm);
  send("mallow", "new", "new");
  EXPECT_EQ(dialog(), text(200130));
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  EXPECT_EQ(account.password, "new");

  press("loginWindow/forgotten");  // and a slow answer, while the player remembers it after all
  EXPECT_EQ(named<InputField>("recoverPasswordInput").text, "") << "is nobody else's business";
  realm.on(PASSWORD_RECOVERY, [](Peer&, InPacket&) {});
  send("mallow", "newer", "newer");
  press("recoverPassCanvas/close");
  signIn("mallow", "new");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  for (auto& p : realm.peers)
    if (!p->game) p->send(OutPacket(PASSWORD_RECOVERY).AddUInt8(0).AddInt32(200130));
  EXPECT_EQ(dialog(), text(200130));
  EXPECT_EQ(login().GetState(), LoginHandler::SELECT_SERVER);
}

TEST_F(LoginTest, ALateReplyCountsAfterACancel) {
  signIn("mallow", "secret");
  press("wait/button");
  EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(the<LoginData>().JWT, account.token);
}

TEST_F(LoginTest, ALateReplyLetsNobodyInWithAnotherAccount) {
  answerLate({NORMAL_LOGIN, NORMAL_REGISTER});
  for (bool isNew : {false, true}) {
    isNew ? create("lysander") : signIn("mallow", "secret");
    press("wait/button");
    signIn("nobody", "secret");
    settle();
    pass(1);
    EXPECT_EQ(dialog(), text(200133));
    EXPECT_EQ(login().GetState(), LoginHandler::LOGIN);
  }
}

TEST_F(LoginTest, WhoSendsANewAccountTwiceIsSignedIn) {  // though its name is taken by then
  DataStorage::Save(DataStorageKey::StoredServer, StoredServerId{1, 0}, true);
  load("scene-login");
  answerLate({NORMAL_REGISTER});
  create("lysander");
  press("wait/button");
  create("lysander");
  pass(1);
  EXPECT_EQ(dialog(), text(200132));
  EXPECT_TRUE(reaches(LoginHandler::PLAY_NOW));
}

TEST_F(LoginTest, ANewAccountNeedsThePicture) {
  realm.state.account("taken", "x");
  the<LoginData>().UseAccountRegisterCaptcha = true;
  load("scene-login");
  pressLabelled(40);
  auto enter = [&](sv account, sv mail, sv password, sv again) {
    fill("register/accountInput", std::string(account));
    fill("register/emailInput", std::string(mail));
    fill("register/passwordInput", std::string(password));
    fill("register/repasswordInput", std::string(again));
    press("register/confirmButton");
  };
  struct Case {
    sv account, mail, password, again;
    i32 refusal;
  };
  for (auto& c : {Case{"", "a@b.example", "p", "p", 1384},
                  {"taken", "a@b.example", "p", "q", 1385},
                  {"taken", "a@b.example.", "p", "p", 2439}}) {
    enter(c.account, c.mail, c.password, c.again);
    EXPECT_EQ(dialog(), text(c.refusal));
  }
  auto type = [&](bool right) {
    Peer* peer = nullptr;
    EXPECT_TRUE(until([&] {
      for (auto& p : realm.peers)
        if (!p->captcha.empty()) peer = p.get();
      return peer && !named<SceneObject>("captcha/spinner").active();
    }));
    for (char c : right ? peer->captcha : "0000")
      for (auto* key : named<SceneObject>("captcha/content").children())
        if (key->inside<Text>()->shown() == std::string(1, c)) key->get<Button>()->click();
    press("captcha/acceptButton");
  };
  enter("taken", "a@b.example", "p", "p");
  press("register/confirmButton");  // below it, once more
  type(false);
  EXPECT_EQ(realm.received(CAPTCHA).size(), 1u) << "one picture";
  EXPECT_EQ(dialog(), text(2202));
  EXPECT_TRUE(realm.received(NORMAL_REGISTER).empty());
  type(true);
  EXPECT_EQ(dialog(), text(200132));
  EXPECT_EQ(login().GetState(), LoginHandler::REGISTER);
  enter("lysander", " l@b.example ", "new", "new");
  named<SceneObject>("captcha").get<UIWindow>()->Hide();  // the player has thought better of it
  settle();
  for (auto& p : realm.peers)
    if (!p->captcha.empty()) p->send(OutPacket(CAPTCHA_RESULT).AddUInt8(0));
  settle();
  EXPECT_EQ(login().GetState(), LoginHandler::REGISTER);
  enter("lysander", " l@b.example ", "new", "new");
  type(true);
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(realm.state.accountNamed("lysander")->mail, "l@b.example");
}

TEST_F(LoginTest, ThePictureCountsAfterASignInThatWasGivenUp) {  // servers know by the link who has passed
  the<LoginData>().UseAccountRegisterCaptcha = true;
  load("scene-login");
  realm.on(CAPTCHA, [](Peer& p, InPacket&) {
    p.captcha = "passed";
    p.send(OutPacket(CAPTCHA).AddBool(false).AddBool(true));
  });
  realm.on(NORMAL_REGISTER, [create = realm.handler(NORMAL_REGISTER)](Peer& p, InPacket& in) {
    if (p.captcha.empty()) p.send(OutPacket(NORMAL_REGISTER).AddUInt8(1).AddInt32(1757));
    else create(p, in);
  });
  answerLate({NORMAL_LOGIN});
  signIn("mallow", "secret");
  press("wait/button");
  create("lysander");
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(the<LoginData>().Account, "lysander");

  load("scene-login");
  setLogLevel(Log(int(Log::Error) + 1));
  const auto greet = std::exchange(realm.greetConnect, [](Peer&) {});  // nobody is there, at first
  cut(false);
  settle();
  signIn("mallow", "secret");
  press("wait/button");
  create("ilse");
  realm.greetConnect = greet;
  for (auto& p : std::vector(realm.peers))
    if (!p->game) greet(*p);
  EXPECT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(the<LoginData>().Account, "ilse");
  setLogLevel(Log::Warning);
}

TEST_F(LoginTest, WhoIsNotSignedInWithTheNewAccountSignsIn) {
  realm.on(NORMAL_REGISTER, [](Peer& p, InPacket& in) {
    in.GetBool();
    const std::string name = in.GetString();
    p.realm.state.account(name, in.GetString());
    p.send(OutPacket(NORMAL_REGISTER).AddUInt8(0));
  });
  create("lysander");
  EXPECT_EQ(login().GetState(), LoginHandler::WAITING);
  pass(5);
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(the<LoginData>().Account, "lysander");

  load("scene-login");
  create("ilse");
  setLogLevel(Log(int(Log::Error) + 1));
  cut(false);
  EXPECT_EQ(dialog(), text(1214));
  setLogLevel(Log::Warning);
  press("loginButton");  // the account is there, and so is what was typed
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
  EXPECT_EQ(the<LoginData>().Account, "ilse");
}

TEST_F(LoginTest, WhoHasGoneOnIsNotSignedInWithTheNewAccount) {
  realm.on(NORMAL_REGISTER, [](Peer&, InPacket&) {});
  realm.on(NORMAL_LOGIN, [](Peer&, InPacket&) {});  // takes its time, too
  create("lysander");
  press("wait/button");
  signIn("mallow", "secret");
  settle();
  auto isCreated = [&] {
    realm.sendAll(OutPacket(NORMAL_REGISTER).AddUInt8(0), false);
    settle();
    pass(5);
    settle();
  };
  isCreated();
  EXPECT_EQ(realm.received(NORMAL_LOGIN).size(), 1u);

  load("scene-login");
  create("lysander");
  OutPacket answer(NORMAL_LOGIN);
  answer.AddUInt8(0).AddUInt32(1).AddString("data").AddBool(false).AddString("t").AddString("a").AddString("b");
  realm.sendAll(answer, false);
  isCreated();
  EXPECT_EQ(dialog(), text(1474)) << "still asks whether to go on unconfirmed";
  ASSERT_TRUE(reaches(LoginHandler::SELECT_SERVER));
}
}  // namespace
