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

bool pictureSize(std::span<const u8> file, int& w, int& h) {
  int kinds = 0;
  if (isWebp(file)) return WebPGetInfo(file.data(), file.size(), &w, &h);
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
