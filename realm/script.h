// Conversations of the realm as text. A line is a trigger with the lines that follow from it:
//   game                                  the lines below are about the game server ("connect": the connect server)
//   on NPC_TALK                           when a client sends this; with fields: when it begins with them (the last that fits)
//     send NPC_TALK u8 0 str "Oda Ferrin"
//     after 2 send DAMAGE u32 7 i32 120 -5    seconds later
//   sometimes 5 PARTY_REQUEST             every fifth time, in place of the usual answer
//   also DUEL_REQUEST                     after the usual answer
//   town 20 400                           when a character of such a level has come to Ringwell Square: each line once a
//   character view 20 400                           the same, but anew with each link: how things look there
// Packets are written as in net/packet_text.h; "u32 me" is the unit of whom they go to, and
// "words 205512" a string: that text in their language. "#" begins a comment.
#pragma once
#include "net/packet_text.h"
#include "realm/realm.h"

void loadScript(Realm&, sv text, sv file);  // throws with file and line
