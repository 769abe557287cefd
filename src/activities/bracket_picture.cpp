#include "activities/bracket_picture.h"

Picture CropTexture(const Picture& from, int margin) {
  const size_t stride = size_t(from.width) * 4;
  auto isEmpty = [&](int row) {
    for (size_t x = 3; x < stride; x += 4)
      if (from.pixels[size_t(row) * stride + x]) return false;
    return true;
  };
  int used = from.height;
  while (used > 0 && isEmpty(used - 1)) --used;

  Picture to{from.width, used + margin, {}};
  to.pixels.assign(from.pixels.begin(), from.pixels.begin() + std::ptrdiff_t(size_t(used) * stride));
  to.pixels.resize(size_t(to.height) * stride);
  for (size_t i = 0; i < to.pixels.size(); i += 4) {
    u8* pixel = &to.pixels[i];
    if (pixel[0] == 255 && pixel[1] == 0 && pixel[2] == 255 && pixel[3] == 255) std::fill_n(pixel, 4, u8(0));
  }
  return to;
}
