// Where an element stands on its canvas: anchors and pivot are fractions from the lower left, positions are units, y up.
#pragma once
#include "engine/core/object.h"
#include "engine/render/quads.h"

struct Canvas;
struct Graphic;
struct CanvasGroup;
struct Mask;
struct Layout;
struct ContentFit;
struct PointerTarget;

struct Anchor {  // "0 1" or "left bottom right top"
  Vec2 min{0, 1}, max{0, 1};
  bool operator==(const Anchor&) const = default;
};
bool parse(sv, Anchor&);

struct Rect : Component {
  // As templates write them; in code use the setters.
  Vec2 at;    // from the anchor to the pivot
  Vec2 size;  // with stretching anchors: the difference to their span
  Anchor anchor;
  Vec2 pivot{0, 1};
  std::string place;  // a row of the HUD table, in place of the four above

  void setAt(Vec2);
  void setSize(Vec2);  // of the field: see setExtent for the real one
  void setAnchor(Anchor);
  void setPivot(Vec2);   // the element moves, its position stays
  void setExtent(Vec2);  // real width and height with the current anchors
  void setWidth(f32 w) { setExtent({w, extent().y}); }
  void setHeight(f32 h) { setExtent({extent().x, h}); }
  void layOut(Vec2 size);  // as its layout has room for it now; its own size is kept
  Vec2 ownSize() const { return {own_.x < 0 ? size.x : own_.x, own_.y < 0 ? size.y : own_.y}; }

  Vec2 extent() const { return box().size(); }  // real width and height
  Box2 box() const;                             // around the own pivot
  Affine2 toCanvas() const;                     // own units (origin: pivot) -> units of the root canvas
  void corners(Vec2 (&out)[4]) const;           // on the root canvas: lower left, upper left, upper right, lower right
  bool contains(Vec2 canvasPoint) const;
  Vec2 toLocal(Vec2 canvasPoint) const { return toCanvas().inverse() * canvasPoint; }

  Canvas* canvas() const;  // nearest at or above
  Rect* parent() const;    // nearest above
  void redraw() const;     // its canvas draws anew
  void relayout() const;   // layouts around it run again, too

  static Rect* of(const SceneObject* o) { return o ? static_cast<Rect*>(o->placed()) : nullptr; }

  struct Parts {  // the other components of the object that matter here, looked up once
    Graphic* graphics[3] = {};
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;
    Layout* layout = nullptr;
    ContentFit* fit = nullptr;
    bool modified = false;  // by a VertexModifier
    PointerTarget* targets[4] = {};
  };
  const Parts& parts() const {
    if (partsSeen_ != object->componentChanges()) findParts();
    return parts_;
  }

  void onCreate() override;
  void onPlace() override;

 private:
  void findParts() const;
  void update() const;
  Vec2 own_{-1, -1};      // what the layout has changed
  mutable u64 seen_ = 0;  // state of all placements when the two below were computed
  mutable Box2 box_;
  mutable Affine2 toCanvas_;
  mutable u32 partsSeen_ = ~0u;
  mutable Parts parts_;
};
