/*
 * Decodes Ogg Theora films and shows them through a texture. VideoReader pulls pages from the
 * bytes, packets from the pages and pictures from the packets, always forwards. VideoPlayer keeps
 * the film's time and asks for the picture that is due in a Worker job; when the job is done, its
 * second function hands the picture to the texture. Only one job at a time may use a reader, and
 * stop() drops the reader, so playing again begins with a new one.
 */
#include "engine/audio/video.h"

#include <theora/theoradec.h>

#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/worker.h"

COMPONENT(VideoPlayer, Component, clip, loop, source, prepare, play, stop)

struct VideoReader::Inside {
  std::shared_ptr<const Bytes> bytes;
  size_t at = 0;
  ogg_sync_state sync;
  ogg_stream_state stream;
  bool hasStream = false;
  th_info info;
  th_comment comment;
  th_setup_info* setup = nullptr;
  th_dec_ctx* decoder = nullptr;
  f64 shownUntil = -1;  // second at which the decoded picture is followed by the next
  bool fresh = false;   // not handed out yet

  explicit Inside(std::shared_ptr<const Bytes> b) : bytes(std::move(b)) {
    ogg_sync_init(&sync);
    th_info_init(&info);
    th_comment_init(&comment);
  }
  ~Inside() {
    if (decoder) th_decode_free(decoder);
    th_setup_free(setup);
    th_comment_clear(&comment);
    th_info_clear(&info);
    if (hasStream) ogg_stream_clear(&stream);
    ogg_sync_clear(&sync);
  }

  bool nextPage(ogg_page& page) {
    constexpr size_t kStep = 1 << 16;
    // Without a whole page in the buffer, another 64 KiB at most are handed to libogg. No bytes
    // left means the end.
    while (ogg_sync_pageout(&sync, &page) != 1) {
      size_t n = std::min(kStep, bytes->size() - at);
      if (n == 0) return false;
      std::memcpy(ogg_sync_buffer(&sync, long(n)), bytes->data() + at, n);
      ogg_sync_wrote(&sync, long(n));
      at += n;
    }
    return true;
  }
  bool nextPacket(ogg_packet& packet) {  // of the film; its sound is read elsewhere
    for (;;) {
      int got = hasStream ? ogg_stream_packetout(&stream, &packet) : 0;
      if (got > 0) return true;
      // libogg reports a gap once and then goes on with the packets behind it.
      if (got < 0) continue;  // a damaged place
      ogg_page page;
      if (!nextPage(page)) return false;
      // A first page opens a stream on trial, to see whether its packet is a Theora header. The
      // packet is only peeked at, so the next round still returns it to the caller. Any other
      // stream is cleared, and the search goes on.
      if (!hasStream && ogg_page_bos(&page)) {
        ogg_stream_init(&stream, ogg_page_serialno(&page));
        hasStream = true;
        ogg_stream_pagein(&stream, &page);
        if (ogg_stream_packetpeek(&stream, &packet) == 1 && packet.bytes > 6 && !std::memcmp(packet.packet, "\x80theora", 7))
          continue;
        ogg_stream_clear(&stream);
        hasStream = false;
      } else if (hasStream) {
        ogg_stream_pagein(&stream, &page);  // ignores pages of others
      }
    }
  }
  void start() {
    constexpr u32 kMostPixels = 4096 * 2304;
    ogg_packet packet;
    int more = 1;
    while (more > 0 && nextPacket(packet)) more = th_decode_headerin(&info, &comment, &setup, &packet);
    // th_decode_headerin returns 0 at the first packet that is not a header. A negative result is
    // an error, and a positive one here means that the bytes ended among the headers.
    if (more != 0) throw std::runtime_error("no Ogg Theora film");
    // The product is taken in 64 bits, as two 32-bit sizes could overflow. A zero in the frame
    // rate would leave no usable times.
    if (u64(info.frame_width) * info.frame_height > kMostPixels || info.fps_numerator == 0 || info.fps_denominator == 0)
      throw std::runtime_error("the film is too large, or has no speed");
    decoder = th_decode_alloc(&info, setup);
    if (!decoder) throw std::runtime_error("the film cannot be decoded");
    // The packet that ended the header loop already belongs to the first picture and would be lost
    // if it were not decoded here.
    decode(packet);
  }
  void decode(ogg_packet& packet) {
    ogg_int64_t place;
    // A packet that merely repeats the last picture returns TH_DUPFRAME, not 0, and so asks for no
    // new conversion.
    if (th_decode_packetin(decoder, &packet, &place) == 0) fresh = true;
    shownUntil = std::max(shownUntil, th_granule_time(decoder, place));
  }
  void convert(Picture& out) {
    th_ycbcr_buffer planes;
    th_decode_ycbcr_out(decoder, planes);
    out.width = int(info.pic_width), out.height = int(info.pic_height);
    out.pixels.resize(size_t(out.width) * size_t(out.height) * 4);
    // Colour planes are halved across in 4:2:0 and 4:2:2, but downwards in 4:2:0 alone.
    int halfX = info.pixel_fmt != TH_PF_444, halfY = info.pixel_fmt == TH_PF_420;
    auto byte = [](int v) { return u8(std::clamp(v >> 16, 0, 255)); };
    u8* to = out.pixels.data();
    for (int row = 0; row < out.height; ++row) {
      int y = row + int(info.pic_y);
      const u8* light = planes[0].data + y * planes[0].stride;
      const u8* blue = planes[1].data + (y >> halfY) * planes[1].stride;
      const u8* red = planes[2].data + (y >> halfY) * planes[2].stride;
      for (int x = int(info.pic_x); x < int(info.pic_x) + out.width; ++x, to += 4) {
        // Fixed point with 16 fractional bits; 32768 is the half that rounds. Without colour,
        // light 16 gives 0 and light 235 gives 16744439 >> 16 = 255. Values beyond these are
        // clamped by byte().
        int l = 76309 * (light[x] - 16) + 32768, b = blue[x >> halfX] - 128, r = red[x >> halfX] - 128;
        to[0] = byte(l + 104597 * r), to[1] = byte(l - 25675 * b - 53279 * r), to[2] = byte(l + 132201 * b), to[3] = 255;
      }
    }
  }
};

