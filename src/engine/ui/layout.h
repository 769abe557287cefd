// Layouts place their children: rows, columns, grids. Widths are settled before heights, so that wrapped texts fit.
#pragma once
#include "engine/ui/rect.h"

struct LayoutElement : Component {  // what an element asks of the layout above it; below 0: as its content says
  Vec2 least{-1, -1}, preferred{-1, -1};
  Vec2 flexible{0, 0};   // shares of what is left over
  bool ignored = false;  // stands where it wants
  void onEnable() override;
  void onDisable() override { onEnable(); }
};

struct Layout : Component {
  Vec4 padding;  // left, bottom, right, top
  virtual f32 preferredWidth() { return 0; }
  virtual f32 preferredHeight() { return 0; }  // with the widths as they are
  virtual void placeWidths() {}
  virtual void placeHeights() {}
  void onEnable() override;
  void onDisable() override { onEnable(); }

 protected:
  std::vector<Rect*> items() const;  // active children that take part
  Vec2 extent() const;
};

struct LineLayout : Layout {  // children one after the other
  f32 gap = 0;
  bool stretch = true;  // across the line: children take the whole breadth
  bool fill = false;    // along the line: what is left over goes to flexible children, or to all alike
  Vec2 align{0, 1};     // where the children stand when there is room, from the lower left
};
struct Row : LineLayout {
  f32 preferredWidth() override;
  f32 preferredHeight() override;
  void placeWidths() override;
  void placeHeights() override;
};
struct Column : LineLayout {  // from the top
  f32 preferredWidth() override;
  f32 preferredHeight() override;
  void placeWidths() override;
  void placeHeights() override;
};
struct Grid : Layout {  // from the upper left, row by row
  Vec2 cell{96, 96}, gap{8, 8};
  i32 columns = 0;  // 0: as many as fit
  f32 preferredWidth() override;
  f32 preferredHeight() override;
  void placeWidths() override;
  void placeHeights() override;

 private:
  size_t across() const;
};

struct ContentFit : Component {  // the element takes the size that its layout, text or picture prefers
  bool width = false, height = true;
  Vec2 most{1e9f, 1e9f};
};

f32 preferredWidth(const Rect&);
f32 preferredHeight(const Rect&);
void runLayouts(const SceneObject& top);  // both passes for everything below, nested canvases excepted
