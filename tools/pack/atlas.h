// One texture with many sprites, highest first in shelves.
#pragma once
#include "engine/bundle/contents.h"
#include "svg.h"

struct AtlasBuilder {
  struct One {
    std::string name;
    Drawn drawn;
    f32 border;
  };
  std::vector<One> sprites;
  void pack(BundleWriter&, const std::string& textureName) const;
};
