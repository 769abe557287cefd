#include "engine/render/webp.h"

#include <webp/encode.h>

#include "engine/core/log.h"

std::vector<u8> packPicture(const Picture& p) {
  WebPConfig how;
  WebPPicture picture;
  WebPMemoryWriter out;
  WebPMemoryWriterInit(&out);
  bool ok = WebPConfigInit(&how) && WebPConfigLosslessPreset(&how, 9) && WebPPictureInit(&picture);
  how.thread_level = true;  // it tries several ways, and takes the smallest file
  how.exact = true;         // colours below an alpha of 0, too: some pictures hold four values a pixel
  picture.use_argb = true;
  picture.width = p.width, picture.height = p.height;
  picture.writer = WebPMemoryWrite, picture.custom_ptr = &out;
  ok = ok && WebPPictureImportRGBA(&picture, p.pixels.data(), p.width * 4) && WebPEncode(&how, &picture);
  std::vector<u8> file(out.mem, out.mem + out.size);
  WebPPictureFree(&picture);
  WebPMemoryWriterClear(&out);
  if (!ok)
    throw std::runtime_error(str("a picture of ", p.width, " x ", p.height, " cannot be packed: ", int(picture.error_code)));
  return file;
}
