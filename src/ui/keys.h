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
std::span<const Row> all();
const Row& of(KeyUse);
i32 pressed(KeyUse);  // which of its keys went down in this frame; -1: none
inline bool isPressed(KeyUse u) { return pressed(u) >= 0; }
bool isHeld(KeyUse, size_t which);
bool isHeld(KeyUse);
std::string nameOf(KeyUse);  // "Shift + T"; empty on phones
}  // namespace Keys
