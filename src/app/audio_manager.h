// Plays the game's sounds by name, one source a name, and keeps the player's volumes. Anyone may ask for a sound through the
// two channels or PlayClip; without an instance nothing sounds.
#pragma once
#include "assets/asset_manager.h"
#include "assets/named_channels.h"
#include "assets/singleton.h"
#include "data/settings.h"
#include "engine/audio/source.h"
#include "ui/window.h"

struct AudioEventData {
  std::string Path, Asset;
  bool Force = false;  // starts anew when it already plays
  bool Loop = false;
  f32 Loudness = 1;  // less for what happens far away; at 0 nobody hears it
};
CHANNEL_KIND(PlayClipEventChannelSO, AudioEventData);
struct AudioClipEventChannelSO : Asset {
  Signal<Ref<AudioClip>, bool> OnEventRaised;  // the clip, and whether it loops
  void RaiseEvent(Ref<AudioClip> clip, bool loop = false) { OnEventRaised.raise(clip, loop); }
  static AudioClipEventChannelSO* find(sv name) { return dynamic_cast<AudioClipEventChannelSO*>(the<ChannelNames>().find(name)); }
};
inline const ChannelName<PlayClipEventChannelSO> kPlayClipRequest{"Audio/PlayClipEvent"};

ENUM(MovementSound, None, pSwim, pWalkGrass, pWalkSnow, pWalkSoil, pHorseStep1, pHorseStep2, pHorseStep3, pWRun01, pWRun02,
     pWRun03, pWStep01, pWStep02)

struct PlayerSteps {  // how the local player's unit moves now
  bool there = false, swims = false, flies = false;
  MovementSound sound = MovementSound::None;
};

struct AudioData {  // one sound name
  std::string Name;
  bool Loop = false, Force = false;
  bool Playing = true;  // wanted, as soon as its clip is there
  Ref<::AudioSource> AudioSource;
  f32 Volume = 0, Loudness = 1;

  void Begin(AudioClip*);
  void Play();
  void Play(f32 loudness);  // a louder one begins anew: one's own blow isn't swallowed by a distant one
  void Stop();
  void SetVolume(i32 percent);
};

class AudioManager : public SingletonSimple<AudioManager> {
 public:
  ENUM_IN_CLASS(Type, Music, Sound, Ambient)
  enum MuteReason : u8 { Unfocused = 1, Saver = 2 };

  static void PlayClip(const std::convertible_to<sv> auto& name) { PlayClip({"", std::string(name)}); }
  static void PlayClip(AudioEventData);

  void Play(const std::string& path, const std::string& file, bool loop = false, bool force = false, f32 loudness = 1);
  void Play(const std::string& file) { Play("", file); }
  void Play(UIClip c) {
    if (c != UIClip::None) Play(std::string(nameOf(c)));
  }
  void PlayNormal(const std::string& path, const std::string& file, bool loop, bool force) { Play(path, file, loop, force); }
  void PlayForce(const std::string& path, const std::string& file) { Play(path, file, false, true); }
  void PlayForce(const std::string& file) { PlayForce("", file); }
  void PlayForce(const std::string& path, UIClip c) { PlayForce(path, std::string(nameOf(c))); }
  void PlayForce(UIClip c) { PlayForce("", c); }
  AudioData* GetAudioData(sv key);

  void SetMusicVolume(i32 v) { SetVolume(Type::Music, v); }
  void SetSoundVolume(i32 v) { SetVolume(Type::Sound, v); }
  void SetAmbientVolume(i32 v) { SetVolume(Type::Ambient, v); }
  void HandleMusicVolume(i32 v) { HandleVolume(Type::Music, v); }
  void HandleSoundVolume(i32 v) { HandleVolume(Type::Sound, v); }
  void HandleAmbientVolume(i32 v) { HandleVolume(Type::Ambient, v); }
  bool IsMusicMuted() const { return IsMuted(Type::Music); }
  bool IsSoundMuted() const { return IsMuted(Type::Sound); }
  bool IsAmbientMuted() const { return IsMuted(Type::Ambient); }
  void SwitchMusicMute();
  void SwitchSoundMute();              // and the ambience
  void SetFullMute(bool, MuteReason);  // silent while any reason holds

  void BeginMovementSound(std::function<PlayerSteps()> now);  // asked anew for each step
  void EndMovementSound();
  void HandleLoadScene(i32 scene);

  Ref<PlayClipEventChannelSO> _playClipEvent{kPlayClipRequest};
  Ref<StringEventChannelSO> _playClipCommonEvent{kPlayClip};
  Need<AudioSource> MainSceneSource;  // music wherever no map plays its own

  void InitInstance() override;
  void onFocus(bool) override;

 private:
  static constexpr size_t kTypes = 3;
  void SetVolume(Type, i32 percent);
  void HandleVolume(Type, i32 percent);
  bool IsMuted(Type) const;
  void SwitchMute(std::initializer_list<Type>);
  Routine LoadClipC(std::string path, std::string file);
  Routine MovementSoundC(std::function<PlayerSteps()> now);
  std::array<f32, kTypes> _maxVolume{};      // decibels
  std::array<i32, kTypes> _previousValue{};  // the last one that was not 0
  std::map<std::string, AudioData, std::less<>> AudioDataList;
  RoutineHandle _movementSoundRoutine;
  u8 _muteReasons = 0;
};
