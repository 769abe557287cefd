// What is heard, rendered into memory.
#include "bundles.h"
#include "engine/audio/mixer.h"
#include "engine/audio/source.h"
#include "fixture.h"

namespace {
constexpr int kRate = 48000;

Bytes tone(f64 seconds, int channels = 1) {  // 480 Hz at half strength
  std::vector<f32> s(size_t(seconds * kRate) * size_t(channels));
  for (size_t i = 0; i < s.size(); ++i) s[i] = 0.5f * f32(std::sin(6.283185307 * 480 * f64(i / size_t(channels)) / kRate));
  return writeSound(s, channels, kRate, 0.4f);
}

struct AudioTest : ClientTest {
  AudioTest() {
    BundleWriter w;
    w.add("short", EntryType::Sound, tone(0.5));
    w.add("long", EntryType::Sound, tone(12));
    w.add("stereo", EntryType::Sound, tone(1, 2));
    w.add("noise", EntryType::Sound, bytesOf("OggS, but nothing else"));
    Bytes cut = tone(12);
    w.add("cut", EntryType::Sound, std::span(cut).first(cut.size() / 2));
    openContents(Bundle::read(w.finish(), "test"), true);
    the<AudioMixer>().read("Master = Master Volume, 0\nMaster/Music = Music Volume, 0\nMaster/Effects = Sound Volume, 0\n",
                           "mixer");
  }
  AudioSource* source(sv clip, bool loop = false) {
    auto* s = object()->add<AudioSource>();
    s->clip = AudioClip::find(clip);
    s->group = "Master/Effects";
    s->loop = loop;
    s->play();
    return s;
  }
  struct Heard {
    f64 left, right;  // root of the mean square
    f64 both() const { return std::sqrt(left * left + right * right); }
  };
  Heard listen(f64 seconds) {  // frame by frame, as it is played
    f64 l = 0, r = 0;
    size_t n = 0;
    for (f64 t = 0; t < seconds - 1e-9; t += 0.02) {
      frames(1, 0.02);
      auto out = the<AudioDevice>().render(0.02);
      for (size_t i = 0; i < out.size(); i += 2, ++n) l += out[i] * out[i], r += out[i + 1] * out[i + 1];
    }
    return {std::sqrt(l / f64(n)), std::sqrt(r / f64(n))};
  }
};
f64 decibels(f64 a, f64 b) { return 20 * std::log10(a / b); }
}  // namespace

TEST_F(AudioTest, GroupsSourcesAndMutesSetTheLevel) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  auto* s = source("long", true);
  listen(0.1);
  f64 full = listen(0.2).both();
  EXPECT_NEAR(decibels(full, 0.5 / std::sqrt(2.0)), 0, 0.3);
  auto& mixer = the<AudioMixer>();
  struct {
    const char* level;
    f32 decibels;
    f64 heard;
  } cases[] = {{"Sound Volume", -6, -6}, {"Master Volume", -4, -10}, {"Music Volume", -80, -10}, {"Master Volume", -80, -100}};
  for (auto& c : cases) {
    mixer.setLevel(c.level, c.decibels);
    listen(0.1);
    EXPECT_NEAR(std::max(decibels(listen(0.2).both() + 1e-10, full), -100.0), c.heard, 0.5) << c.level;
  }
  mixer.setLevel("Master Volume", 0), mixer.setLevel("Sound Volume", 0);
  s->volume = 0.5f;
  listen(0.1);
  EXPECT_NEAR(decibels(listen(0.2).both(), full), -6, 0.5);
  s->mute = true;
  listen(0.1);
  EXPECT_LT(listen(0.2).both(), 1e-5);
  EXPECT_TRUE(s->isPlaying());

  source("stereo", true);
  listen(0.1);
  EXPECT_NEAR(decibels(listen(0.2).left, 0.5 / std::sqrt(2.0)), 0, 0.3);
}

