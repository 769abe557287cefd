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
// Codes without a text show nothing. The packet stands behind the code, where its value is.
void ShowResult(u8 code, InPacket&, i32 title, std::span<const ResultText>);
void ShowResult(InPacket&, i32 title, std::span<const ResultText>);  // reads the code, too
