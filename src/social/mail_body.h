// What stands in a mail: the words of a player, or a report of the market.
#pragma once
#include "engine/core/types.h"

class InPacket;

struct MailBody {
  std::string text;
  bool isPlain = false;  // as a player wrote it; else rich text
  static MailBody Read(InPacket&);
};