TEST_F(AudioTest, SoundsEndWithOrWithoutADevice) {
  for (bool open : {false, true}) {
    if (open) ASSERT_TRUE(the<AudioDevice>().openInMemory());
    auto *once = source("short"), *loop = source("short", true);
    listen(0.4);
    EXPECT_TRUE(once->isPlaying()) << open;
    listen(0.2);
    EXPECT_FALSE(once->isPlaying()) << open;
    once->play();
    EXPECT_TRUE(once->isPlaying()) << open;
    once->pause();
    listen(1);
    EXPECT_FALSE(once->isPlaying());
    once->resume();
    EXPECT_TRUE(once->isPlaying()) << "a paused sound does not run out";
    loop->stop();
    EXPECT_FALSE(loop->isPlaying());
    listen(0.6);
    if (open) EXPECT_LT(listen(0.1).both(), 1e-5);
  }
}

TEST_F(AudioTest, WhatPlaysIsHeardAgainWhenACardComesBack) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  auto *music = source("long", true), *speech = source("long"), *blow = source("short");
  listen(0.2);
  the<AudioDevice>().closeMemory();
  listen(1);
  EXPECT_TRUE(music->isPlaying() && speech->isPlaying());
  EXPECT_FALSE(blow->isPlaying());
  music->mute = speech->mute = true;
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  for (auto* s : {music, speech}) {
    s->mute = false;
    listen(0.1);
    EXPECT_GT(listen(0.2).both(), 0.2);
    s->mute = true;
    listen(0.1);
  }
  speech->mute = false;
  listen(11);
  EXPECT_FALSE(speech->isPlaying()) << "it ends when it would have";
}

TEST_F(AudioTest, ASoundCanBePausedBeforeItIsHeard) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  for (sv name : {"short", "long"}) {
    auto* s = source(name);
    s->pause();
    EXPECT_LT(listen(0.6).both(), 1e-5) << name;
    s->resume();
    listen(0.1);
    EXPECT_GT(listen(0.2).both(), 0.2) << name;
    s->stop();
    listen(0.1);
  }
}

TEST_F(AudioTest, LoopsHaveNoGap) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  for (sv name : {"short", "long"}) {
    auto* s = source(name, true);
    listen(0.1);
    f64 usual = listen(0.1).both(), least = 1;
    for (f64 t = 0; t < s->clip->seconds() + 0.5; t += 0.02) least = std::min(least, listen(0.02).both());
    EXPECT_GT(least, usual * 0.7) << name;
    destroy(s->object);
    listen(0.1);
  }
}

TEST_F(AudioTest, OldMusicGoesWhileTheNewComes) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  auto* s = source("long", true);
  s->fade = 1;
  listen(0.5);
  f64 before = listen(0.1).both();
  s->play();
  EXPECT_NEAR(listen(0.1).both(), before, before * 0.2);  // still the old one
  listen(0.3);
  EXPECT_GT(listen(0.1).both(), before * 0.4);
  s->stop();
  EXPECT_GT(listen(0.2).both(), before * 0.2);
  listen(1);
  EXPECT_LT(listen(0.1).both(), 1e-5);
}

TEST_F(AudioTest, PlacedSoundsComeFromTheirSideAndEndFarAway) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  auto* ears = object();
  ears->add<AudioListener>();
  ears->setPosition({100, 0, 100});
  auto* s = source("long", true);
  s->placed = true;
  struct {
    Vec3 at;
    f32 yaw;
    int side;  // -1 left
  } cases[] = {{{103, 0, 100}, 0, 1}, {{97, 0, 100}, 0, -1}, {{97, 0, 100}, 180, 1}, {{100, 0, 103}, 90, -1}};
  for (auto& c : cases) {
    s->object->setPosition(c.at);
    ears->setRotation(euler(c.yaw, 0, 0));
    listen(0.1);
    auto h = listen(0.1);
    EXPECT_GT(decibels(h.right, h.left) * c.side, 6) << c.at.x << " " << c.at.z << " " << c.yaw;
  }
  s->object->setPosition({150, 0, 100});
  listen(0.1);
  EXPECT_LT(listen(0.1).both(), 1e-5);
}

TEST_F(AudioTest, DamagedSoundsAreRefusedOrEnd) {
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  EXPECT_FALSE(AudioClip::find("noise"));
  EXPECT_FALSE(AudioClip::find("missing"));
  auto* s = source("cut");
  ASSERT_TRUE(s->clip);
  listen(0.1);
  EXPECT_GT(listen(0.1).both(), 0.2);
  listen(12);
  EXPECT_FALSE(s->isPlaying());
}
