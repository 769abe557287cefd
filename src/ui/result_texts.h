// What the result codes of an answer say to the player, a dialog each:
//   constexpr ResultText kTexts[] = {{1, 873}, {2, 874, ResultText::Number}, {ResultText::kOthers, 1772}};
#pragma once
#include "engine/core/types.h"

class InPacket;

struct ResultText {
  enum Value : u8 {  // that follows the code in the packet and stands in the text
    None,
    Number,
    LongNumber,
    Duration,
    LongDuration,
    Seconds,  // as a duration, too, but to the second
    LongSeconds,
    OneOf,   // a byte: the text so many behind this one
    Locked,  // for how long, which TellWait says in place of the text
  };
  static constexpr i32 kOthers = -1;  // the last row, for all codes that have none of their own
  i32 code;
  i32 text;  // 0: the dialog has only a title
  Value value = None;
};
// Codes without a row show nothing. The packet stands behind the code, where its value is.
void ShowResult(u8 code, InPacket&, i32 title, std::span<const ResultText>);
void ShowResult(InPacket&, i32 title, std::span<const ResultText>);  // reads the code, too
const ResultText* FindResult(u8 code, std::span<const ResultText>);  // none: it has no row
void TellWait(i64 seconds);                                          // something is locked for as long
