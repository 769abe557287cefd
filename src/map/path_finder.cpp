#include "map/path_finder.h"

#include "map/world_manager.h"

std::optional<PathFinder::Path> PathFinder::Get(Vec3 from, Vec3 to) {
  auto* grid = WorldManager::Tiles();
  return grid ? the<PathFinder>().FindPath(*grid, from.x, from.z, to.x, to.z) : std::nullopt;
}

void PathFinder::Put(i32 tile, i32 place) {
  _heap[size_t(place)] = tile;
  _nodes[size_t(tile)].place = place;
}
void PathFinder::Rise(i32 place, bool aboveEqualOnes) {
  i32 tile = _heap[size_t(place)], total = _nodes[size_t(tile)].total;
  for (; place > 1; place /= 2) {
    i32 above = _heap[size_t(place / 2)], its = _nodes[size_t(above)].total;
    if (total > its || (total == its && !aboveEqualOnes)) break;
    Put(above, place);
  }
  Put(tile, place);
}
i32 PathFinder::Pop() {
  i32 top = _heap[1], last = _heap.back();
  _heap.pop_back();
  i32 count = i32(_heap.size()) - 1;
  if (count == 0) return top;
  auto total = [&](i32 place) { return _nodes[size_t(_heap[size_t(place)])].total; };
  Put(last, 1);
  for (i32 at = 1;;) {  // equal ones below rise, the right one before the left
    i32 next = at;
    if (2 * at <= count && total(at) >= total(2 * at)) next = 2 * at;
    if (2 * at + 1 <= count && total(next) >= total(2 * at + 1)) next = 2 * at + 1;
    if (next == at) break;
    i32 lower = _heap[size_t(next)], upper = _heap[size_t(at)];
    Put(lower, at), Put(upper, next);
    at = next;
  }
  return top;
}

std::optional<PathFinder::Path> PathFinder::FindPath(const TileGrid& grid, f32 sX, f32 sY, f32 tX, f32 tY) {
  auto isOn = [](f32 v) { return v >= 0 && v < kSize; };
  if (!isOn(sX) || !isOn(sY) || !isOn(tX) || !isOn(tY)) return std::nullopt;
  auto tileOf = [](i32 x, i32 y) { return x * kSize + y; };
  const i32 tx = i32(tX), ty = i32(tY), start = tileOf(i32(sX), i32(sY)), target = tileOf(tx, ty);
  if (start == target) return std::nullopt;

  _nodes.assign(kTiles, {});
  _heap.assign(1, 0);
  _heap.push_back(start);
  _nodes[size_t(start)].place = 1;
  while (_heap.size() > 1) {
    i32 from = Pop();
    Node& node = _nodes[size_t(from)];
    node.state = Node::Closed;
    i32 px = from / kSize, py = from % kSize;
    for (i32 y = std::max(py - 1, 0); y <= std::min(py + 1, kSize - 1); ++y)
      for (i32 x = std::max(px - 1, 0); x <= std::min(px + 1, kSize - 1); ++x) {
        i32 tile = tileOf(x, y);
        Node& next = _nodes[size_t(tile)];
        if (next.state == Node::Closed || (tile != target && !grid.IsWalkable(x, y))) continue;
        i32 cost = node.cost + (x != px && y != py ? GCOST_HIGH : GCOST_LOW);
        bool fresh = next.state == Node::Untouched;
        if (!fresh && cost >= next.cost) continue;
        next.cost = cost, next.parent = from;
        next.total = cost + GCOST_LOW * (std::abs(x - tx) + std::abs(y - ty));
        if (fresh) {
          next.state = Node::Open;
          next.place = i32(_heap.size());
          _heap.push_back(tile);
        }
        Rise(next.place, fresh);
      }
    if (_nodes[size_t(target)].state != Node::Open) continue;

    Path path;
    for (i32 tile = target; tile != start; tile = _nodes[size_t(tile)].parent)
      if (tile != target || grid.IsWalkable(tx, ty)) path.push_back({f32(tile / kSize) + 0.5f, f32(tile % kSize) + 0.5f});
    std::ranges::reverse(path);
    return path;
  }
  return std::nullopt;
}
