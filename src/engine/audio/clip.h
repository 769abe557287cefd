// Sounds as data: Ogg Vorbis with one or two channels.
#pragma once
#include "engine/core/kind.h"

struct Sound {  // never changes once it is read; shared with the thread that decodes
  std::span<const u8> ogg;
  std::shared_ptr<const void> keeper;  // of these bytes
  int channels = 1, rate = 48000;
  u64 length = 0;                                                     // in samples of one channel
  bool isLong() const { return length * u64(channels) > (1 << 19); }  // decoded while it plays, others once and whole
};
std::shared_ptr<const Sound> readSound(std::span<const u8> ogg, std::shared_ptr<const void> keeper);  // throws std::runtime_error
std::shared_ptr<const Sound> readSound(Bytes ogg);
Bytes writeSound(std::span<const f32> samples, int channels, int rate,
                 f32 quality);  // channels in turns; the same samples give the same bytes

struct AudioClip : Asset {
  std::shared_ptr<const Sound> sound;  // never none
  f64 seconds() const { return f64(sound->length) / sound->rate; }
  static AudioClip* find(sv name);
};

struct OggFile;
class SoundReader {  // decodes piece by piece
 public:
  explicit SoundReader(std::shared_ptr<const Sound>, f64 fromSecond = 0);
  ~SoundReader();
  size_t read(std::span<i16> out, bool loop);  // how many were written, channels in turns; fewer than asked for: the end

 private:
  std::shared_ptr<const Sound> sound_;
  std::unique_ptr<OggFile> file_;
};
