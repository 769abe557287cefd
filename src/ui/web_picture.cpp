#include "ui/web_picture.h"

static constexpr i64 kMostPixels = 4096 * 4096;

HttpRequest PictureRequest(const std::string& address) { return {.address = address, .file = {}, .mostBytes = 8 << 20}; }

std::unique_ptr<Texture> PictureOf(const HttpAnswer& answer) {
  auto picture = std::make_unique<Texture>();
  if (!answer.ok() || !pictureSize(answer.body, picture->width, picture->height)) return nullptr;
  if (i64(picture->width) * picture->height > kMostPixels) return nullptr;
  picture->slow = true;
  picture->load = [body = answer.body] { return readPicture(body); };
  return picture;
}