VideoReader::VideoReader(std::shared_ptr<const Bytes> ogg) : in_(std::make_unique<Inside>(std::move(ogg))) { in_->start(); }
VideoReader::~VideoReader() = default;
int VideoReader::width() const { return int(in_->info.pic_width); }
int VideoReader::height() const { return int(in_->info.pic_height); }
bool VideoReader::picture(f64 second, Picture& out) {
  // Each packet has to be decoded, since later pictures build on earlier ones. At 25 pictures a
  // second they end at 0.04, 0.08 and 0.12, so second 0.1 stops at the third.
  for (ogg_packet packet; in_->shownUntil <= second;) {
    if (!in_->nextPacket(packet)) return false;
    in_->decode(packet);
  }
  // However many pictures were passed over, just the last is converted. When nothing is fresh, out
  // is left untouched.
  if (std::exchange(in_->fresh, false)) in_->convert(out);  // else it is the one that was handed out last
  return true;
}

static const AssetMaker videos{EntryType::Video, [](const Bundle::Entry& e, Contents&) -> std::unique_ptr<Asset> {
                                 auto v = std::make_unique<VideoClip>();
                                 v->ogg = std::make_shared<const Bytes>(e.bytes.begin(), e.bytes.end());
                                 // Built for its exception: a film whose headers are unusable
                                 // fails here, before there is a clip to play.
                                 VideoReader check(v->ogg);
                                 try {
                                   auto sound = readSound(*v->ogg, v->ogg);
                                   v->sound = std::make_unique<AudioClip>();
                                   v->sound->sound = std::move(sound);
                                 } catch (const std::runtime_error&) {  // a silent one
                                 }
                                 return v;
                               }};
VideoClip* VideoClip::find(sv name) { return static_cast<VideoClip*>(findAsset(name, EntryType::Video)); }

// ---- player -------------------------------------------------------------------------------------------------------
void VideoPlayer::prepare() {
  // A reader that is already there is kept, so play() after prepare() goes on with the one whose
  // first picture was asked for.
  if (!clip || reader_) return;
  reader_ = std::make_shared<VideoReader>(clip->ogg);
  texture_.width = reader_->width(), texture_.height = reader_->height();
  time_ = 0;
  ask();
}
void VideoPlayer::play() {
  prepare();
  if (!reader_ || playing_) return;
  playing_ = true;
  if (!source || !clip->sound) return;
  source->clip = clip->sound.get(), source->loop = false;
  source->play();
}
void VideoPlayer::stop() {
  playing_ = prepared_ = asked_ = false;  // a picture that is on its way is not waited for
  // A running job holds its own reference, so the reader lives until that job lets go of it.
  reader_ = {};
  if (source) source->stop();
}
void VideoPlayer::onFrame() {
  // The film's time starts with its first picture, not with play().
  if (!playing_ || !prepared_) return;
  time_ += Time::unscaledDelta();
  if (!asked_) ask();
}
void VideoPlayer::ask() {  // for the picture that is due; while it is being decoded the last one stays
  struct Job {
    std::shared_ptr<VideoReader> reader;
    f64 second;
    std::shared_ptr<Picture> picture = std::make_shared<Picture>();
    bool over = false;
  };
  // Stays set until the result is in, which keeps a second job from using the same reader.
  asked_ = true;
  auto job = std::make_shared<Job>(Job{reader_, time_});
  the<Worker>().run([job] { job->over = !job->reader->picture(job->second, *job->picture); },
                    [job, me = Ref<VideoPlayer>(this)] {
                      // After stop(), or stop() and play(), the result belongs to an abandoned
                      // reader. It must not touch asked_ or the texture, which now serve the new
                      // one.
                      if (!me || job->reader != me->reader_) return;
                      me->asked_ = false;
                      me->prepared_ = true;
                      // An empty picture means that the one on show is still due, or that the film
                      // is over; the texture keeps its version.
                      if (!job->picture->empty()) {
                        me->texture_.load = [p = job->picture] { return *p; };
                        ++me->texture_.version;
                      }
                      if (!job->over) return;
                      // Has to be read before stop(), which clears playing_.
                      bool again = me->loop && me->playing_;
                      me->stop();
                      if (again) me->play();
                    });
}
