// Makes what a bundle holds findable by name: textures, sprites, materials, templates.
#pragma once
#include "engine/bundle/bundle.h"

// Trusted ones ship with the program. What was opened stays until closeContents; opening a name again replaces it.
void openContents(std::shared_ptr<Bundle>, bool trusted);
void closeContents(const Bundle&);

// The place of a sprite in its atlas, as the packer writes it.
struct SpriteEntry {
  std::string texture;
  f32 left, top, right, bottom;   // 0 to 1, y down
  f32 width, height;              // units
  f32 border[4];                  // left, bottom, right, top
};
std::vector<u8> write(const SpriteEntry&);
SpriteEntry readSprite(std::span<const u8>);
