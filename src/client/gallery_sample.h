// What a window shows in the gallery stands beside its template, in NAME.sample, one step a line:
//   game NOTIFICATION_LIST i32 1 3 …      a packet as the game server would send it
//   connect ANNOUNCEMENT_DATA …           one of the connect server
//   enter                                 the player is in the world, not among the screens before it
//   me NAME                               the player has a unit, with the number 1
//   class BYTE                            what the player's character is, as CharacterClass has it
//   close                                 for windows that open by themselves when their packet comes
//   open                                  for those that close themselves meanwhile
//   with NAME                             another window that it is used beside
//   at X Z                                where the player stands, on the map of Thornwater
//   target INDEX                          whom the player has chosen
//   raise CHANNEL [VALUE]                 an event, without a value, with a number or with words
//   picture OBJECT FILE                   in place of a download; FILE: from content/
//   text OBJECT WORDS | show OBJECT | hide OBJECT | click NAME | type FIELD TEXT
#pragma once
#include "engine/core/object.h"

std::filesystem::path sampleOf(sv name);  // empty: it has none
void signIn();                            // what windows find when the player has come through the sign-in screen
void playSample(sv name, SceneObject& canvas, bool packetsOnly = false);
