#include <vorbis/vorbisfile.h>

#include "engine/audio/clip.h"
#include "engine/core/log.h"

struct OggFile {
  std::span<const u8> bytes;
  size_t at = 0;
  OggVorbis_File ogg{};

  explicit OggFile(std::span<const u8> b) : bytes(b) {
    ov_callbacks calls{read, seek, nullptr, tell};
    if (int e = ov_open_callbacks(this, &ogg, nullptr, 0, calls)) throw std::runtime_error(str("no Ogg Vorbis sound (", e, ")"));
  }
  ~OggFile() { ov_clear(&ogg); }
  OggFile(const OggFile&) = delete;

  static size_t read(void* to, size_t size, size_t count, void* self) {
    OggFile& f = *static_cast<OggFile*>(self);
    size_t n = std::min(size * count, f.bytes.size() - f.at);
    std::memcpy(to, f.bytes.data() + f.at, n);
    f.at += n;
    return size ? n / size : 0;
  }
  static int seek(void* self, ogg_int64_t by, int from) {
    OggFile& f = *static_cast<OggFile*>(self);
    i64 to = by + (from == SEEK_CUR ? i64(f.at) : from == SEEK_END ? i64(f.bytes.size()) : 0);
    if (to < 0 || to > i64(f.bytes.size())) return -1;
    f.at = size_t(to);
    return 0;
  }
  static long tell(void* self) { return long(static_cast<OggFile*>(self)->at); }
};

std::shared_ptr<const Sound> readSound(Bytes ogg) {
  auto kept = std::make_shared<const Bytes>(std::move(ogg));
  return readSound(*kept, kept);
}
std::shared_ptr<const Sound> readSound(std::span<const u8> ogg, std::shared_ptr<const void> keeper) {
  constexpr i64 kLongest = 3600 * 48000;
  auto s = std::make_shared<Sound>();
  s->ogg = ogg;
  s->keeper = std::move(keeper);
  OggFile f(s->ogg);
  const vorbis_info* i = ov_info(&f.ogg, -1);
  i64 length = ov_pcm_total(&f.ogg, -1);
  if (ov_streams(&f.ogg) != 1 || !i || i->channels < 1 || i->channels > 2 || i->rate < 8000 || i->rate > 192000 || length < 1 ||
      length > kLongest)
    throw std::runtime_error("sounds have one or two channels, 8 to 192 kHz and at most an hour");
  s->channels = i->channels, s->rate = int(i->rate), s->length = u64(length);
  return s;
}

SoundReader::SoundReader(std::shared_ptr<const Sound> s, f64 from)
    : sound_(std::move(s)), file_(std::make_unique<OggFile>(sound_->ogg)) {
  if (from > 0) ov_pcm_seek(&file_->ogg, i64(std::fmod(from * sound_->rate, f64(sound_->length))));
}
SoundReader::~SoundReader() = default;

size_t SoundReader::read(std::span<i16> out, bool loop) {
  size_t done = 0;
  for (bool turned = false; done < out.size();) {
    int part;
    auto left = out.subspan(done);
    long n = ov_read(&file_->ogg, reinterpret_cast<char*>(left.data()), int(std::min<size_t>(left.size_bytes(), 1 << 16)), 0, 2,
                     1, &part);
    if (n == OV_HOLE) continue;  // a damaged place: the rest still plays
    if (n > 0) {
      done += size_t(n) / 2, turned = false;
      continue;
    }
    if (n < 0 || !loop || turned || ov_pcm_seek(&file_->ogg, 0)) break;  // twice in a row without a sample: nothing left to read
    turned = true;
  }
  return done;
}
