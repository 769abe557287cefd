// A map as its players carry it: seen from above, flat and clear enough to be read at the size of a hand.
#pragma once
#include "places/map.h"

// Four pixels a tile, north (z) on top. heights: at the corners of all tiles; weights: of the ground's layers, four a tile.
Picture drawMap(const Map&, std::span<const f32> heights, const Picture& weights, std::span<const Grown>);
