// The thread that decodes, beside a main thread that starts and ends sounds.
#include "engine/audio/device.h"
#include "fixture.h"

TEST(AudioThreads, SoundsComeAndGoWhileOthersAreDecoded) {
  setenv("ALSOFT_DRIVERS", "null", 1);  // a device without a card, which takes its time
  std::vector<f32> samples(48000 * 12, 0.1f);
  auto lasting = readSound(writeSound(samples, 1, 48000, 0.1f));
  samples.resize(9600);
  auto brief = readSound(writeSound(samples, 1, 48000, 0.1f));

  AudioDevice device;
  device.openCard();
  while (!device.isOpen()) std::this_thread::yield();
  auto music = device.start(lasting, {}, true), last = music;
  for (int i = 0; i < 60; ++i) {
    if (i % 4 == 0) device.end(last == music ? 0 : last, 0.01f);
    last = device.start(i % 3 ? brief : lasting, {}, i % 2, 0, 0.05f);
    EXPECT_TRUE(last);
    device.change(music, {.gain = f32(i) / 60});
    device.update(0.005);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  EXPECT_TRUE(device.playing(music));
  const f64 begin = Clock::real();
  auto ends = device.start(brief, {}, false);
  while (device.playing(ends) && Clock::real() < begin + 10) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  EXPECT_FALSE(device.playing(ends));
  EXPECT_GT(Clock::real() - begin, 0.15);
}
