#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>
#include <netinet/in.h>
#include <unistd.h>

#include "assets/scene_loader.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "net/channels.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "realm/realm.h"
#include "tests/realm_fixture.h"

using enum PacketCode;

// The system's look-up: this name has an address of each kind, IPv6 first, as the system puts them.
static constexpr sv kTwoAddresses = "two-addresses.invalid";
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found) {
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (!name || name != kTwoAddresses) return real(name, service, wanted, found);
  const bool hasBoth = real("::1", service, wanted, found) == 0;
  return real("127.0.0.1", service, wanted, hasBoth ? &(*found)->ai_next : found);
}

namespace {
struct GameLink : RealmTest {
  struct Counter : Thing {
    int begun = 0, connected = 0, timedOut = 0, lost = 0;
    std::vector<int> scenes, logins;
    int retried() const { return begun - 1; }
  } count;
  NetworkManager& link = NetworkManager::Get();

  GameLink() {
    link.OnBeginConnect.on(&count, [this] { ++count.begun; });
    link.OnConnect.on(&count, [this] { ++count.connected; });
    link.OnConnectTimeOut.on(&count, [this] { ++count.timedOut; });
    link.OnDisconnect.on(&count, [this] { ++count.lost; });
    PacketReceiver::Get().OnLoginResult.on(&count, [this](u8 result) { count.logins.push_back(result); });
    SceneLoader::OnLoadSceneRequest().on(&count, [this](i32 scene) { count.scenes.push_back(scene); });
  }
  void inScene(i32 scene) { the<SceneState>().CurrentScene = scene; }
  static i32 told() {  // by the next login; 0: nothing
    auto notice = std::exchange(the<LoginData>().Notice, {});
    return notice ? notice->content : 0;
  }
  bool login() {
    connectGame();
    return until([&] { return count.logins.size() == 1; });
  }
};

TEST_F(GameLink, LogsInAndMeasuresThePing) {
  inScene(1);
  ASSERT_TRUE(login());
  EXPECT_EQ(count.scenes, std::vector{2});
  InPacket identity(0, realm.received(CONNECT_SUCCESS).at(0));
  EXPECT_EQ(identity.GetUInt32(), account.id);
  EXPECT_EQ(identity.GetString(), "");
  EXPECT_EQ(identity.GetUInt32(), 56u);
  EXPECT_FALSE(identity.GetBool());
  EXPECT_EQ(identity.GetString(), "android");
  pass(9);  // the login came in time: no time-out after 10 seconds
  EXPECT_TRUE(realm.received(PING).empty());
  pass(2);
  EXPECT_TRUE(link.IsConnected());
  ASSERT_EQ(realm.received(PING).size(), 1u);
  EXPECT_GT(link.Ping, 0);
  EXPECT_LT(link.Ping, 1);
  pass(10);
  EXPECT_EQ(realm.received(PING).size(), 2u);
  NetworkManager::StartConnection("127.0.0.9", 1, true);  // nothing while connected
  settle();
  EXPECT_EQ(count.begun, 1);
  EXPECT_EQ(realm.peers.size(), 1u);
}

TEST_F(GameLink, GivesUpAfterThreeAttempts) {
  inScene(1);
  NetworkManager::StartConnection("127.0.0.1", 1, true);  // refused
  for (int attempt = 1; attempt <= 3; ++attempt) {
    settle();
    EXPECT_EQ(count.begun, attempt);
    EXPECT_EQ(count.timedOut, 0);
    pass(10.1);
  }
  EXPECT_EQ(count.timedOut, 1);
  pass(30);
  EXPECT_EQ(count.begun, 3);
  EXPECT_EQ(count.lost, 0);
  ASSERT_TRUE(login());
}

TEST_F(GameLink, ASilentServerIsLeftAfterTenSeconds) {
  inScene(1);
  std::string shown;
  Thing listener;
  NetworkManager::Get().OnAuthorizationTimeout.on(&listener, [&](std::string text) { shown = text; });
  realm.fault = [](u16 code, bool) { return code == u16(LOGIN) ? Fault::Stall : Fault::None; };
  connectGame();
  ASSERT_TRUE(until([&] { return count.connected == 1; }));
  pass(10.1);
  EXPECT_FALSE(link.IsConnected());
  EXPECT_EQ(count.lost, 1);
  EXPECT_EQ(shown, TextManager::GetText(1136));
}

TEST_F(GameLink, AServerIsReachedWhereIPv6LeadsNowhere) {
  const u16 port = realm.state.groups[0].channels[0].port;
  const int nowhere = socket(AF_INET6, SOCK_STREAM, 0), only = 1;  // takes the link and never says a word
  sockaddr_in6 address{.sin6_family = AF_INET6, .sin6_port = htons(port), .sin6_addr = IN6ADDR_LOOPBACK_INIT};
  setsockopt(nowhere, IPPROTO_IPV6, IPV6_V6ONLY, &only, sizeof only);
  bind(nowhere, reinterpret_cast<sockaddr*>(&address), sizeof address);
  listen(nowhere, 1);
  connectGame();
  NetworkManager::CloseConnection(false);
  NetworkManager::StartConnection(std::string(kTwoAddresses), port, true);
  EXPECT_TRUE(until([&] { return count.logins.size() == 1; }));
  close(nowhere);
}

TEST_F(GameLink, ReactsToResults) {
  struct {
    const char* name;
    PacketCode code;
    u8 result;
    i32 scene;
    bool stays;
    std::vector<int> scenes;
    i32 told = 0;  // at the login
  } cases[] = {{"greeting refused", CONNECT_SUCCESS, 2, 4, false, {}},
               {"greeting refused", CONNECT_SUCCESS, 3, 1, false, {}},
               {"greeting of no meaning", CONNECT_SUCCESS, 9, 1, true, {}},
               {"login refused", LOGIN, 1, 1, false, {}},
               {"login refused while characters are shown", LOGIN, 6, 2, false, {1}},
               {"4 while logging in", LOGIN, 4, 1, true, {}},
               {"4 in the world", LOGIN, 4, 4, true, {1}, 38},
               {"5 in the world", LOGIN, 5, 4, true, {1}, 2816},
               {"a move refused", SERVER_MOVE_AUTH, 1, 4, false, {}},
               {"a move refused for a reason that nobody knows", SERVER_MOVE_AUTH, 7, 4, false, {}}};
  for (auto& c : cases) {
    connectGame();
    ASSERT_TRUE(until([&] { return count.logins.size() > 0; }));
    inScene(c.scene);
    count.scenes.clear();
    realm.sendAll(OutPacket(c.code).AddUInt8(c.result));
    settle();
    EXPECT_EQ(link.IsConnected(), c.stays) << c.name;
    EXPECT_EQ(count.scenes, c.scenes) << c.name;
    EXPECT_EQ(told(), c.told) << c.name;
    inScene(1);
    NetworkManager::CloseConnection(false);
    count.logins.clear();
    settle();
  }
}

// Whatever the way does to a packet: either the login goes on, or the link is closed, once, and can be opened again.
TEST_F(GameLink, SurvivesEveryFault) {
  inScene(1);
  for (PacketCode at : {CONNECT_SUCCESS, LOGIN})
    for (Fault fault : {Fault::ByteByByte, Fault::CutHeader, Fault::CutPayload, Fault::Stall, Fault::Reset, Fault::WrongLength,
                        Fault::UnknownOpcode, Fault::Twice, Fault::Flood}) {
      std::string what = str(nameOf(at), " ", nameOf(fault));
      bool done = false;
      realm.fault = [&](u16 code, bool) { return code == u16(at) && !std::exchange(done, true) ? fault : Fault::None; };
      count.logins.clear();
      count.lost = count.begun = 0;
      connectGame();
      ASSERT_TRUE(until([&] { return done; })) << what;
      settle();
      bool harmless =
          fault == Fault::ByteByByte || fault == Fault::UnknownOpcode || fault == Fault::Twice || fault == Fault::Flood;
      if (harmless) {
        EXPECT_TRUE(until([&] { return !count.logins.empty(); })) << what;
        EXPECT_EQ(count.logins[0], 0) << what;
      } else {
        pass(10.1);
        EXPECT_EQ(count.lost + count.retried(), 1) << what;  // a reset may come before the connection counts as one
      }
      NetworkManager::CloseConnection(false);
      EXPECT_EQ(count.lost, 1) << what;
    }
  EXPECT_TRUE(realm.exceptions.empty());
}

struct ChannelChange : GameLink {
  ChannelChange() { inScene(4); }
  u16 other = realm.state.groups[0].channels[1].port;
};

TEST_F(ChannelChange, MovesWithTheToken) {
  ASSERT_TRUE(login());
  OutPacket(CHANNEL_SELECT).AddUInt32(2).AddUInt16(other).Send();
  ASSERT_TRUE(until([&] { return realm.received(CHARACTER_LIST).size() == 2; }));  // after the login, and after the move
  EXPECT_EQ(realm.peers.at(0)->port, other);
  EXPECT_EQ(InPacket(0, realm.received(SERVER_MOVE_AUTH).at(0)).GetUInt32(), account.id);
  EXPECT_EQ(realm.received(LOGIN).size(), 1u);
  EXPECT_EQ(link.CurrentConnectionType, ConnectionType::ConnectChannel);
  EXPECT_EQ(link.ChannelChangeToken, "");
  EXPECT_EQ(count.lost, 1);  // the old connection
  EXPECT_TRUE(count.scenes.empty());
}

TEST_F(ChannelChange, AnswersToTheOldServerNeverReachTheNewOne) {
  ASSERT_TRUE(login());
  settle();
  realm.forget();
  auto standStill = [&] {  // the game does; the network goes on
    for (int i = 0; i < 20; ++i) realm.run(0), std::this_thread::sleep_for(std::chrono::milliseconds(1));
  };
  PacketReceiver::RegisterCallback(MIX, &count, [&](InPacket&) {  // what comes now is there as the link is closed
    realm.sendAll(OutPacket(CHARACTER_LIST));
    standStill();
  });
  PacketReceiver::RegisterCallback(CHARACTER_LIST, &count, [](InPacket&) { OutPacket(CHARACTER_SELECT).AddUInt32(1).Send(); });
  bool greeted = true;
  realm.on(CHARACTER_SELECT, [&](Peer& p, InPacket&) { greeted &= p.account != nullptr; });
  realm.sendAll(OutPacket(MIX));
  realm.sendAll(OutPacket(SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(other).AddString(account.token));
  for (int i = 0; i < 2; ++i) standStill(), frames(1);
  ASSERT_TRUE(until([&] { return !realm.received(CHARACTER_SELECT).empty(); }));
  EXPECT_TRUE(greeted);
  EXPECT_EQ(realm.received(CHARACTER_SELECT).size(), 1u);
}

TEST_F(ChannelChange, ANewServerThatDoesNotTakeUsEndsAtTheLogin) {
  struct {
    const char* name;
    std::function<void()> prepare;
    f64 seconds;
  } cases[] = {
      {"refused connection", [&] { other = 1; }, 30.3},
      {"closed at once", [&] { realm.greetGame = [](Peer& p) { p.close(); }; }, 0},
      {"silent", [&] { realm.greetGame = nullptr; }, 10.1},
      {"refused greeting",
       [&] { realm.on(CONNECT_SUCCESS, [](Peer& p, InPacket&) { p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(2)); }); }, 0}};
  for (auto& c : cases) {
    addGameServer(realm);
    count.logins.clear();
    ASSERT_TRUE(login()) << c.name;
    count.scenes.clear();
    count.timedOut = 0;
    c.prepare();
    realm.sendAll(OutPacket(SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(other).AddString("secret"));
    settle();
    for (f64 passed = 0; passed < c.seconds; passed += 10.1) pass(10.1);
    EXPECT_TRUE(until([&] { return !count.scenes.empty(); })) << c.name;
    settle();
    EXPECT_EQ(count.scenes, std::vector{1}) << c.name;
    EXPECT_EQ(count.timedOut, 1) << c.name;
    EXPECT_EQ(told(), 1214) << c.name;
    EXPECT_EQ(link.ChannelChangeToken, "") << c.name;
    EXPECT_FALSE(link.IsConnected()) << c.name;
    other = realm.state.groups[0].channels[1].port;
  }
}

TEST_F(GameLink, ALinkThatIsLostWhileCharactersLoadLeadsBackToTheLogin) {
  inScene(1);
  ASSERT_TRUE(login());
  realm.peers.at(0)->close();
  ASSERT_TRUE(until([&] { return count.lost == 1; }));
  count.scenes.clear();
  inScene(2);
  SceneLoader::OnLoadScene().raise(2);
  EXPECT_EQ(count.scenes, std::vector{1});
  EXPECT_EQ(told(), 1214);

  inScene(1);
  count.logins.clear();
  ASSERT_TRUE(login());
  inScene(2);
  realm.peers.at(0)->close();  // while they are shown
  ASSERT_TRUE(until([&] { return !link.IsConnected(); }));
  EXPECT_EQ(told(), 1214);
  inScene(1);
  count.logins.clear();
  ASSERT_TRUE(login());
  inScene(2);
  NetworkManager::CloseConnection(false);  // as the player wished
  EXPECT_EQ(told(), 0);
}

PacketCode made(int n) { return PacketCode(1000 + n); }  // opcodes that the game lacks
int walked = 0, counted = 0;
PACKETS(Gameplay, {made(0), [](InPacket&) { ++walked; }})
PACKETS(Always, {made(1), [](InPacket&) { ++counted; }})

TEST_F(GameLink, RowsCountInTheirScene) {
  InPacket walk(1000, {}), count0(1001, {});
  for (i32 scene : {SceneLoader::kCharacterSelect, SceneLoader::kGameplay}) {
    inScene(scene);
    EXPECT_TRUE(PacketReceiver::ReceivePacket(walk));
    EXPECT_TRUE(PacketReceiver::ReceivePacket(count0));
  }
  EXPECT_EQ(walked, 1);
  EXPECT_EQ(counted, 2);
}

// Lists register before main(): there it ends the program.
TEST_F(GameLink, ASecondRowForAnOpcodeNamesBothFiles) {
  try {
    PacketRows::List(PacketRows::Always, "second.cpp", {{WALK, [](InPacket&) {}}});
    FAIL() << "taken";
  } catch (const std::logic_error& e) {
    EXPECT_THAT(e.what(), testing::MatchesRegex("WALK has two handlers, in .*units/viewport_updates.cpp and second.cpp"));
  }
}

TEST_F(GameLink, DispatchesToFixedHandlersFirst) {
  std::vector<std::string> calls;
  Thing a, b;
  auto note = [&](std::string who) { return [&calls, who](InPacket& p) { calls.push_back(str(who, p.GetUInt8())); }; };
  auto dispatch = [&](PacketCode code) {
    InPacket p(u16(code), {7});
    return PacketReceiver::ReceivePacket(p);
  };
  PacketReceiver::RegisterCallback(MIX, &a, note("a"));
  PacketReceiver::RegisterCallback(MIX, &b, note("b"));
  PacketReceiver::RegisterCallback(VIEWPORT_PLAYER, &a, note("never"));
  PacketReceiver::RegisterCallback(PK_SCORE, &a, note("never"));
  EXPECT_TRUE(dispatch(MIX));
  EXPECT_TRUE(dispatch(PK_SCORE));
  EXPECT_FALSE(dispatch(MIX_OPEN));
  dispatch(VIEWPORT_PLAYER);
  PacketReceiver::RemoveCallback(MIX, &a);
  EXPECT_TRUE(dispatch(MIX));
  EXPECT_EQ(calls, (std::vector<std::string>{"a7", "b7", "b7"}));  // each reads from the start
}
}  // namespace
