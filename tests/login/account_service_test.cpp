#include "login/connect_server_service.h"
#include "login/social_login.h"

#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "net/packet_receiver.h"
#include "net/server_data.h"
#include "realm/realm.h"
#include "tests/realm_fixture.h"

namespace {
struct AccountService : RealmTest {
  VoidEventChannelSO launched;
  ConnectServerService* service = nullptr;
  int asked = 0;
  std::map<std::string, std::string, std::less<>> query;

  void start() {
    client.environment.productName = "Hollow Reach: Test";
    the<NetworkSettings>().accountService = realm.httpAddress("");
    auto* o = object();
    o->setActive(false);
    service = o->add<ConnectServerService>();
    service->_updateInitEvent = &launched;
    o->setActive(true);
  }
  bool handshake() {
    return until([&] { return !realm.received(PacketCodeCSS::CONNECT_SUCCESS).empty(); });
  }
};

TEST_F(AccountService, TheLinkOpensWhenBothHaveHappened) {
  auto answer = realm.answer({"/api/cs", {}});
  realm.onHttp("/api/cs", [&](const WebRequest& r) { return ++asked, query = r.query, answer; });
  for (bool launchFirst : {true, false}) {
    realm.forget();
    asked = 0;
    start();
    if (launchFirst) launched.RaiseEvent();
    ASSERT_TRUE(until([&] { return asked == 1; }));
    settle();
    if (!launchFirst) {
      EXPECT_TRUE(realm.peers.empty());
      launched.RaiseEvent();
    }
    ASSERT_TRUE(handshake());
    EXPECT_EQ(query["m"], FakeBrowser::CreateUserMetadata());
    EXPECT_EQ(query["product"], "Hollow Reach: Test");
    destroy(service->object);
    NetworkManagerCSS::CloseConnection();
    settle();
  }
}

TEST_F(AccountService, LeadsToAnAcceptedGameLink) {
  Thing listener;
  auto& login = the<LoginData>();
  int result = -1;
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::NORMAL_LOGIN, &listener, [&](InPacket& p) {
    if (p.GetUInt8() != 0) return;
    login.AccountID = p.GetUInt32();
    login.AccountData = p.GetString();
    login.IsAuth = p.GetBool();
    login.JWT = p.GetString();
    OutPacket(PacketCodeCSS::SERVER_LIST).SendCSS();
  });
  NetworkManagerCSS::RegisterCallback(PacketCodeCSS::SERVER_LIST, &listener, [](InPacket& p) {
    auto groups = ServerData::ReadServerGroups(p);
    ServerData::ParseMirrors(p);
    ServerData::ParseServerData(groups);
    ServerData::SelectServer(3);
    ServerData::SelectChannelMirror(2);
    EXPECT_TRUE(ServerData::StartSelectedServer());
  });
  PacketReceiver::Get().OnLoginResult.on(&listener, [&](u8 r) { result = r; });
  start();
  launched.RaiseEvent();
  ASSERT_TRUE(handshake());
  OutPacket(PacketCodeCSS::NORMAL_LOGIN).AddString("mallow").AddString("secret").SendCSS();
  ASSERT_TRUE(until([&] { return result == 0; }));
  EXPECT_EQ(realm.peers.back()->port, realm.state.groups[0].channels[2].mirrorPorts[1]);
  EXPECT_TRUE(realm.exceptions.empty());
}

TEST_F(AccountService, ABadAnswerLeavesTheBuiltInHost) {
  realm.onHttp("/api/cs", [&](const WebRequest&) { return ++asked, WebAnswer{500, "{\"connect_ip\":\"10.0.0.1\"}"}; });
  the<NetworkSettings>().connectPort = realm.connectPort;
  start();
  launched.RaiseEvent();
  ASSERT_TRUE(handshake());
}

TEST_F(AccountService, IsAskedAgainWhenItDidNotAnswer) {
  auto answer = realm.answer({"/api/cs", {}});
  realm.onHttp("/api/cs", [&](const WebRequest&) { return ++asked < 3 ? WebAnswer{500, ""} : answer; });
  the<NetworkSettings>().connectPort = 1;  // nobody is there
  setLogLevel(Log::Error);
  start();
  auto* line = object()->add<Text>();
  service->_updateText = line;
  launched.RaiseEvent();
  EXPECT_EQ(line->text, "Connecting");
  settle(), pass(10.1);
  EXPECT_NE(line->text.find("doesn't answer"), std::string::npos);
  for (int i = 0; i < 3; ++i) settle(), pass(10.1);
  ASSERT_TRUE(handshake());
  ASSERT_TRUE(until([&] { return line->text == "Connected"; }));
  EXPECT_EQ(asked, 3);
  setLogLevel(Log::Warning);
}
}  // namespace
