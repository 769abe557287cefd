#pragma once
#include "engine/core/types.h"

// Pictures of everything that lies in the folder, to be looked at after a change.
void drawPictures(const std::filesystem::path& made, const std::filesystem::path& to);
