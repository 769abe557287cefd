#include "engine/render/sprite.h"

#include <zlib.h>

namespace {
using Bytes = std::vector<u8>;

struct Rows {  // without the channels that say nothing
  int width, height, channels;
  Bytes pixels;
};
Rows rowsOf(const Picture& p) {
  bool gray = true, opaque = true;
  for (size_t i = 0; i < p.pixels.size(); i += 4) {
    const u8* c = &p.pixels[i];
    gray = gray && c[0] == c[1] && c[1] == c[2];
    opaque = opaque && c[3] == 255;
  }
  Rows r{p.width, p.height, (gray ? 1 : 3) + !opaque, {}};
  r.pixels.reserve(p.pixels.size() / 4 * size_t(r.channels));
  for (size_t i = 0; i < p.pixels.size(); i += 4) {
    r.pixels.insert(r.pixels.end(), &p.pixels[i], &p.pixels[i] + (gray ? 1 : 3));
    if (!opaque) r.pixels.push_back(p.pixels[i + 3]);
  }
  return r;
}

u8 nearest(int left, int up, int corner) {  // of the three to left + up - corner
  int a = std::abs(up - corner), b = std::abs(left - corner), c = std::abs(left + up - 2 * corner);
  return u8(a <= b && a <= c ? left : b <= c ? up : corner);
}

// Each row as differences from its neighbours, in the way that leaves the least.
Bytes filtered(const Rows& r) {
  size_t size = size_t(r.width) * size_t(r.channels), back = size_t(r.channels);
  Bytes out, none(size), tried(size), best(size);
  out.reserve((size + 1) * size_t(r.height));
  for (int y = 0; y < r.height; ++y) {
    const u8 *row = &r.pixels[size_t(y) * size], *above = y ? row - size : none.data();
    u8 kind = 0;
    best.assign(row, row + size);
    u64 least = ~u64(0);
    for (u8 k = 0; k < 5; ++k) {
      u64 sum = 0;
      for (size_t i = 0; i < size; ++i) {
        int left = i < back ? 0 : row[i - back], up = above[i], corner = i < back ? 0 : above[i - back];
        int guess[] = {0, left, up, (left + up) / 2, k == 4 ? nearest(left, up, corner) : 0};
        tried[i] = u8(row[i] - guess[k]);
        sum += u64(std::abs(i8(tried[i])));
      }
      if (sum < least) least = sum, kind = k, best.swap(tried);
    }
    out.push_back(kind);
    out.insert(out.end(), best.begin(), best.end());
  }
  return out;
}

Bytes packed(const Bytes& b) {
  uLongf size = compressBound(b.size());
  Bytes out(size);
  if (compress2(out.data(), &size, b.data(), b.size(), 6) != Z_OK) throw std::runtime_error("a picture cannot be packed");
  out.resize(size);
  return out;
}

Bytes file(const Rows& r, const Bytes& data) {
  constexpr u8 kinds[] = {0, 0, 4, 2, 6};  // by the number of channels
  Bytes out{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
  auto number = [](Bytes& to, u32 v) { to.insert(to.end(), {u8(v >> 24), u8(v >> 16), u8(v >> 8), u8(v)}); };
  auto chunk = [&](sv name, const Bytes& bytes) {
    number(out, u32(bytes.size()));
    size_t from = out.size();
    out.insert(out.end(), name.begin(), name.end());
    out.insert(out.end(), bytes.begin(), bytes.end());
    number(out, u32(crc32_z(0, &out[from], out.size() - from)));
  };
  Bytes head;
  number(head, u32(r.width)), number(head, u32(r.height));
  head.insert(head.end(), {8, kinds[r.channels], 0, 0, 0});
  chunk("IHDR", head), chunk("IDAT", data), chunk("IEND", {});
  return out;
}
}  // namespace

std::vector<u8> writePng(const Picture& p) {
  Rows r = rowsOf(p);
  return file(r, packed(filtered(r)));
}
