// A client and a realm in one thread: frames and the realm's work alternate, game time passes only as the test says.
#pragma once
#include "login/connect_server_service.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "net/packet_receiver.h"
#include "realm/realm.h"
#include "tests/fixture.h"

struct RealmTest : ClientTest {
  explicit RealmTest(Environment e = {}, RealmOptions o = {}) : ClientTest(std::move(e)), realm(std::move(o)) {}
  Realm realm;

  // True when it came to hold; game time moves by a tenth of a millisecond a frame meanwhile.
  template <class Test>
  bool until(Test holds) {
    for (f64 start = Clock::real(); !holds();) {
      if (Clock::real() - start > 10) return false;
      realm.run(0.0001);
      frames(1, 0.0001);
      if (!holds()) std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    return true;
  }
  void settle() {  // whatever is on its way arrives, also on a busy machine: time in which nobody could work does not count
    constexpr f64 kEnough = 0.03, kMostAtOnce = 0.001;
    f64 last = Clock::real(), waited = 0;
    until([&] {
      f64 now = Clock::real();
      waited += std::min(now - std::exchange(last, now), kMostAtOnce);
      return waited > kEnough;
    });
  }
  void pass(f64 seconds) {  // as one frame, with what follows from it
    realm.run(seconds);
    frames(1, seconds);
    settle();
  }

  void connectCSS() {
    NetworkManagerCSS::ReceivedData(str(R"({"connect_ip":"127.0.0.1","connect_port":)", realm.connectPort, "}"));
    NetworkManagerCSS::StartConnection();
  }
  RealmAccount& account = *realm.state.account("mallow", "secret");
  void connectGame() {  // as if the connect server had told the account
    auto& data = the<LoginData>();
    account.token = "token";
    data.AccountID = account.id;
    data.AccountData = "data";
    data.JWT = account.token;
    auto& link = NetworkManager::Get();
    link.CurrentConnectionType = ConnectionType::ConnectChannel;
    NetworkManager::StartConnection("127.0.0.1", realm.state.groups[0].channels[0].port, true);
  }
  void logIn() {
    Thing waits;
    bool answered = false;
    PacketReceiver::Get().OnLoginResult.on(&waits, [&](u8) { answered = true; });
    connectGame();
    until([&] { return answered; });
  }
};
