// What can be seen: the base of images, texts and meshes, and the painter that takes their triangles.
#pragma once
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "engine/ui/rect.h"

class Painter {  // coordinates are those of the element: origin at its pivot, y up
 public:
  void quad(Box2 place, Box2 uv, Color, Texture*, u8 gray = 0);  // without a texture: plain colour
  void triangles(std::span<const QuadVertex>, std::span<const u32> indices, Texture*);

  // Many boxes at once: room for them, placed by boxSpace() from the element's units; then how many of them it became.
  QuadBox* boxes(size_t most);
  Affine2 boxSpace() const { return upright ? toCanvas : Affine2(); }
  void drawBoxes(size_t count, Texture*);

  Affine2 toCanvas;     // units of the canvas that is being drawn
  bool upright = true;  // false: boxes become triangles, as the element is turned, or wants to change its corners
  Color tint;           // alpha of the groups, tint of the graphic
  Box2 clip;
  Ref<Material> material;
  QuadList* list = nullptr;
  bool incomplete = false;  // glyphs are still being made: the canvas paints again when they are there

 private:
  QuadBatch& batch(Texture*, bool ofBoxes);
  size_t firstBox_ = 0;
};

struct HitFilter : Component {  // narrows where a graphic takes pointers; Around: to where no other control is
  ENUM_IN_CLASS(Shape, Rectangle, Circle, Pixels, Never, Around)
  Shape shape = Shape::Circle;
  f32 scale = 1;     // of the rectangle; above 1 for fingers
  f32 alpha = 0.1f;  // Pixels: least alpha of the sprite
  virtual bool hits(const Rect&, Vec2 local) const;
};

struct VertexModifier : Component {  // outline, gradient, flip … change what a graphic on the same object has painted
  virtual void modify(const Rect&, QuadList&, size_t firstVertex, size_t firstIndex) { (void)firstVertex, (void)firstIndex; }
  void onEnable() override;
  void onDisable() override;
};

struct Graphic : Component {
  Color color;
  bool hits = true;  // takes pointers
  Ref<Material> material;

  void setColor(Color);
  void setAlpha(f32 a) { setColor(color.withAlpha(a)); }
  void setMaterial(Ref<Material>);
  void fade(Color to, f32 seconds, bool alphaToo = true, bool colorToo = true);  // a second tint, unscaled in time
  Color tint() const { return tint_; }

  virtual void paint(Painter&, const Rect&) {}
  virtual f32 preferredWidth(const Rect&) { return 0; }
  virtual f32 preferredHeight(const Rect&, f32 width) { return (void)width, 0; }

  void onEnable() override;
  void onDisable() override { onEnable(); }

 protected:
  Rect* rect() const { return Rect::of(object); }

 private:
  Routine fadeC(Color to, f32 seconds);
  Color tint_;
  RoutineHandle fading_;
};

struct Image : Graphic {
  ENUM_IN_CLASS(Fill, None, Right, Left, Up, Down, Clockwise, CounterClockwise)  // where it grows; circles start on top
  Ref<Sprite> sprite;
  Fill filled = Fill::None;
  f32 fillAmount = 1;  // 0 to 1
  bool keepAspect = false;
  bool grey = false;
  f32 tile = 0;  // units: the sprite is repeated at this distance, rounded to whole ones; 0: once

  void setSprite(Ref<Sprite>);
  void setOverride(Ref<Sprite>);  // shown in place of the sprite until it is none
  Sprite* shown() const { return override_ ? override_.get() : sprite.get(); }
  void setFill(f32);
  void setNativeSize();

  void paint(Painter&, const Rect&) override;
  f32 preferredWidth(const Rect&) override;
  f32 preferredHeight(const Rect&, f32) override;

 private:
  void paintTiles(Painter&, Box2, const Sprite&);
  void paintSliced(Painter&, Box2, const Sprite&);
  void paintRadial(Painter&, Box2, const Sprite*);
  Ref<Sprite> override_;
};

struct RawImage : Graphic {  // a texture made from pixels, from a download, or drawn by a camera
  Ref<Texture> texture;
  Box2 uv{{0, 0}, {1, 1}};
  bool keepAspect = false;
  void setTexture(Ref<Texture>);
  void paint(Painter&, const Rect&) override;
};

struct MeshImage : Graphic {  // own triangles in units of the element, e.g. radar charts
  std::vector<QuadVertex> vertices;
  std::vector<u32> indices;
  Ref<Texture> texture;
  void changed();
  void paint(Painter&, const Rect&) override;
};
