#include "engine/render/sprite.h"

#include <webp/decode.h>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#pragma clang diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#pragma clang diagnostic pop

static bool isWebp(std::span<const u8> file) { return file.size() > 12 && !std::memcmp(&file[8], "WEBP", 4); }

// The library writes beyond its table when a JPEG tells more codes than there are bytes.
static bool hasTooManyCodes(std::span<const u8> file) {
  enum : u8 { kFill = 0xFF, kCodes = 0xC4, kFirstAlone = 0xD0, kStart = 0xD8 };
  auto byte = [&](size_t i) -> size_t { return i < file.size() ? file[i] : 0; };
  for (size_t i = 0; i + 1 < file.size();) {
    const u8 marker = file[i + 1];
    const bool isSegment = file[i] == kFill && marker != kFill && marker && (marker < kFirstAlone || marker > kStart);
    if (!isSegment) {
      ++i;
      continue;
    }
    const size_t end = i + 2 + byte(i + 2) * 256 + byte(i + 3);
    for (size_t table = i + 4; marker == kCodes && table < end;) {
      size_t codes = 0;
      for (size_t length = 1; length <= 16; ++length) codes += byte(table + length);
      if (codes > 256) return true;
      table += 17 + codes;
    }
    i = std::max(end, i + 2);
  }
  return false;
}

bool pictureSize(std::span<const u8> file, int& w, int& h) {
  int kinds = 0;
  if (isWebp(file)) return WebPGetInfo(file.data(), file.size(), &w, &h);
  const bool isPng = file.size() > 4 && !std::memcmp(file.data(), "\x89PNG", 4);
  if (!isPng && hasTooManyCodes(file)) return false;
  return file.size() <= INT32_MAX && stbi_info_from_memory(file.data(), int(file.size()), &w, &h, &kinds) && w > 0 && h > 0;
}

Picture readPicture(std::span<const u8> file, int mostPixels) {
  int w = 0, h = 0, kinds = 0;
  if (!pictureSize(file, w, h) || i64(w) * h > mostPixels) return {};
  if (isWebp(file)) {
    Picture p{w, h, std::vector<u8>(size_t(w) * size_t(h) * 4)};
    return WebPDecodeRGBAInto(file.data(), file.size(), p.pixels.data(), p.pixels.size(), w * 4) ? p : Picture();
  }
  u8* pixels = stbi_load_from_memory(file.data(), int(file.size()), &w, &h, &kinds, 4);
  if (!pixels) return {};
  Picture p{w, h, {pixels, pixels + size_t(w) * size_t(h) * 4}};
  stbi_image_free(pixels);
  return p;
}
