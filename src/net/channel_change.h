// The player's wish for another channel while in the world. The move itself follows from the server, see NetworkManager.
#pragma once
#include "net/packet.h"

class ChannelChange : public Thing {
 public:
  ChannelChange();

  static void RequestList();   // which channels are open now: ServerData raises its group events, then OnList
  static bool CanRequest();    // the selected channel exists and is open
  static void Request();       // to move there; nothing when it cannot be
  Signal<> OnList;             // an answer has come, whatever it says
  Signal<> OnChange;           // the server lets the player go

 private:
  void handleList(InPacket&);
  void handleSelect(InPacket&);
};
