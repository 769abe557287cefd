// A match between two parties: what became of a challenge, and the whistle.
#pragma once

class InPacket;

struct BattleSoccer {
  static void HandleRequest(InPacket&);
  static void HandleStart(InPacket&);
};
