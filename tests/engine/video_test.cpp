#include "engine/audio/video.h"

#include <theora/theoraenc.h>

#include "bundles.h"
#include "fixture.h"

namespace {
Bytes film(int pictures) {  // ten a second, 64 by 32, the first half red, the second blue
  th_info info;
  th_info_init(&info);
  info.frame_width = info.pic_width = 64, info.frame_height = info.pic_height = 32;
  info.fps_numerator = 10, info.fps_denominator = 1, info.pixel_fmt = TH_PF_420, info.quality = 50;
  th_enc_ctx* encoder = th_encode_alloc(&info);
  th_comment comment;
  th_comment_init(&comment);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);
  ogg_packet packet;
  while (th_encode_flushheader(encoder, &comment, &packet) > 0) ogg_stream_packetin(&stream, &packet);
  for (int i = 0; i < pictures; ++i) {
    bool red = i < pictures / 2;
    Bytes light(64 * 32, red ? 81 : 41), blue(32 * 16, red ? 90 : 240), other(32 * 16, red ? 240 : 110);
    th_ycbcr_buffer planes{{64, 32, 64, light.data()}, {32, 16, 32, blue.data()}, {32, 16, 32, other.data()}};
    th_encode_ycbcr_in(encoder, planes);
    while (th_encode_packetout(encoder, i + 1 == pictures, &packet) > 0) ogg_stream_packetin(&stream, &packet);
  }
  Bytes out;
  for (ogg_page p; ogg_stream_flush(&stream, &p);) {
    out.insert(out.end(), p.header, p.header + p.header_len);
    out.insert(out.end(), p.body, p.body + p.body_len);
  }
  ogg_stream_clear(&stream);
  th_comment_clear(&comment);
  th_info_clear(&info);
  th_encode_free(encoder);
  return out;
}

struct VideoTest : ClientTest {
  VideoPlayer* player = nullptr;
  VideoTest() {
    BundleWriter w;
    w.add("film", EntryType::Video, film(10));
    w.add("nonsense", EntryType::Video, bytesOf("OggS"));
    openContents(Bundle::read(w.finish(), "test"), true);
    player = object()->add<VideoPlayer>();
    player->clip = VideoClip::find("film");
  }
  bool until(std::function<bool()> holds, f64 step) {
    for (f64 begin = Clock::real(); !holds(); frames(1, step)) {
      if (Clock::real() > begin + 10) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(2));  // the worker decodes
    }
    return true;
  }
  Color shown() {
    Picture p = player->texture()->load();
    return colorOf(u32(p.pixels[0]) << 24 | u32(p.pixels[1]) << 16 | u32(p.pixels[2]) << 8 | 255);
  }
};
}  // namespace

TEST_F(VideoTest, PicturesFollowTheTimeAndTheFilmEnds) {
  player->prepare();
  ASSERT_TRUE(until([&] { return player->prepared(); }, 0.001));
  EXPECT_EQ(player->texture()->width, 64);
  player->play();
  EXPECT_GT(shown().r, 0.9f);
  EXPECT_LT(shown().b, 0.1f);
  frames(1, 0.7);
  ASSERT_TRUE(until([&] { return shown().r < 0.1f; }, 0));
  EXPECT_GT(shown().b, 0.9f);
  EXPECT_TRUE(until([&] { return !player->isPlaying(); }, 0.05));

  player->loop = true;
  player->play();
  ASSERT_TRUE(until([&] { return shown().r > 0.9f; }, 0));
  frames(1, 1);
  EXPECT_TRUE(until([&] { return shown().b > 0.9f; }, 0.05));
  EXPECT_TRUE(until([&] { return shown().r > 0.9f; }, 0.05)) << "and again";
}

TEST_F(VideoTest, NonsenseIsNoFilm) { EXPECT_FALSE(VideoClip::find("nonsense")); }
