// Textures with many sprites each, highest first in shelves. Large pictures, of which few are seen at a time, keep a texture of
// their own.
#pragma once
#include "engine/bundle/contents.h"
#include "svg.h"

struct AtlasBuilder {
  struct One {
    std::string name;
    Drawn drawn;
    f32 border;
    bool alone = false;  // wants a texture of its own
  };
  std::vector<One> sprites;
  void pack(BundleWriter&, const std::string& textureName) const;
};
