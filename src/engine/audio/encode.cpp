/*
 * Turns interleaved float samples into an Ogg Vorbis file in memory. The constructor sets up
 * libvorbis and puts the headers out; writeSound then feeds blocks of samples, packets() passes
 * what each block completes to the Ogg stream, and pages() appends finished pages to out. A write
 * of zero samples ends the stream before the last flush.
 */
#include <vorbis/vorbisenc.h>

#include "engine/audio/clip.h"

namespace {
struct Encoder {
  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state state;
  vorbis_block block;
  ogg_stream_state stream;
  Bytes out;

  Encoder(int channels, int rate, f32 quality) {
    vorbis_info_init(&info);
    // A constructor that throws gets no destructor call, so info is cleared here.
    if (vorbis_encode_init_vbr(&info, channels, rate, quality)) {
      vorbis_info_clear(&info);
      throw std::runtime_error("the encoder refuses these channels, rate or quality");
    }
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);  // always the same number: the file depends on the samples alone
    ogg_packet header[3];
    vorbis_analysis_headerout(&state, &comment, &header[0], &header[1], &header[2]);
    for (auto& h : header) ogg_stream_packetin(&stream, &h);
    // The flush ends the header pages, as Vorbis audio has to begin on a fresh one.
    pages(true);
  }
  ~Encoder() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
  }
  Encoder(const Encoder&) = delete;

  void pages(bool all) {
    ogg_page p;
    while (all ? ogg_stream_flush(&stream, &p) : ogg_stream_pageout(&stream, &p)) {
      out.insert(out.end(), p.header, p.header + p.header_len);
      out.insert(out.end(), p.body, p.body + p.body_len);
    }
  }
  void packets() {
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet p; vorbis_bitrate_flushpacket(&state, &p);) {
        ogg_stream_packetin(&stream, &p);
        pages(false);
      }
    }
  }
};
}  // namespace

Bytes writeSound(std::span<const f32> samples, int channels, int rate, f32 quality) {
  constexpr size_t kStep = 4096;
  Encoder e(channels, rate, quality);
  // Counts whole frames: 9 samples in 2 channels give 4, and the odd one is left out.
  size_t length = samples.size() / size_t(channels);
  for (size_t at = 0; at < length; at += kStep) {
    size_t n = std::min(kStep, length - at);
    f32** to = vorbis_analysis_buffer(&e.state, int(n));
    for (size_t i = 0; i < n; ++i)
      for (int c = 0; c < channels; ++c) to[c][i] = samples[(at + i) * size_t(channels) + size_t(c)];
    vorbis_analysis_wrote(&e.state, int(n));
    e.packets();
  }
  // Zero samples mean the end: libvorbis then releases what it held back and marks the last
  // packet.
  vorbis_analysis_wrote(&e.state, 0);
  e.packets();
  e.pages(true);
  return std::move(e.out);
}
