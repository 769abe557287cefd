// Packets as text, for the realm's scripts and the gallery's samples: NPC_TALK u8 0 str "Oda Ferrin"
// Fields are written as their kind (u8 i16 u16 i32 u32 i64 u64 f32 bool str) and one or more values.
// "item 7183", "item 7183 20 +9" is a plain item with its amount and level, "emblem" a guild's 64 cells as in EmblemOf.
#pragma once
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "net/packet.h"

OutPacket ParsePacket(sv line, bool game);  // throws with what is wrong
template <class Code>
Code CodeNamed(sv name) {
  Code code;
  if (!parse(name, code)) throw std::runtime_error(str(name, " is no opcode"));
  return code;
}
Bytes EmblemOf(sv rows);  // from the top, a hexadecimal digit a cell
sv TakeWord(sv& line);    // the first one, or a text in quotation marks, without them
