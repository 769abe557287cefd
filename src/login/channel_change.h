// The player's wish for another channel while in the world. The move itself follows from the server, see NetworkManager.
#pragma once
#include "engine/core/signal.h"
#include "net/packet.h"

class ChannelChange : public Thing {  // the<ChannelChange>()
 public:
  ChannelChange();
  bool CanRequest() const;  // the selected channel is open, and not the one the player is on
  void Request();           // to move to it; nothing when that cannot be
  Signal<> OnList;          // the list has been answered, whatever the answer; ServerData raises its group events next

 private:
  void handleList(InPacket&);
  void handleSelect(InPacket&);
};
