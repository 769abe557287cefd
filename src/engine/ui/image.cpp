#include "engine/render/sprite.h"
#include "engine/ui/graphic.h"

COMPONENT(Image, Graphic, sprite, filled, fillAmount, keepAspect, grey, tile)
COMPONENT(RawImage, Graphic, texture, keepAspect)
COMPONENT(MeshImage, Graphic)

void Image::setSprite(Ref<Sprite> s) {
  if (sprite == s) return;
  sprite = s;
  if (rect()) rect()->redraw();
}
void Image::setOverride(Ref<Sprite> s) {
  if (override_ == s) return;
  override_ = s;
  if (rect()) rect()->redraw();
}
void Image::setFill(f32 f) {
  f = clamp01(f);
  if (f == fillAmount) return;
  fillAmount = f;
  if (rect()) rect()->redraw();
}
void Image::setNativeSize() {
  if (Sprite* s = shown(); s && rect()) rect()->setExtent(s->size);
}
f32 Image::preferredWidth(const Rect&) { return shown() ? shown()->size.x : 0; }
f32 Image::preferredHeight(const Rect&, f32) { return shown() ? shown()->size.y : 0; }

static Box2 fitted(Box2 room, Vec2 size) {  // in its middle
  if (size.x <= 0 || size.y <= 0) return room;
  Vec2 half = size * (0.5f * std::min(room.size().x / size.x, room.size().y / size.y));
  return {room.center() - half, room.center() + half};
}

void Image::paint(Painter& p, const Rect& r) {
  Box2 b = r.box();
  Sprite* s = shown();
  if (!s && keepAspect) return;  // a picture that isn't there
  if (s && keepAspect) b = fitted(b, s->size);
  if (s && tile > 0) return paintTiles(p, b, *s);
  if (filled >= Fill::Clockwise && fillAmount < 1) return paintRadial(p, b, s);
  Box2 uv = s ? s->place : Box2();
  if (filled != Fill::None && fillAmount < 1) {
    if (fillAmount <= 0) return;
    Vec2 size = b.size(), span = uv.size();
    switch (filled) {
      case Fill::Right: b.max.x = b.min.x + size.x * fillAmount, uv.max.x = uv.min.x + span.x * fillAmount; break;
      case Fill::Left: b.min.x = b.max.x - size.x * fillAmount, uv.min.x = uv.max.x - span.x * fillAmount; break;
      case Fill::Up: b.max.y = b.min.y + size.y * fillAmount, uv.min.y = uv.max.y - span.y * fillAmount; break;
      default: b.min.y = b.max.y - size.y * fillAmount, uv.max.y = uv.min.y + span.y * fillAmount; break;
    }
  } else if (s && s->border != Vec4()) {
    return paintSliced(p, b, *s);
  }
  p.quad(b, uv, color, s ? s->texture.get() : nullptr, grey ? 255 : 0);
}

void Image::paintTiles(Painter& p, Box2 b, const Sprite& s) {
  Vec2 size = b.size();
  bool across = size.x >= size.y;
  f32 length = across ? size.x : size.y;
  int count = std::clamp(saturate<i32>(std::round(length / tile)), 1, 1000);
  for (int i = 0; i < count; ++i) {
    f32 middle = length * (f32(i) + 0.5f) / f32(count);
    Vec2 at = across ? Vec2{b.min.x + middle, b.center().y} : Vec2{b.center().x, b.min.y + middle};
    p.quad({at - s.size * 0.5f, at + s.size * 0.5f}, s.place, color, s.texture.get(), grey ? 255 : 0);
  }
}

// Nine pieces; borders shrink together when the element is smaller than they are.
void Image::paintSliced(Painter& p, Box2 b, const Sprite& s) {
  Vec2 size = b.size(), low{s.border.x, s.border.y}, high{s.border.z, s.border.w};
  auto shrink = [](f32 room, f32& a, f32& c) {
    f32 f = a + c > room ? room / (a + c) : 1;
    a *= f, c *= f;
  };
  f32 u[4] = {s.place.min.x, 0, 0, s.place.max.x}, v[4] = {s.place.max.y, 0, 0, s.place.min.y};
  f32 perX = s.place.size().x / s.size.x, perY = s.place.size().y / s.size.y;
  u[1] = u[0] + low.x * perX, u[2] = u[3] - high.x * perX;
  v[1] = v[0] - low.y * perY, v[2] = v[3] + high.y * perY;
  shrink(size.x, low.x, high.x);
  shrink(size.y, low.y, high.y);
  f32 x[4] = {b.min.x, b.min.x + low.x, b.max.x - high.x, b.max.x}, y[4] = {b.min.y, b.min.y + low.y, b.max.y - high.y, b.max.y};
  for (int j = 0; j < 3; ++j)
    for (int i = 0; i < 3; ++i)
      if (x[i + 1] > x[i] && y[j + 1] > y[j])
        p.quad({{x[i], y[j]}, {x[i + 1], y[j + 1]}}, {{u[i], v[j + 1]}, {u[i + 1], v[j]}}, color, s.texture.get(),
               grey ? 255 : 0);
}

// A fan around the middle, cut by the rectangle.
void Image::paintRadial(Painter& p, Box2 b, const Sprite* s) {
  if (fillAmount <= 0) return;
  constexpr f32 kCorners[] = {0.125f, 0.375f, 0.625f, 0.875f};
  std::vector<f32> stops{0};
  for (f32 c : kCorners)
    if (c < fillAmount) stops.push_back(c);
  stops.push_back(fillAmount);
  u32 c = (color * p.tint.withAlpha(1)).rgba();
  c = c >> 24 | (c >> 8 & 0xFF00) | (c << 8 & 0xFF0000) | c << 24;
  auto vertex = [&](Vec2 at) {  // 0 to 1, y up
    Box2 uv = s ? s->place : Box2();
    return QuadVertex{b.min + b.size() * at,
                      {mix(uv.min.x, uv.max.x, at.x), mix(uv.max.y, uv.min.y, at.y)},
                      c,
                      0,
                      s ? QuadVertex::Sprite : QuadVertex::Plain,
                      0,
                      u8(grey ? 255 : 0),
                      0};
  };
  std::vector<QuadVertex> vertices{vertex({0.5f, 0.5f})};
  std::vector<u32> indices;
  for (f32 stop : stops) {
    f32 angle = stop * 360 * kDegrees, x = std::sin(angle), y = std::cos(angle), longest = std::max(std::abs(x), std::abs(y));
    if (filled == Fill::CounterClockwise) x = -x;
    vertices.push_back(vertex({0.5f + x / longest / 2, 0.5f + y / longest / 2}));
    if (u32 n = u32(vertices.size()); n > 2) indices.insert(indices.end(), {0, n - 2, n - 1});
  }
  p.triangles(vertices, indices, s ? s->texture.get() : nullptr);
}

void RawImage::setTexture(Ref<Texture> t) {
  texture = t;
  if (rect()) rect()->redraw();
}
void RawImage::paint(Painter& p, const Rect& r) {
  bool fits = keepAspect && texture;
  p.quad(fits ? fitted(r.box(), {f32(texture->width), f32(texture->height)}) : r.box(), uv, color, texture.get());
}

void MeshImage::changed() {
  if (rect()) rect()->redraw();
}
void MeshImage::paint(Painter& p, const Rect&) {
  if (!vertices.empty()) p.triangles(vertices, indices, texture.get());
}
