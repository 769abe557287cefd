// Objects that sound. A source plays one clip at a time, with or without a sound card: it ends when the clip would.
#pragma once
#include "engine/audio/device.h"
#include "engine/core/object.h"

struct AudioSource : Component {
  Ref<AudioClip> clip;
  std::string group;  // path in the mixer
  f32 volume = 1, pitch = 1;
  bool loop = false, mute = false;
  bool playOnEnable = false;
  bool placed = false;  // heard from where its object is; otherwise from everywhere
  f32 nearest = 5, farthest = 40;
  f32 fade = 0;  // seconds: at each change the old clip goes while the new one comes

  void play();                // from the beginning
  void playOnce(AudioClip*);  // beside what plays
  void stop();
  void pause() { paused_ = true; }
  void resume() { paused_ = false; }
  bool isPlaying() const { return playing_ && !paused_; }

  void onEnable() override;
  void onDisable() override;

 private:
  friend class AudioSources;
  void update(f64 seconds);
  VoiceState state() const;
  AudioDevice::Voice voice_ = 0;
  std::vector<AudioDevice::Voice> once_;
  std::shared_ptr<const Sound> sound_;  // that plays, whatever clip is by now
  f64 elapsed_ = 0;
  bool playing_ = false, paused_ = false;
};

struct AudioListener : Component {  // where placed sounds are heard: the last one enabled
  void onEnable() override;
};

class AudioSources : public Thing {  // the<AudioSources>()
 public:
  AudioSources();
  void update();

 private:
  friend struct AudioSource;
  friend struct AudioListener;
  void add(AudioSource*);
  std::vector<Ref<AudioSource>> sounding_;
  Ref<AudioListener> listener_;
};
