// What the server's result codes say to the player: a dialog each.
#pragma once
#include "data/language.h"

class InPacket;

struct ResultText {
  enum Value : u8 { None, Number, Duration };  // that follows the code in the packet and stands in the text
  u8 code;
  i16 text;
  Value value = None;
};
// Reads the code, and its value. Codes without a text show nothing.
void ShowResult(InPacket&, i32 title, std::span<const ResultText>);
