// The local player's way over the tiles, in eight directions. Of equally short ways the same one is found each time: the order
// in which neighbours are looked at and the rules of the heap decide.
#pragma once
#include "map/tile_grid.h"

class PathFinder {  // the<PathFinder>(): its arrays are used again by each search
 public:
  static constexpr i32 GCOST_LOW = 10, GCOST_HIGH = 18;  // a straight and a diagonal step

  using Path = std::vector<Vec2>;                      // middles of tiles, without the first one; a blocked target is left out
  static std::optional<Path> Get(Vec3 from, Vec3 to);  // on the map that is there; none when there is no way

  std::optional<Path> FindPath(const TileGrid&, f32 sX, f32 sY, f32 tX, f32 tY);

 private:
  static constexpr i32 kSize = TileGrid::MAP_SIZE, kTiles = kSize * kSize;
  struct Node {
    enum State : u8 { Untouched, Open, Closed };
    i32 cost, total;    // from the start; with the guess of what is still ahead
    i32 parent, place;  // tile; on the heap, counted from 1
    State state;
  };
  void Put(i32 tile, i32 place);
  void Rise(i32 place, bool aboveEqualOnes);
  i32 Pop();
  std::vector<Node> _nodes;
  std::vector<i32> _heap;  // tiles; the first is not used
};
