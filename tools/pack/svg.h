#pragma once
#include "engine/render/sprite.h"

struct Drawn {
  Picture picture;
  f32 width, height;  // units
};
Drawn drawSvg(const std::filesystem::path&, f32 scale);  // throws when the file is none
