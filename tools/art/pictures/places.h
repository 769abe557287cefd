#pragma once
#include "pictures/stage.h"

void drawPlaces(Stage&, const std::filesystem::path& to);  // as the game's camera sees them
