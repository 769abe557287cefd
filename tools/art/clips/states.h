// Which clip the game's animation states play. A list has a line for each state, in the game's order: "STATE CLIP SPEED".
// The game's own speeds are around a quarter; SPEED times that gives how fast the clip runs.
#pragma once
#include "engine/core/types.h"

std::string peopleStates();  // 415 of them, "Unk0" to "Unk414", and what they do while they wait
std::string townsfolkStates();
std::string reaperStates();
std::string tollBarStates();
std::string bowStates();
std::string beastStates(const std::string& beast);
std::string mountStates(const std::string& beast);
std::string companionStates(const std::string& beast, bool flies);
