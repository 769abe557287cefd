#include "ui/camera_places.h"

#include "engine/core/client.h"
#include "engine/ui/canvas.h"

COMPONENT(UICanvasAnchorToCamera, Component, m_Camera, m_Vertical, m_Horizontal, m_RectTransform)
COMPONENT(UICanvasAspectResize, Component, m_Camera, m_RectTransform)

void UICanvasAnchorToCamera::onLateFrame() {
  if (!m_Camera || !m_RectTransform) return;
  Vec2 pixel = m_Camera->pixels() * Vec2{m_Horizontal, m_Vertical};
  if (Rect* r = Rect::of(m_RectTransform.get())) {
    Vec2 at = the<Canvases>().toUnits(pixel);
    Rect* frame = r->parent();
    r->setAnchor({{0, 0}, {0, 0}});
    r->setAt(frame ? frame->toLocal(at) - frame->box().min : at);
    return;
  }
  Ray ray = m_Camera->rayAt(pixel);
  f32 from = m_Camera->pixelOf(ray.from).z, step = m_Camera->pixelOf(ray.from + ray.way).z - from;
  if (step > 0) m_RectTransform->setPosition(ray.from + ray.way * ((m_Camera->farPlane - from) / step));
}
void UICanvasAspectResize::onLateFrame() {
  Rect* r = Rect::of(m_RectTransform.get());
  if (!m_Camera || !r) return;
  Vec2 picture = m_Camera->pixels();
  if (picture.y > 0) r->setWidth(r->extent().y * picture.x / picture.y);
}
