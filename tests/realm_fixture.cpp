#include "tests/realm_fixture.h"

#include "login/connect_server_service.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "realm/realm.h"

RealmTest::RealmTest(Environment e) : RealmTest(std::move(e), {}) {}
RealmTest::RealmTest(Environment e, const RealmOptions& o)
    : ClientTest(std::move(e)),
      owned_(std::make_unique<Realm>(o)),
      realm(*owned_),
      account(*realm.state.account("mallow", "secret")) {}
RealmTest::~RealmTest() = default;

bool RealmTest::until(const std::function<bool()>& holds) {
  for (f64 start = Clock::real(); !holds();) {
    if (Clock::real() - start > 10) return false;
    realm.run(0.0001);
    frames(1, 0.0001);
    if (!holds()) std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  return true;
}

void RealmTest::settle() {
#ifdef SANITIZED
  constexpr f64 kEnough = 0.06;  // the threads of the links are slower, too
#else
  constexpr f64 kEnough = 0.03;
#endif
  constexpr f64 kMostAtOnce = 0.001;
  f64 last = Clock::real(), waited = 0;
  until([&] {
    f64 now = Clock::real();
    waited += std::min(now - std::exchange(last, now), kMostAtOnce);
    return waited > kEnough;
  });
}

void RealmTest::pass(f64 seconds) {
  realm.run(seconds);
  frames(1, seconds);
  settle();
}

void RealmTest::connectCSS() {
  NetworkManagerCSS::ReceivedData(str(R"({"connect_ip":"127.0.0.1","connect_port":)", realm.connectPort, "}"));
  NetworkManagerCSS::StartConnection();
}

void RealmTest::connectGame() {
  auto& data = the<LoginData>();
  account.token = "token";
  data.AccountID = account.id;
  data.AccountData = "data";
  data.JWT = account.token;
  NetworkManager::Get().CurrentConnectionType = ConnectionType::ConnectChannel;
  NetworkManager::StartConnection("127.0.0.1", realm.state.groups[0].channels[0].port, true);
}

void RealmTest::logIn() {
  Thing waits;
  bool answered = false;
  PacketReceiver::Get().OnLoginResult.on(&waits, [&](u8) { answered = true; });
  connectGame();
  until([&] { return answered; });
}

std::vector<Bytes> RealmTest::received(PacketCode code) const { return realm.received(code); }
void RealmTest::forgetReceived() { realm.forget(); }
void RealmTest::testAnswers(PacketCode first, std::optional<PacketCode> last) {
  for (u16 code = u16(first); code <= u16(last.value_or(first)); ++code) realm.on(PacketCode(code), [](Peer&, InPacket&) {});
}
