/*
 * Keeps encoded pictures in a cache folder, under a name made from all that decides the result.
 * packedOrKept reads such a file if there is one and renews its time; otherwise it encodes and
 * stores. forgetOldPictures deletes by that time, so what is still in use stays. Errors while
 * storing are ignored, since they only cost time at the next run.
 */
#include "kept.h"

#include <openssl/sha.h>
#include <unistd.h>
#include <webp/encode.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/render/webp.h"

namespace fs = std::filesystem;
static fs::path keptPictures() {
  const char *cache = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  return (cache ? fs::path(cache) : fs::path(home ? home : ".") / ".cache") / "made-content/pictures";
}

std::vector<u8> packedOrKept(const Picture& p) {
  constexpr int kSettings = 1;  // counts up when packPicture changes what it makes
  std::array<u8, SHA256_DIGEST_LENGTH> sum;
  SHA256(p.pixels.data(), p.pixels.size(), sum.data());
  // The sum covers only the pixels, and 2 by 8 has as many bytes as 4 by 4, so the width must be
  // in the name.
  std::string name = str(kSettings, "-", WebPGetEncoderVersion(), "-", p.width, "-");
  for (u8 byte : sum) name += "0123456789abcdef"[byte >> 4], name += "0123456789abcdef"[byte & 15];

  const fs::path file = keptPictures() / name;
  std::error_code ignored;
  if (std::ifstream in(file, std::ios::binary); in) {
    fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  std::vector<u8> packed = packPicture(p);
  fs::create_directories(file.parent_path(), ignored);
  const fs::path fresh = str(file.string(), ".", gettid());  // whole or not at all, and several may pack at once
  // flush brings a failed write to light before the file gets its final name.
  if (std::ofstream(fresh, std::ios::binary).write(reinterpret_cast<const char*>(packed.data()), i64(packed.size())).flush())
    fs::rename(fresh, file, ignored);
  else fs::remove(fresh, ignored);
  return packed;
}

void forgetOldPictures() {
  std::error_code ignored;
  const auto old = fs::file_time_type::clock::now() - std::chrono::days(3);
  for (auto& e : fs::directory_iterator(keptPictures(), ignored))
    if (e.last_write_time(ignored) < old) fs::remove(e.path(), ignored);
}
