// Conversations of the realm as text. A line is a trigger with the lines that follow from it:
//   game                                  the lines below are about the game server ("connect": the connect server)
//   on NPC_TALK                           when a client sends this
//     send NPC_TALK u8 0 str "Oda Ferrin"
//     after 2 send DAMAGE u32 7 i32 120 -5    seconds later
// Fields are written as their kind (u8 i16 u16 i32 u32 i64 u64 f32 bool str) and one or more values. "#" begins a comment.
#pragma once
#include "realm/realm.h"

void loadScript(Realm&, sv text, sv file);  // throws with file and line
OutPacket parsePacket(sv line, bool game);  // OPCODE fields…
