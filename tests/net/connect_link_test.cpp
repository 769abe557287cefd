#include "engine/core/log.h"
#include "net/network_manager_css.h"
#include "realm/realm.h"
#include "tests/realm_fixture.h"

using enum PacketCodeCSS;

namespace {
struct Counter : Thing {
  int connected = 0, ready = 0, lost = 0;
  Counter() {
    auto& link = NetworkManagerCSS::Get();
    link.OnConnect.on(this, [this] { ++connected; });
    link.OnConnectHandShake.on(this, [this] { ++ready; });
    link.OnDisconnect.on(this, [this] { ++lost; });
  }
};
struct ConnectLink : RealmTest {
  Counter count;
};

TEST_F(ConnectLink, RequestsWaitForTheHandshake) {
  std::string names;
  Thing listener;
  NetworkManagerCSS::RegisterCallback(NORMAL_LOGIN, &listener, [&](InPacket& p) { names += p.GetUInt8() ? "refused " : "in "; });
  NetworkManagerCSS::ReceivedData(str(R"({"connect_ip":"127.0.0.1","servers":null,"connect_port":)", realm.connectPort, "}"));
  OutPacket(NORMAL_LOGIN).AddString("mallow").AddString("wrong").SendCSS();
  OutPacket(NORMAL_LOGIN).AddString("mallow").AddString("secret").SendCSS();  // one of them is waiting: dropped
  OutPacket(SERVER_LIST).SendCSS();
  ASSERT_TRUE(until([&] { return !names.empty(); }));
  EXPECT_EQ(names, "refused ");
  EXPECT_EQ(realm.received(SERVER_LIST).size(), 1u);
  OutPacket(NORMAL_LOGIN).AddString("mallow").AddString("secret").SendCSS();
  ASSERT_TRUE(until([&] { return names == "refused in "; }));
  EXPECT_EQ(count.connected, 1);
  EXPECT_EQ(count.ready, 1);

  InPacket answer(0, realm.received(CONNECT_SUCCESS).at(0));
  EXPECT_TRUE(answer.GetBool());
  EXPECT_EQ(answer.GetString(), "prod");
  EXPECT_EQ(answer.GetUInt32(), 56u);
  EXPECT_EQ(answer.GetString(), "android");
  for (int i = 0; i < 7; ++i) answer.GetString();
  answer.Skip(2);
  answer.GetString();
  EXPECT_TRUE(answer.GetString().starts_with("{\"connect_ip\""));
  EXPECT_EQ(answer.GetString(), client.environment.applicationId);
  EXPECT_EQ(answer.GetString(), "1");
  EXPECT_EQ(answer.GetInt32(), 14);
  EXPECT_TRUE(answer.IsEmpty());
}

TEST_F(ConnectLink, GoesFromHostToHostUntilOneAnswers) {
  u16 port = realm.listen(Realm::Service::Connect, 0, "127.0.0.3");
  realm.greetConnect = nullptr;  // accepts, but stays silent
  // The first refuses, the second is silent, then it starts again.
  NetworkManagerCSS::ReceivedData(str(R"({"connect_ip":"127.0.0.2","servers":["127.0.0.3"],"connect_port":)", port, "}"));
  NetworkManagerCSS::StartConnection();
  settle();
  EXPECT_EQ(count.connected, 0);
  pass(10.1);
  EXPECT_EQ(count.connected, 1);
  pass(9.9);
  EXPECT_EQ(realm.peers.size(), 1u);
  pass(0.2);  // no handshake: closed
  EXPECT_EQ(realm.peers.size(), 0u);
  pass(0.5);
  addConnectServer(realm);
  pass(10.1);
  ASSERT_TRUE(until([&] { return count.ready == 1; }));
  EXPECT_EQ(count.connected, 2);
  EXPECT_EQ(count.lost, 0);
}

TEST_F(ConnectLink, AHostThatClosesAtOnceIsAskedAgainAfterAPause) {
  int accepted = 0;
  realm.greetConnect = [&](Peer& p) { ++accepted, p.close(); };
  connectCSS();
  OutPacket(SERVER_LIST).SendCSS();  // a waiting request wants a connection in every frame
  ASSERT_TRUE(until([&] { return count.lost == 1; }));
  settle();
  EXPECT_EQ(accepted, 1);
  pass(0.6);
  EXPECT_EQ(accepted, 2);
  EXPECT_EQ(count.lost, 2);
}

TEST_F(ConnectLink, AHandlersExceptionIsReportedAndTheNextPacketGoesOn) {
  Thing listener;
  int calls = 0;
  connectCSS();
  ASSERT_TRUE(until([&] { return count.ready == 1; }));
  NetworkManagerCSS::RegisterCallback(ANNOUNCEMENT_DATA, &listener, [&](InPacket&) {
    if (++calls == 1) throw std::runtime_error("no such page");
  });
  realm.sendAll(OutPacket(ANNOUNCEMENT_DATA).AddString("private"), false);
  realm.sendAll(OutPacket(ANNOUNCEMENT_DATA), false);
  ASSERT_TRUE(until([&] { return calls == 2 && !realm.exceptions.empty(); }));
  EXPECT_EQ(realm.exceptions, std::vector<std::string>{"std::runtime_error: no such page\nat ANNOUNCEMENT_DATA"});
  EXPECT_EQ(takeFaults().size(), 1u);
}

TEST_F(ConnectLink, UnusableAccountDataChangesNothing) {
  connectCSS();
  for (auto* text : {"", "<html>", "[]", R"({"connect_ip":5})", R"({"connect_ip":"x","connect_port":70000})",
                     R"({"connect_ip":"x","servers":[1]})"})
    NetworkManagerCSS::ReceivedData(text);
  ASSERT_TRUE(until([&] { return count.ready == 1; }));
  NetworkManagerCSS::CloseConnection();
  NetworkManagerCSS::StartConnection();
  ASSERT_TRUE(until([&] { return count.ready == 2; }));
}
}  // namespace
