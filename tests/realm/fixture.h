// Somebody plays on the realm: asks for things, loses the link, comes back. And another client beside it.
#pragma once
#include <arpa/inet.h>
#include <unistd.h>

#include "net/network_manager.h"
#include "realm/realm.h"
#include "tests/units/fixture.h"

struct PlayTest : WorldTest {
  using WorldTest::WorldTest;
  Peer& peer() {
    return **std::ranges::find_if(realm.peers, [](auto& p) { return p->game && p->account; });
  }
  void ask(PacketCode code, const OutPacket& what) {
    InPacket in(u16(code), what.Payload());
    realm.handler(code)(peer(), in);
  }
  void ask(PacketCode code) { ask(code, OutPacket(code)); }
  void select(const RealmCharacter& c) {
    OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(c.id).Send();
    sent(PacketCode::CHARACTER_SELECT);
    ask(PacketCode::LOADED_WORLD_SCENE);
  }
  void loseLink(f64 seconds) {
    peer().close();
    until([&] { return !NetworkManager::Get().IsConnected(); });
    realm.run(seconds);
    logIn();
  }
};

class OtherClient {  // it only listens, and asks as the test says
 public:
  OtherClient(RealmTest& test, RealmAccount& account) : _test(test), _wire(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in port{};
    port.sin_family = AF_INET, port.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    port.sin_port = htons(test.realm.state.groups[0].channels[0].port);
    if (connect(_wire, reinterpret_cast<sockaddr*>(&port), sizeof port) != 0) throw std::runtime_error("the realm isn't there");
    test.settle();
    peer = test.realm.peers.back();
    peer->account = &account;
  }
  ~OtherClient() { Leave(); }
  void Ask(PacketCode code, const OutPacket& what) {
    InPacket in(u16(code), what.Payload());
    _test.realm.handler(code)(*peer, in);
    _test.settle();
  }
  void Leave() {
    if (_wire >= 0) close(std::exchange(_wire, -1)), _test.settle();
  }
  std::shared_ptr<Peer> peer;

 private:
  RealmTest& _test;
  int _wire;
};
