// Canvases: what they hold is drawn in hierarchy order, last sibling on top. A canvas keeps its triangles until something
// in it changes, so a still window costs nothing. Nested ones (each window has one) are kept apart.
#pragma once
#include "engine/ui/rect.h"

struct Texture;

struct Canvas : Component {
  i32 order = 0;  // among root canvases

  bool isRoot() const;
  Vec2 rootSize() const;  // units, of the display it stands on
  void redraw() { drawn_ = false; }
  void relayout() { drawn_ = laidOut_ = false; }

  void onEnable() override { relayoutAbove(); }
  void onDisable() override { relayoutAbove(); }

 private:
  friend class Canvases;
  friend struct Drawing;
  void relayoutAbove();
  struct Hole {  // a nested canvas is drawn before this batch
    u32 batch;
    Ref<Canvas> canvas;
  };
  QuadList quads_;
  std::vector<Hole> holes_;
  bool drawn_ = false, laidOut_ = false;
  u32 glyphs_ = 0, epoch_ = 0;  // of the glyph atlas it was drawn with; glyphs_ only while some are missing
};

struct CanvasGroup : Component {  // for everything below: what is written here is inherited
  f32 alpha = 1;                  // as its owner wishes; nothing in the engine writes it
  bool interactable = true, blocksHits = true;
  bool ignoresParents = false;
  bool ignoreHits = false;  // pointers go through, e.g. a dragged picture

  void setAlpha(f32);
  void setDim(f32);  // by the control on the same element, while it can't be used
  f32 shownAlpha() const { return std::min(alpha, dim_); }
  void setInteractable(bool);
  void setBlocksHits(bool v) { blocksHits = v; }
  static bool interactableAt(const SceneObject*);

 private:
  f32 dim_ = 1;
};

struct Mask : Component {  // children are cut at the own rectangle, and get no pointer outside it
  Vec4 inset;              // left, bottom, right, top
};

struct SizeWatch : Component {  // tells of each new size of its element, once the layouts of the frame are done
  Signal<Vec2> onResize;
  void onEnable() override;
  void onDisable() override;

 private:
  friend class Canvases;
  Vec2 size_{-1, -1};
};

struct PointerCaster : Component {};  // beside a canvas: while it is off, nothing in the canvas takes pointers

struct HudPlace {
  Vec2 at, size;
  Anchor anchor;
  Vec2 pivot;
};
struct HudPiece {  // a piece that one kind of device lacks has no place there, and elements made for it go at once
  std::optional<HudPlace> phone, desktop;
};

class Canvases : public Thing {  // the<Canvases>()
 public:
  Canvases();

  // The display: pixels, the rectangle without cut-outs, phone or desktop reference.
  void setDisplay(Vec2 pixels, Box2 safe, bool phone);
  Vec2 size() const { return size_; }  // of every root canvas, in units
  f32 pixelsPerUnit() const { return scale_; }
  Vec2 toUnits(Vec2 pixel) const { return (pixel - offset_) / scale_; }  // pixels count from the lower left
  Vec2 pixels() const { return pixels_; }                                // the whole display
  Vec2 toPixels(Vec2 units) const { return units * scale_ + offset_; }
  Affine2 unitsToPixels() const { return {scale_, 0, 0, scale_, offset_.x, offset_.y}; }

  std::map<std::string, HudPiece, std::less<>> hud;
  const HudPlace* hudPlace(const HudPiece& p) const {
    return (phone_ ? p.phone : p.desktop) ? &*(phone_ ? p.phone : p.desktop) : nullptr;
  }

  struct Item {  // some batches of one canvas, in drawing order
    const QuadList* quads;
    u32 firstBatch, batchCount;
    Affine2 toCanvas;
  };
  const std::vector<Item>& items() const { return items_; }
  void update();  // layouts, triangles of what changed, the order; by the frame at Moment::Layout

  const std::vector<Ref<Canvas>>& roots();     // lowest first
  void forgetRoots() { rootsKnown_ = false; }  // a canvas has come, gone or moved

 private:
  friend struct SizeWatch;
  void collect(Canvas&);
  std::vector<Ref<SizeWatch>> watches_;
  Vec2 size_{2560, 1440}, offset_, pixels_{1280, 720};
  f32 scale_ = 0.5f;
  bool phone_ = false, rootsKnown_ = false;
  std::vector<Ref<Canvas>> roots_;
  std::vector<Item> items_;
};
