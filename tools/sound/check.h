// Finds what would disturb, and prints a table of facts: clips as the game decodes them, and the scores.
#pragma once
#include "clips/clip.h"

int checkClips(const Clips&, const std::filesystem::path& folder);  // how many faults
int checkScores();
