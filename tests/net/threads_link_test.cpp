#include "net/echo.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "realm/realm.h"
#include "tests/realm_fixture.h"

namespace {
struct Threads : RealmTest {
  Thing listener;
  int logins = 0;
  Threads() {
    PacketReceiver::Get().OnLoginResult.on(&listener, [this](u8) { ++logins; });
  }
};

// Handlers close and reopen the link while bytes for it still arrive.
TEST_F(Threads, AThousandMovesInTheMiddleOfABurst) {
  connectGame();
  ASSERT_TRUE(until([&] { return logins == 1; }));
  int pings = 0;
  PacketReceiver::RegisterCallback(PacketCode::PING, &listener, [&](InPacket&) { ++pings; });
  u16 other = realm.state.groups[0].channels[1].port;
  for (int i = 0; i < 1000; ++i) {
    realm.sendAll(OutPacket(PacketCode::PING).AddFloat(0));
    realm.sendAll(OutPacket(PacketCode::SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(other).AddString(account.token));
  }
  ASSERT_TRUE(until([&] { return !realm.received(PacketCode::CHARACTER_LIST).empty(); }));
  EXPECT_GT(pings, 0);
  settle();
  ASSERT_EQ(realm.peers.size(), 1u);
  EXPECT_EQ(realm.peers[0]->port, other);
}

TEST_F(Threads, TheLinkOpensAndClosesAtAnyMoment) {
  for (int i = 0; i < 200; ++i) {
    connectGame();
    u32 pause = u32(i) * 2654435761u >> 20;  // up to 4 ms
    for (f64 end = Clock::real() + pause * 1e-6; Clock::real() < end;) {
      realm.run(0);
      frames(1, 0);
    }
    NetworkManager::CloseConnection(false);
  }
  logins = 0;
  connectGame();
  ASSERT_TRUE(until([&] { return logins == 1; }));
}

TEST_F(Threads, HostNamesAreLookedUpBesideTheGame) {
  u16 port = realm.state.groups[0].channels[0].port;
  connectGame();
  for (int i = 0; i < 20; ++i) {  // given up while the look-up runs
    NetworkManager::CloseConnection(false);
    NetworkManager::StartConnection("localhost", port, true);
    frames(1);
  }
  ASSERT_TRUE(until([&] { return logins == 1; }));
  EXPECT_EQ(realm.peers.size(), 1u);
}

TEST_F(Threads, MeasuresTheWayToAServer) {
  auto here = MeasureEcho("127.0.0.1", realm.connectPort), nowhere = MeasureEcho("", 1);
  ASSERT_TRUE(until([&] { return here->milliseconds != EchoTime::kWaiting && nowhere->milliseconds != EchoTime::kWaiting; }));
  EXPECT_GE(here->milliseconds, 0);
}

TEST_F(Threads, AFloodWaitsUntilTheGameReadsIt) {
  connectGame();
  ASSERT_TRUE(until([&] { return logins == 1; }));
  size_t bytes = 0;
  PacketReceiver::RegisterCallback(PacketCode::MIX, &listener, [&](InPacket& p) { bytes += p.Payload().size(); });
  OutPacket large(PacketCode::MIX);
  large.AddArray(Bytes(100000));
  for (int i = 0; i < 300; ++i) realm.sendAll(large);
  for (f64 end = Clock::real() + 0.3; Clock::real() < end;) realm.run(0);  // the game stands still
  frames(1);
  EXPECT_LT(bytes, 8u << 20);
  ASSERT_TRUE(until([&] { return bytes == 30'000'000; }));
}
}  // namespace
