#include "engine/render/sprite.h"

#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/worker.h"
#include "engine/render/graphics.h"
#include "engine/text/layout.h"

Texture* Texture::find(sv n) { return static_cast<Texture*>(findAsset(n, EntryType::Texture)); }
Sprite* Sprite::find(sv n) { return static_cast<Sprite*>(findAsset(n, EntryType::Sprite)); }

static const AssetMaker textures{EntryType::Texture, [](const Bundle::Entry& e, Contents& c) -> std::unique_ptr<Asset> {
                                   auto t = std::make_unique<Texture>();
                                   if (!pictureSize(e.bytes, t->width, t->height)) throw std::runtime_error("no picture");
                                   t->load = [keep = c.kept(), bytes = e.bytes] { return readPicture(bytes); };
                                   t->slow = true;
                                   return t;
                                 }};
static const AssetMaker sprites{EntryType::Sprite, [](const Bundle::Entry& e, Contents& c) -> std::unique_ptr<Asset> {
                                  SpriteEntry from = readSprite(e.bytes);
                                  auto s = std::make_unique<Sprite>();
                                  s->texture = static_cast<Texture*>(c.find(from.texture, EntryType::Texture));
                                  s->place = {{from.left, from.top}, {from.right, from.bottom}};
                                  s->size = {from.width, from.height};
                                  s->border = {from.border[0], from.border[1], from.border[2], from.border[3]};
                                  return s;
                                }};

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
    auto read = [](const std::function<Picture()>& load) {
      Picture p = load();
      std::vector<u8> alpha(p.pixels.size() / 4);
      for (size_t i = 0; i < alpha.size(); ++i) alpha[i] = p.pixels[i * 4 + 3];
      return alpha;
    };
    if (!t->slow || !the<Graphics>().ready() || the<Glyphs>().wait) {
      t->alpha = read(t->load);
    } else if (!std::exchange(t->readsAlpha, true)) {
      auto alpha = std::make_shared<std::vector<u8>>();
      the<Worker>().run([=, load = t->load] { *alpha = read(load); },
                        [alpha, to = Ref<Texture>(t)] {
                          if (to) to->alpha = std::move(*alpha);
                        });
    }
  }
  if (t->alpha.size() != size_t(t->width) * size_t(t->height) || t->alpha.empty()) return 1;
  i32 x = saturate<i32>(mix(s.place.min.x, s.place.max.x, at.x) * f32(t->width));
  i32 y = saturate<i32>(mix(s.place.max.y, s.place.min.y, at.y) * f32(t->height));
  x = std::clamp(x, 0, t->width - 1), y = std::clamp(y, 0, t->height - 1);
  return f32(t->alpha[size_t(y) * size_t(t->width) + size_t(x)]) / 255;
}
