#include "login/reconnect.h"

#include "app/check_update.h"
#include "app/world_loading.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "data/language.h"
#include "login/channel_change.h"
#include "login/windows/login_handler.h"
#include "net/channels.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "net/server_data.h"
#include "tests/login/scene_fixture.h"
#include "ui/keys.h"
#include "ui/manager.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

using enum PacketCode;

namespace {
struct ReconnectTest : SceneTest {  // in the scene that players are in
  static constexpr u32 kNeighbour = 900;
  int entered = 0;
  std::vector<int> scenes;
  std::vector<bool> shown;
  Thing listener;
  Reconnect* reconnect = nullptr;
  SceneObject* giveUp = nullptr;  // the window's button

  void SetUp() override {  // in the world, as the third character
    the<StartEvents>().OnTablesReady.raise();
    load("scene-gameplay");
    SceneLoader::OnLoadSceneRequest().on(&listener, [this](i32 scene) { scenes.push_back(scene); });
    reconnect = &part<Reconnect>();
    giveUp = &named<SceneObject>("reconnect-window/window/closeButton");
    reconnect->OnShow.on(&listener, [this](bool on) { shown.push_back(on); });
    the<WorldEvents>().OnWorldTeleport.on(&listener, [this] { ++entered; });
    account.characters[2].world = 7;
    the<UserManager>().ID = account.characters[2].id;
    the<LoginData>().Account = account.name;
    the<LoginData>().Password = account.password;
    connectGame();
    ASSERT_TRUE(until([&] { return entered == 1; }));
    ViewportManager::CreateMe();
    ViewportManager::CreateCreature(kNeighbour);
    ASSERT_FALSE(isAlone());
    ASSERT_TRUE(until([&] { return !realm.received(PacketCodeCSS::CONNECT_SUCCESS).empty(); }));
  }
  static bool isAlone() { return ViewportManager::GetPlayerMine() && !ViewportManager::FindUnit(kNeighbour); }
  bool isWindowSeen() const { return giveUp->activeInHierarchy(); }
  void cutGameLink() {
    for (auto& peer : std::vector(realm.peers))
      if (peer->game) peer->close();
    ASSERT_TRUE(until([&] { return !NetworkManager::Get().IsConnected(); }));
    settle();
  }
};

TEST_F(ReconnectTest, BringsTheSameCharacterBack) {
  auto& me = the<UserManager>();
  auto stood = [&] { return std::tuple(me.ID, me.World, me.X, me.Y); };
  const auto before = stood();
  me.IsLoadingWorld = true;  // the map is hardly there
  cutGameLink();
  EXPECT_FALSE(me.IsLoadingWorld) << "the new link would hear of it before the login";
  EXPECT_EQ(shown, std::vector{true});
  EXPECT_TRUE(isWindowSeen());
  EXPECT_TRUE(isAlone());
  pass(9);
  EXPECT_TRUE(realm.received(PacketCodeCSS::NORMAL_LOGIN).empty());
  pass(1.1);
  ASSERT_TRUE(until([&] { return entered == 2; }));
  EXPECT_EQ(shown, (std::vector{true, false}));
  frames(1);
  EXPECT_FALSE(isWindowSeen());
  EXPECT_EQ(stood(), before);
  EXPECT_TRUE(InPacket(0, realm.received(CONNECT_SUCCESS).at(1)).GetArray(10)[9]);  // "this is a reconnect"
  EXPECT_TRUE(scenes.empty());
  EXPECT_TRUE(realm.exceptions.empty());
}

TEST_F(ReconnectTest, AFreshHandshakeLogsInAtOnce) {
  for (auto& peer : std::vector(realm.peers)) peer->close();
  settle();
  NetworkManagerCSS::StartConnection();
  ASSERT_TRUE(until([&] { return entered == 2; }));
}

TEST_F(ReconnectTest, AServerThatStandsStillIsLeftAndFoundAgain) {
  auto alone = [&](f64 seconds) { frames(int(seconds * 10), 0.1); };
  settle();
  alone(29);
  EXPECT_TRUE(NetworkManager::Get().IsConnected());
  alone(2);
  EXPECT_FALSE(NetworkManager::Get().IsConnected());
  EXPECT_TRUE(isWindowSeen());
  alone(25);  // the connect server says nothing, either
  ASSERT_TRUE(until([&] { return entered == 2; }));
  frames(1);
  EXPECT_FALSE(isWindowSeen());
}

TEST_F(ReconnectTest, ARestartedServerGetsOneLogin) {  // it gives a new token for each
  auto greetings = std::pair(realm.greetConnect, realm.greetGame);
  realm.greetConnect = realm.greetGame = [](Peer& p) { p.close(); };
  for (auto& peer : std::vector(realm.peers)) peer->close();
  settle();
  for (int i = 0; i < 3; ++i) pass(10.1);
  EXPECT_TRUE(isWindowSeen());
  std::tie(realm.greetConnect, realm.greetGame) = greetings;
  pass(10.1);
  ASSERT_TRUE(until([&] { return entered == 2; }));
  EXPECT_EQ(realm.received(PacketCodeCSS::NORMAL_LOGIN).size(), 1u);
}

TEST_F(ReconnectTest, ABusyServerIsWaitedFor) {  // everybody comes back at once
  const auto answer = realm.handler(PacketCodeCSS::NORMAL_LOGIN);
  realm.on(PacketCodeCSS::NORMAL_LOGIN, [&](Peer& p, InPacket& in) {
    p.after(25, [&answer, login = std::make_shared<InPacket>(in.Code(), in.Payload())](Peer& q) { answer(q, *login); });
  });
  auto wait = [this](int seconds) {
    while (seconds--) pass(1);
  };
  cutGameLink();
  wait(50);
  EXPECT_EQ(entered, 2);

  cutGameLink();
  wait(11);
  reconnect->Cancel();
  wait(26);
  EXPECT_EQ(part<LoginHandler>().GetState(), LoginHandler::LOGIN) << "whoever has given up was signed in";
}

TEST_F(ReconnectTest, NothingIsAskedOfAServerThatHasNoCharacterYet) {  // the answer would never come
  const auto select = realm.handler(CHARACTER_SELECT);
  realm.on(CHARACTER_SELECT, [&](Peer& p, InPacket& in) {
    p.after(5, [&select, copy = std::make_shared<InPacket>(in.Code(), in.Payload())](Peer& q) { select(q, *copy); });
  });
  auto ask = [&] {
    OutPacket::SendSimple(CALENDAR_DATA);
    settle();
    return realm.received(CALENDAR_DATA).size();
  };
  cutGameLink();
  pass(10.1);
  ASSERT_TRUE(until([&] { return realm.received(CHARACTER_SELECT).size() == 2; }));
  EXPECT_EQ(ask(), 0u);
  pass(5);
  ASSERT_TRUE(until([&] { return entered == 2; }));
  EXPECT_EQ(ask(), 1u);
}

TEST_F(ReconnectTest, AServerThatForgetsTheCharacterIsAskedAgain) {
  realm.on(CHARACTER_SELECT,
           [&, select = realm.handler(CHARACTER_SELECT)](Peer&, InPacket&) { realm.on(CHARACTER_SELECT, select); });
  cutGameLink();
  for (int i = 0; i < 65; ++i) pass(1);
  EXPECT_EQ(entered, 1);
  for (int i = 0; i < 20; ++i) pass(1);
  EXPECT_EQ(entered, 2);
  EXPECT_FALSE(isWindowSeen());
}

TEST_F(ReconnectTest, AServerMayNeedMinutesForTheCharacter) {  // with everybody back at once
  f64 each = 0;
  for (auto code : {CHARACTER_LIST, CHARACTER_SELECT})
    realm.on(code, [&each, answer = realm.handler(code)](Peer& p, InPacket& in) {
      p.after(each, [answer, sent = std::make_shared<InPacket>(in.Code(), in.Payload())](Peer& q) { answer(q, *sent); });
    });
  for (int expected = 2; f64 seconds : {40, 100}) {
    each = seconds;
    cutGameLink();
    for (int i = 0; i < 400 && entered < expected; ++i) pass(1);
    EXPECT_EQ(entered, expected++) << seconds;
  }
}

TEST_F(ReconnectTest, WhoIsNotLetInYetMayLeave) {
  realm.on(CHARACTER_SELECT, [](Peer&, InPacket&) {});
  cutGameLink();
  pass(10.1);
  ASSERT_TRUE(until([&] { return realm.received(CHARACTER_SELECT).size() == 2; }));
  the<UserManager>().AskForLogout(2);
  EXPECT_TRUE(until([&] { return scenes == std::vector{1}; }));
}

TEST_F(ReconnectTest, KeepsTryingWhileTheGameServerIsAway) {
  realm.greetGame = [](Peer& p) { p.close(); };
  cutGameLink();
  for (int i = 0; i < 4; ++i) pass(10.1);
  EXPECT_TRUE(reconnect->IsOpen());
  EXPECT_GE(realm.received(PacketCodeCSS::NORMAL_LOGIN).size(), 3u);
  addGameServer(realm);
  pass(10.1);
  ASSERT_TRUE(until([&] { return entered == 2; }));
}

TEST_F(ReconnectTest, ARefusedLoginEndsAtTheLoginScene) {
  account.password = "changed";
  cutGameLink();
  pass(10.1);
  ASSERT_TRUE(until([&] { return !scenes.empty(); }));
  settle();
  EXPECT_EQ(scenes, std::vector{1});
  EXPECT_EQ(shown, (std::vector{true, false}));
}

TEST_F(ReconnectTest, TheLoginSaysOnceWhyThePlayerIsThere) {
  account.password = "changed";
  cutGameLink();
  pass(10.1);
  ASSERT_TRUE(until([] { return SceneLoader::IsLogin(); }));
  EXPECT_EQ(dialog(), text(34));
  load("scene-login");
  settle();
  EXPECT_FALSE(UIPopUpManager::IsOpen());
}

TEST_F(ReconnectTest, TheHuntingManagerTakesOverWhileThePlayerIsAway) {
  OutPacket::SendSimple(AUTO_ATTACK_MANAGER);
  ASSERT_TRUE(until([] { return SceneLoader::IsLogin(); }));
  EXPECT_EQ(dialog(), text(1629));
  pass(10.1);
  EXPECT_TRUE(shown.empty());
  EXPECT_TRUE(realm.received(PacketCodeCSS::NORMAL_LOGIN).empty()) << "it would end the hunt";
}

TEST_F(ReconnectTest, NothingBesideTheWindowIsTouchedMeanwhile) {
  bool isAnswered = false;
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL, .Content = 1339, .OnAccept = [&] { isAnswered = true; }});
  the<WorldLoadingEvents>().OnDisplayLoading.raise(true);  // a move has failed behind the cover
  cutGameLink();
  frames(2);
  auto hit = [](const SceneObject& o) { return the<Pointers>().hit(Rect::of(&o)->toCanvas() * Rect::of(&o)->box().center()); };
  EXPECT_EQ(hit(*giveUp), giveUp);
  EXPECT_FALSE(UIManager::IsTerrainClickAllowed(true)) << "a thumb that holds the stick walks on";
  UIWindow* window = giveUp->above<UIWindow>();
  EXPECT_EQ(hit(named<SceneObject>("openShop")), window->object);
  the<Input>().setKey(Keys::Of(KeyUse::Skills).keys.at(0), true);
  the<Input>().setKey(Key::Return, true);
  frames(1);
  EXPECT_FALSE(isAnswered) << "a question that lies below";
  EXPECT_EQ(UIWindow::FocusedWindow(), window) << "a key has opened another one";
}

