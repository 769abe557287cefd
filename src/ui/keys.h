// What keys do on desktops. Whoever acts on one asks here; the page of the settings and the names of buttons tell the same rows.
#pragma once
#include "engine/core/parse.h"
#include "engine/platform/input.h"

ENUM(KeyUse, None, Walk, Skill, Loot, Fight, Gear, Pets, Stats, Skills, MasterTree, GrandTree, Write, Earlier, Addressee,
     ChatSize, ChatGround, Close)

namespace Keys {
enum class Modifier : u8 { Any, None, Control, Alt, Shift };  // Any: whatever else is held
struct Row {
  KeyUse use;
  i32 text;               // what it does
  std::vector<Key> keys;  // one a choice
  Modifier modifier = Modifier::Any;
  i32 name = 0;  // of several keys, or of one that has a word
};
std::span<const Row> All();
const Row& Of(KeyUse);
// Those that move the player, use skills and open windows rest while somebody writes or a form is in front.
i32 Pressed(KeyUse);  // which of its keys went down in this frame and nobody has taken it; -1: none
inline bool IsPressed(KeyUse u) { return Pressed(u) >= 0; }
bool Take(KeyUse);  // it is pressed, and nobody else gets it
bool IsHeld(KeyUse, size_t which);
bool IsHeld(KeyUse);
std::string NameOf(KeyUse);  // "Shift + T"; empty on phones
}  // namespace Keys
