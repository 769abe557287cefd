#include "engine/render/sprite.h"

#include "engine/core/client.h"
#include "engine/render/registry.h"

Texture* Texture::find(sv n) { return the<Pictures>().textures.find(n); }
Sprite* Sprite::find(sv n) { return the<Pictures>().sprites.find(n); }

void Texture::touch(int x, int y, int w, int h) {
  if (dirty.width == 0) {
    dirty = {x, y, w, h};
    return;
  }
  int right = std::max(dirty.x + dirty.width, x + w), bottom = std::max(dirty.y + dirty.height, y + h);
  dirty.x = std::min(dirty.x, x), dirty.y = std::min(dirty.y, y);
  dirty.width = right - dirty.x, dirty.height = bottom - dirty.y;
}

f32 alphaAt(const Sprite& s, Vec2 at) {
  Texture* t = s.texture.get();
  if (!t) return 1;
  if (t->alpha.empty() && t->load) {
    Picture p = t->load();
    t->alpha.resize(size_t(p.width) * size_t(p.height));
    for (size_t i = 0; i < t->alpha.size(); ++i) t->alpha[i] = p.pixels[i * 4 + 3];
  }
  if (t->alpha.size() != size_t(t->width) * size_t(t->height) || t->alpha.empty()) return 1;
  i32 x = saturate<i32>(mix(s.place.min.x, s.place.max.x, at.x) * f32(t->width));
  i32 y = saturate<i32>(mix(s.place.max.y, s.place.min.y, at.y) * f32(t->height));
  x = std::clamp(x, 0, t->width - 1), y = std::clamp(y, 0, t->height - 1);
  return f32(t->alpha[size_t(y) * size_t(t->width) + size_t(x)]) / 255;
}
