// The Lantern Hunt: parties defeat what comes for the lamps. The server counts and sends a ranking at the end.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"
#include "events/arena_state.h"

class InPacket;

class Fiendcourt : public Thing {  // the<Fiendcourt>()
 public:
  Signal<> OnFail;  // nobody gets in; no other answer to the player's request comes
  Fiendcourt();
  void StateChange(u8 state);
  void HandleFail(InPacket&);

 private:
  u8 _state = ArenaState::NONE;
};
