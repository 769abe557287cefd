// What is heard: voices that play sounds, on the machine's sound card or into memory. Until one is open, and when none can be
// opened, nothing sounds and the program runs on.
#pragma once
#include "engine/audio/clip.h"
#include "engine/core/math.h"

struct VoiceState {
  f32 gain = 1, pitch = 1;
  bool paused = false;
  bool placed = false;  // in the world, mono only; others come from everywhere
  Vec3 at;
  f32 nearest = 5, farthest = 40;  // full strength up to there, silent from there on
};

class AudioDevice {  // the<AudioDevice>()
 public:
  AudioDevice();
  ~AudioDevice();
  void openCard();      // beside the program: it may take a while. One that is pulled out or comes later is opened again
  bool openInMemory();  // sounds when render() asks for it
  void closeMemory();   // as if a card were pulled out
  bool isOpen() const;
  std::vector<f32> render(f64 seconds);  // left and right in turns at 48 kHz

  using Voice = u32;  // 0: none
  Voice start(std::shared_ptr<const Sound>, const VoiceState&, bool loop, f64 fromSecond = 0, f32 fadeIn = 0);
  void change(Voice, const VoiceState&);
  void end(Voice, f32 fadeOut);
  bool playing(Voice) const;
  bool lost(Voice) const;  // with the card it played on
  void placeListener(Vec3 at, Quat facing);
  void update(f64 seconds);  // each frame: moves fades on, frees voices that have ended

 private:
  struct Inside;
  std::unique_ptr<Inside> in_;
};
