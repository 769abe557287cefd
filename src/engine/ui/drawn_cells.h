// Where the interface is drawn, in coarse cells: what belongs to the world keeps off there.
#pragma once
#include "engine/ui/canvas.h"

class DrawnCells : public Thing {  // the<DrawnCells>()
 public:
  DrawnCells();
  bool any(const Box2& units) const;  // something is drawn there; veils over most of the display don't count

 private:
  void refresh();
  void mark(Vec2 low, Vec2 high);
  std::vector<u8> cells_;  // in rows, from below
  i32 columns_ = 0, rows_ = 0;
};
