#include "social/guild_emblem.h"

#include "engine/core/client.h"

namespace {
using Cells = std::array<u8, GuildEmblemColor::kCells>;
struct Drawn {
  Texture texture;
  Sprite sprite;
};
struct Emblems {  // the<Emblems>()
  std::map<Cells, Drawn> all;
};

Drawn& drawn(GuildEmblemColor::Emblem emblem) {
  Cells cells{};
  std::copy_n(emblem.begin(), std::min(emblem.size(), cells.size()), cells.begin());
  auto [at, isNew] = the<Emblems>().all.try_emplace(cells);
  Drawn& d = at->second;
  if (!isNew) return d;
  d.texture.width = d.texture.height = 8;
  d.texture.smooth = false;
  d.texture.load = [cells] {
    Picture p{8, 8, {}};
    for (size_t i = 0; i < cells.size(); ++i) {
      u32 c = GuildEmblemColor::GetColor(cells[(7 - i / 8) * 8 + i % 8]).rgba();
      for (int shift : {24, 16, 8, 0}) p.pixels.push_back(u8(c >> shift));
    }
    return p;
  };
  d.sprite.texture = &d.texture;
  d.sprite.place = {{0, 0}, {1, 1}};
  d.sprite.size = {8, 8};
  return d;
}
}  // namespace

Color GuildEmblemColor::GetColor(i32 id) {
  constexpr u32 clear = 0xFFFFFF00;
  constexpr u32 palette[] = {clear,      0x000000FF, 0x818281FF, 0xFFFFFFFF, 0xFF0000FF, 0xFF8200FF, 0xFFFF00FF, 0x81FF00FF,
                             0x00FF00FF, 0x00FF81FF, 0x00FFFFFF, 0x0082FFFF, 0x0000FFFF, 0x8100FFFF, 0xFF00FFFF, 0xFF0081FF};
  return colorOf(id >= 0 && size_t(id) < std::size(palette) ? palette[id] : clear);
}
Texture* GuildEmblemColor::CreateEmblemTexture(Emblem e) { return &drawn(e).texture; }
Sprite* GuildEmblemColor::CreateEmblemSprite(Emblem e) { return &drawn(e).sprite; }