TEST_F(ReconnectTest, AServerThatWasLeftHoldsNobodyWhoLeaves) {
  auto& disabled = UIManager::Instance()->InputDisabled;
  auto answer = [] {
    const OutPacket begins = OutPacket(LOGOUT).AddUInt8(1).AddUInt8(1);
    InPacket p(begins.Code(), begins.Payload());
    PacketReceiver::ReceivePacket(p);
  };
  answer();
  EXPECT_TRUE(disabled) << "it counts down";
  NetworkManager::ChangeChannel(realm.state.groups[0].channels[1].port, "token");
  frames(1);
  EXPECT_FALSE(disabled);
  answer();  // to a second press, on its way since before
  EXPECT_FALSE(disabled);
}

TEST_F(ReconnectTest, StaysClosedWhenTheLinkIsEndedOnPurpose) {
  Connection click = the<Frame>().at(Moment::Pointer).on(&listener, [&] {  // as leaving by a button does
    click.off();
    NetworkManager::CloseConnection(false);
    SceneLoader::LoadScene(1);
  });
  settle();
  EXPECT_EQ(scenes, std::vector{1});
  EXPECT_TRUE(shown.empty());
}

TEST_F(ReconnectTest, WhoPressedPlayTwiceStaysInTheWorld) {  // while the server took its time
  constexpr u8 kInTheWorld = 2;
  for (auto& peer : realm.peers)
    if (peer->game) peer->send(OutPacket(CHARACTER_SELECT).AddUInt8(kInTheWorld));
  settle();
  EXPECT_TRUE(scenes.empty());
  EXPECT_TRUE(NetworkManager::Get().IsConnected());
}

