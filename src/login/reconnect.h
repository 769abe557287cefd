// Brings the player back after the game link was lost: logs in again on the connect server, reconnects to the same channel and
// selects the same character. That last step also ends a channel change. Stands in the gameplay scene, on an object that is
// always on; its window follows OnShow.
#pragma once
#include "engine/core/object.h"
#include "net/packet.h"

struct CharacterPlace {  // the answer to a character selection
  u16 world = 0;
  f32 x = 0, y = 0, direction = 0;
  i64 mapChangeStamp = 0;
  u16 worldName = 0;  // text id
  static CharacterPlace Read(InPacket&);
};

class Reconnect : public Component {
 public:
  static constexpr f64 ReconnectTime = 10;  // seconds between two logins

  void Cancel();  // to the login scene
  bool IsOpen() const { return _open; }
  Signal<bool> OnShow;  // while it is shown the interface takes no input

  void onCreate() override;
  void onFrame() override;

 private:
  enum class Login : u8 { None, Waiting, Sent, Answered };  // Waiting: leaves with the connect server's next handshake
  void linkLost();
  void tryAgain();
  void linkConnected();
  void handShaken();
  void show(bool);
  void step();
  void handleLogin(InPacket&);
  void handleCharacterList(InPacket&);
  void handleCharacterSelect(InPacket&);

  bool _open = false, _lost = false;
  bool _asked = false;         // for the character
  Login _login = Login::None;  // of the current attempt
  f64 _deadline = 0;
  f64 _patience = 0;        // until then a login may take its time
  f64 _arrival = INFINITY;  // and so may the character
  f64 _grace = 60;          // for each step there; longer with each try
};
