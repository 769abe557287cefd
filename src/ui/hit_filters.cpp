#include "ui/hit_filters.h"

#include "engine/core/fields.h"

COMPONENT(UIMaskRaycastFilter, HitFilter, m_Image, m_Sprite, m_AlphaTreshold)
COMPONENT(UIRectangularRaycastFilter, HitFilter, m_Offset, m_Borders, m_ScaleX, m_ScaleY)
COMPONENT(UICircularRaycastFilter, HitFilter, m_RadiusInPercents, m_Radius, m_Offset)
COMPONENT(UIIgnoreRaycast, HitFilter)

// A place along one side of a sliced picture -> a fraction of the sprite: corners keep their size, the middle stretches.
static f32 throughBorders(f32 at, f32 length, f32 sprite, f32 before, f32 after) {
  if (length <= 0 || sprite <= 0) return 0;
  if (at < before) return at / sprite;
  if (at > length - after) return 1 - (length - at) / sprite;
  f32 middle = length - before - after;
  return (before + (middle > 0 ? (at - before) / middle : 0.f) * (sprite - before - after)) / sprite;
}
bool UIMaskRaycastFilter::hits(const Rect& r, Vec2 p) const {
  Box2 b = r.box();
  if (!m_Image || !m_Sprite || !b.contains(p)) return false;
  const Sprite& s = *m_Sprite;
  Vec2 at = p - b.min, size = b.size();
  Vec2 in{throughBorders(at.x, size.x, s.size.x, s.border.x, s.border.z),
          throughBorders(at.y, size.y, s.size.y, s.border.y, s.border.w)};
  return alphaAt(s, in) >= m_AlphaTreshold;
}
bool UIRectangularRaycastFilter::hits(const Rect& r, Vec2 p) const {
  Box2 b = r.box();
  Vec2 half{b.size().x / 2 * m_ScaleX, b.size().y / 2 * m_ScaleY}, from = p - b.center() - m_Offset;
  return from.x >= -half.x + m_Borders.x && from.x <= half.x - m_Borders.z && from.y >= -half.y + m_Borders.y &&
         from.y <= half.y - m_Borders.w;
}
bool UICircularRaycastFilter::hits(const Rect& r, Vec2 p) const {
  Box2 b = r.box();
  f32 radius = m_RadiusInPercents ? length(b.size()) / 2 * m_Radius / 100 : m_Radius;
  return radius > 0 && distance(p, b.center() + m_Offset) <= radius;
}