TEST_F(ReconnectTest, NobodyComesAlongToAnotherChannel) {
  account.token = "move";
  const u16 other = realm.state.groups[0].channels[1].port;
  auto& countdown = named<UIWindow>("task");
  realm.sendAll(OutPacket(EVENT_TIMER).AddInt32(1129).AddUInt32(600));
  ASSERT_TRUE(until([&] { return countdown.IsOpen(); }));
  realm.sendAll(OutPacket(SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(other).AddString(account.token));
  realm.sendAll(OutPacket(VIEWPORT_CREATURE).AddUInt32(kNeighbour));  // it comes into view in the same moment
  for (int i = 0; i < 20; ++i) realm.run(0), std::this_thread::sleep_for(std::chrono::milliseconds(1));
  ASSERT_TRUE(until([&] { return entered == 2; }));
  EXPECT_TRUE(isAlone());
  EXPECT_FALSE(countdown.IsOpen()) << "nothing begins here";
}

TEST_F(ReconnectTest, AChannelChangeReselectsWithoutTheWindow) {
  std::string refused;
  int changed = 0;
  Template::find("popups")->make(scene());
  kPopUp->OnEventRaised.on(&listener, [&](const PopUpData& d) { refused = d.Content.GetText(); });
  kChannelChange->OnEventRaised.on(&listener, [&] { ++changed; });
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::SERVER_LIST, &listener,
                                      [](InPacket& p) { ServerData::ParseServerData(ServerData::ReadServerGroups(p)); });
  OutPacket(PacketCodeCSS::SERVER_LIST).SendCSS();
  ASSERT_TRUE(until([&] { return !ServerData::Get().ServerList.empty(); }));
  auto& change = the<ChannelChange>();
  OutPacket(PacketCode::CHANNEL_LIST).Send();
  ASSERT_TRUE(until([&] { return !ServerData::GetServer(1)->IsEnabled; }));
  ServerData::SelectServer(1);
  EXPECT_FALSE(change.CanRequest());  // the player is there
  change.Request();
  ServerData::SelectServer(2);
  change.Request();
  ASSERT_TRUE(until([&] { return entered == 2; }));
  EXPECT_EQ(changed, 1);
  EXPECT_EQ(realm.received(CHANNEL_SELECT).size(), 1u);
  EXPECT_EQ(ServerData::GetCurrentChannelID(), "2");
  EXPECT_TRUE(shown.empty());
  EXPECT_TRUE(isAlone());

  realm.sendAll(OutPacket(CHANNEL_SELECT).AddUInt8(3));
  ASSERT_TRUE(until([&] { return !refused.empty(); }));
  EXPECT_EQ(refused, TextManager::GetText(1804));
}
}  // namespace
