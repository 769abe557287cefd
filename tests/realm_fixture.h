// A client and a realm in one thread: frames and the realm's work alternate, game time passes only as the test says.
// Tests that ask more of `realm` or `account` than stands here include realm/realm.h.
#pragma once
#include "net/packet_code.h"
#include "tests/fixture.h"

class Realm;
struct RealmAccount;
struct RealmOptions;

struct RealmTest : ClientTest {
  explicit RealmTest(Environment = {});
  RealmTest(Environment, const RealmOptions&);
  ~RealmTest() override;

 private:
  std::unique_ptr<Realm> owned_;

 public:
  Realm& realm;
  RealmAccount& account;

  // True when it came to hold; game time moves by a tenth of a millisecond a frame meanwhile.
  bool until(const std::function<bool()>& holds);
  void settle();  // whatever is on its way arrives, also on a busy machine: time in which nobody could work does not count
  void pass(f64 seconds);  // as one frame, with what follows from it

  void connectCSS();
  void connectGame();  // as if the connect server had told the account
  void logIn();

  std::vector<Bytes> received(PacketCode) const;  // by the realm, oldest first
  void forgetReceived();
  void testAnswers(PacketCode first, std::optional<PacketCode> last = {});  // in place of the realm
};
