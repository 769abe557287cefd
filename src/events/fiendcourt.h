// The Lantern Hunt: parties defeat what comes for the lamps. The server counts and sends a ranking at the end.
#pragma once
#include "engine/core/client.h"
#include "events/arena_state.h"

class InPacket;

class Fiendcourt : public Thing {  // the<Fiendcourt>()
 public:
  void StateChange(u8 state);
  static void HandleFail(InPacket&);

 private:
  u8 _state = ArenaState::NONE;
};
