/*
 * Packs sprites into shared textures and writes an entry for each sprite that names its texture
 * and its part of it. Large or separate pictures get their own texture; from the rest, equal
 * pictures are merged, and firstPage takes as many from the front as fit until none are left.
 * arranged only works out places, and drawn copies the pixels once a page is settled. Textures are
 * encoded side by side at the end.
 */
#include "atlas.h"

#include "engine/core/log.h"
#include "kept.h"
#include "tools/parallel.h"

namespace {
constexpr int kGap = 2;         // edge pixels are repeated into the gap, so that filtering finds no neighbour
constexpr int kLargest = 2048;  // what every card takes
// Compared with the shorter side: 1024 by 1024 stands alone, 2000 by 500 still shares.
constexpr int kAlone = 1024;
using One = AtlasBuilder::One;

// sprites and places go by the same index. A place is the corner of the picture itself, inside its
// gap.
struct Page {
  std::vector<const One*> sprites;  // highest first
  std::vector<Vec2i> places;
  int width = 0, height = 0;
};
Page arranged(std::vector<const One*> sprites) {
  Page p;
  // Stable, so pictures of equal height keep their order and the same input gives the same page.
  std::stable_sort(sprites.begin(), sprites.end(),
                   [](auto* a, auto* b) { return a->drawn.picture.height > b->drawn.picture.height; });
  i64 area = 0;
  for (auto* s : sprites) area += i64(s->drawn.picture.width + 2 * kGap) * (s->drawn.picture.height + 2 * kGap);
  // Doubles until the square holds the area and an eighth more for waste at the shelf ends: an
  // area of 100000 asks for 112500, so 256 is too small and 512 is taken.
  p.width = 256;
  while (i64(p.width) * p.width < area * 9 / 8 && p.width < kLargest) p.width *= 2;
  int x = 0, y = 0, shelf = 0;
  for (auto* s : sprites) {
    int w = s->drawn.picture.width + 2 * kGap, h = s->drawn.picture.height + 2 * kGap;
    // One wide sprite can push the page past kLargest, which the callers check. Earlier places
    // stay good, as the width only grows.
    p.width = std::max(p.width, w);
    if (x + w > p.width) x = 0, y += shelf, shelf = 0;
    p.places.push_back({x + kGap, y + kGap});
    x += w;
    shelf = std::max(shelf, h);
  }
  p.height = y + shelf;
  p.sprites = std::move(sprites);
  return p;
}

// As many as fit, from the first on: what is listed together is drawn together.
Page firstPage(std::span<const One* const> all) {
  // Halves the range between a count that fits and one that doesn't. all must not be empty, and a
  // single sprite is taken without a test, which pack makes up for.
  size_t fits = 1, over = all.size() + 1;
  while (over - fits > 1) {
    size_t some = fits + (over - fits) / 2;
    Page p = arranged({all.begin(), all.begin() + i64(some)});
    (p.width <= kLargest && p.height <= kLargest ? fits : over) = some;
  }
  return arranged({all.begin(), all.begin() + i64(fits)});
}

Picture drawn(const Page& page) {
  Picture all{page.width, page.height, std::vector<u8>(size_t(page.width) * size_t(page.height) * 4)};
  for (size_t i = 0; i < page.sprites.size(); ++i) {
    auto& picture = page.sprites[i]->drawn.picture;
    auto [px, py] = page.places[i];
    for (int r = -kGap; r < picture.height + kGap; ++r)
      for (int c = -kGap; c < picture.width + kGap; ++c) {
        // Positions in the gap fall back to the nearest edge pixel: for a width of 10, column -2
        // reads 0 and column 11 reads 9.
        int fromX = std::clamp(c, 0, picture.width - 1), fromY = std::clamp(r, 0, picture.height - 1);
        std::memcpy(&all.pixels[(size_t(py + r) * size_t(page.width) + size_t(px + c)) * 4],
                    &picture.pixels[(size_t(fromY) * size_t(picture.width) + size_t(fromX)) * 4], 4);
      }
  }
  return all;
}
}  // namespace

void AtlasBuilder::pack(BundleWriter& out, const std::string& textureName) const {
  std::vector<std::pair<std::string, Picture>> textures;
  std::vector<const One*> shared;
  // The keys point into sprites, which must not change while this runs.
  std::map<const One*, std::vector<const One*>> same;  // are drawn once
  for (auto& s : sprites) {
    auto& d = s.drawn;
    if (!s.alone && std::min(d.picture.width, d.picture.height) < kAlone) {
      auto twin = std::find_if(shared.begin(), shared.end(), [&](auto* other) {
        // With equal width and equally many bytes the height is equal too. Border and size in
        // units may differ, so each twin still gets its own entry.
        return other->drawn.picture.width == d.picture.width && other->drawn.picture.pixels == d.picture.pixels;
      });
      if (twin == shared.end()) shared.push_back(&s);
      else same[*twin].push_back(&s);
      continue;
    }
    std::string own = s.name + "-texture";
    out.add(s.name, EntryType::Sprite,
            write(SpriteEntry{own, 0, 0, 1, 1, d.width, d.height, {s.border, s.border, s.border, s.border}}));
    textures.emplace_back(own, d.picture);
  }
  std::span<const One* const> left = shared;
  for (int number = 1; !left.empty(); ++number) {
    Page page = firstPage(left);
    // Only a page with one sprite can be too large here, so left[0] is the one to name.
    if (std::max(page.width, page.height) > kLargest)
      throw std::runtime_error(str("the sprite ", left[0]->name, " is larger than ", kLargest, " pixels"));
    // The page has sorted its sprites, but they are still the first ones of left, so cutting off
    // their number is right.
    left = left.subspan(page.sprites.size());
    std::string name = number == 1 ? textureName : str(textureName, "-", number);
    for (size_t i = 0; i < page.sprites.size(); ++i) {
      auto [x, y] = page.places[i];
      f32 w = f32(page.width), h = f32(page.height);
      auto add = [&](const One& one) {
        auto& [picture, unitsX, unitsY] = one.drawn;
        f32 right = f32(x + picture.width) / w, bottom = f32(y + picture.height) / h, b = one.border;
        out.add(one.name, EntryType::Sprite,
                write(SpriteEntry{name, f32(x) / w, f32(y) / h, right, bottom, unitsX, unitsY, {b, b, b, b}}));
      };
      add(*page.sprites[i]);
      for (auto* twin : same[page.sprites[i]]) add(*twin);
    }
    textures.emplace_back(name, drawn(page));
  }
  std::vector<Bytes> packed(textures.size());
  parallel(textures.size(), [&](size_t i) { packed[i] = packedOrKept(textures[i].second); });
  // Added in order and by one thread, whichever picture was done first.
  for (size_t i = 0; i < textures.size(); ++i) out.add(textures[i].first, EntryType::Texture, packed[i]);
}
