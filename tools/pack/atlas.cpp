#include "atlas.h"

#include "engine/core/log.h"

void AtlasBuilder::pack(BundleWriter& out, const std::string& textureName) const {
  constexpr int kGap = 2, kLargest = 8192;  // edge pixels are repeated into the gap, so that filtering finds no neighbour
  constexpr int kAlone = 1024;
  std::vector<const One*> order;
  i64 area = 0;
  for (auto& s : sprites) {
    if (auto& d = s.drawn; std::min(d.picture.width, d.picture.height) >= kAlone) {
      std::string own = s.name + "-texture";
      out.add(s.name, EntryType::Sprite,
              write(SpriteEntry{own, 0, 0, 1, 1, d.width, d.height, {s.border, s.border, s.border, s.border}}));
      out.add(own, EntryType::Texture, writePng(d.picture));
      continue;
    }
    order.push_back(&s);
    area += i64(s.drawn.picture.width + 2 * kGap) * (s.drawn.picture.height + 2 * kGap);
  }
  if (order.empty()) return;
  std::stable_sort(order.begin(), order.end(),
                   [](auto* a, auto* b) { return a->drawn.picture.height > b->drawn.picture.height; });
  int width = 256;
  while (i64(width) * width < area * 9 / 8) width *= 2;
  struct Place {
    int x, y;
  };
  std::vector<Place> places;
  int x = 0, y = 0, shelf = 0;
  for (auto* s : order) {
    int w = s->drawn.picture.width + 2 * kGap, h = s->drawn.picture.height + 2 * kGap;
    width = std::max(width, w);
    if (x + w > width) x = 0, y += shelf, shelf = 0;
    places.push_back({x + kGap, y + kGap});
    x += w;
    shelf = std::max(shelf, h);
  }
  int height = y + shelf;
  if (width > kLargest || height > kLargest)
    throw std::runtime_error(str("the atlas ", textureName, " grows over ", kLargest, " pixels"));
  Picture all{width, height, std::vector<u8>(size_t(width) * size_t(height) * 4)};
  for (size_t i = 0; i < order.size(); ++i) {
    auto& [picture, unitsX, unitsY] = order[i]->drawn;
    auto [px, py] = places[i];
    for (int r = -kGap; r < picture.height + kGap; ++r)
      for (int c = -kGap; c < picture.width + kGap; ++c) {
        int fromX = std::clamp(c, 0, picture.width - 1), fromY = std::clamp(r, 0, picture.height - 1);
        std::memcpy(&all.pixels[(size_t(py + r) * size_t(width) + size_t(px + c)) * 4],
                    &picture.pixels[(size_t(fromY) * size_t(picture.width) + size_t(fromX)) * 4], 4);
      }
    f32 w = f32(width), h = f32(height), b = order[i]->border;
    SpriteEntry e{textureName, f32(px) / w, f32(py) / h, f32(px + picture.width) / w, f32(py + picture.height) / h,
                  unitsX,      unitsY,      {b, b, b, b}};
    out.add(order[i]->name, EntryType::Sprite, write(e));
  }
  out.add(textureName, EntryType::Texture, writePng(all));
}
