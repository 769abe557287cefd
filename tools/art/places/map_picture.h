// A map as its players carry it: seen from above, flat and clear enough to be read at the size of a hand.
#pragma once
#include "places/map.h"

struct MapSurvey {  // what is known of it by then
  const Map& map;
  std::span<const f32> heights;  // at the corners of all tiles
  std::span<const u8> tiles;     // what TileType says, in rows along x
  const Picture& weights;        // of the ground's layers, four a tile
  std::span<const Grown> grown;
};
Picture drawMap(const MapSurvey&);  // four pixels a tile, north (z) on top
