// Shapes that take pointers in place of an element's rectangle; while they are off, all of it does.
#pragma once
#include "engine/ui/graphic.h"

struct UIMaskRaycastFilter : HitFilter {  // where the picture is not transparent
  Ref<Image> m_Image;
  Ref<Sprite> m_Sprite;
  f32 m_AlphaTreshold = 0.01f;
  bool hits(const Rect&, Vec2 local) const override;
};
struct UIRectangularRaycastFilter : HitFilter {
  Vec2 m_Offset;
  Vec4 m_Borders;  // left, bottom, right, top: taken away
  f32 m_ScaleX = 1, m_ScaleY = 1;
  bool hits(const Rect&, Vec2 local) const override;
};
struct UICircularRaycastFilter : HitFilter {
  bool m_RadiusInPercents = true;  // of the way from the middle to a corner
  f32 m_Radius = 70;
  Vec2 m_Offset;
  bool hits(const Rect&, Vec2 local) const override;
};
struct UIIgnoreRaycast : HitFilter {
  bool hits(const Rect&, Vec2) const override { return false; }
};
