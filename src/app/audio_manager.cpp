#include "app/audio_manager.h"

#include "app/gameplay_settings.h"
#include "assets/asset_bundle_id.h"
#include "assets/scene_loader.h"
#include "engine/audio/mixer.h"
#include "ui/buttons.h"

COMPONENT(AudioManager, Component, _playClipEvent, _playClipCommonEvent, MainSceneSource)

namespace {
constexpr f32 kQuietest = -40, kSilence = -80;  // decibels
constexpr sv kMaster = "Master Volume";
constexpr SettingId kSettings[] = {SettingId::MusicVolume, SettingId::SoundVolume,
                                   SettingId::AmbientVolume};  // by AudioManager::Type

std::string levelOf(AudioManager::Type t) { return str(nameOf(t), " Volume"); }
i32 stored(AudioManager::Type t, i32 otherwise) { return SettingsManager::GetInt(kSettings[size_t(t)], otherwise); }

struct Cadence {
  int steps;
  f64 seconds;
};
Cadence cadenceOf(MovementSound s) {
  using enum MovementSound;
  if (s == pSwim) return {1, 0.8};
  if (s == pHorseStep1 || s == pWRun01) return {3, 0.2};
  return {2, 0.4};
}
MovementSound nextOf(MovementSound s) {
  using enum MovementSound;
  bool varies = s == pHorseStep1 || s == pHorseStep2 || s == pWRun01 || s == pWRun02;
  return varies ? MovementSound(int(s) + 1) : s;
}
}  // namespace

// ---- one sound ----------------------------------------------------------------------------------------------------
void AudioData::Begin(AudioClip* clip) {
  if (!AudioSource) return;
  if (!clip) {
    destroy(AudioSource.get());
    AudioSource = {};
    return;
  }
  AudioSource->clip = clip;
  if (Playing) Play();
}
void AudioData::Play() {
  Playing = true;
  if (!AudioSource || !AudioSource->clip) return;
  AudioSource->loop = Loop;
  if (AudioSource->isPlaying() && !Force) return;
  AudioSource->volume = Volume * Loudness;
  AudioSource->mute = false;
  AudioSource->play();
}
void AudioData::Play(f32 loudness) {
  const bool isLouder = loudness > Loudness;
  if (AudioSource && AudioSource->isPlaying() && !Force && !isLouder) return;
  Loudness = loudness;
  if (AudioSource && isLouder) AudioSource->stop();
  Play();
}
void AudioData::Stop() {
  Playing = false;
  if (!AudioSource || !AudioSource->clip) return;
  AudioSource->mute = true;
  AudioSource->stop();
}
void AudioData::SetVolume(i32 percent) {
  Volume = f32(percent) / 100;
  if (AudioSource) AudioSource->volume = Volume * Loudness;
}

// ---- life ---------------------------------------------------------------------------------------------------------
void AudioManager::InitInstance() {
  for (Type t : {Type::Music, Type::Sound, Type::Ambient}) {
    _maxVolume[size_t(t)] = the<AudioMixer>().level(levelOf(t)).value_or(0);
    HandleVolume(t, stored(t, 100));
  }
  SceneLoader::OnLoadScene().on(this, &AudioManager::HandleLoadScene);
  auto& settings = the<GlobalSettingsEvents>();
  settings.OnMusicVolume.on(this, &AudioManager::HandleMusicVolume);
  settings.OnSoundVolume.on(this, &AudioManager::HandleSoundVolume);
  settings.OnAmbientVolume.on(this, &AudioManager::HandleAmbientVolume);
  if (_playClipCommonEvent) _playClipCommonEvent->OnEventRaised.on(this, [this](std::string name) { Play(name); });
  if (_playClipEvent)
    _playClipEvent->OnEventRaised.on(this, [this](AudioEventData d) { Play(d.Path, d.Asset, d.Loop, d.Force, d.Loudness); });
  the<UISounds>().OnPlay.on(this, [this](const std::string& name) { PlayForce(name); });
  AssetManager::OnAddAssetBundle().on(this, [this](sv id) {  // what was missing may be there now
    if (id == AssetBundleID::SOUND) std::erase_if(AudioDataList, [](auto& d) { return !d.second.AudioSource; });
  });
  HandleLoadScene(SceneLoader::kLogin);
}
void AudioManager::onFocus(bool on) { SetFullMute(!on, Unfocused); }

void AudioManager::HandleLoadScene(i32 scene) {
  if (scene == SceneLoader::kGameplay) MainSceneSource->stop();
  else if (!MainSceneSource->isPlaying()) MainSceneSource->play();
}

// ---- sounds -------------------------------------------------------------------------------------------------------
void AudioManager::PlayClip(AudioEventData d) {
  auto* audio = Instance();
  if (audio && audio->_playClipEvent && d.Loudness > 0) audio->_playClipEvent->RaiseEvent(std::move(d));
}
AudioData* AudioManager::GetAudioData(sv key) {
  auto i = AudioDataList.find(key);
  return i == AudioDataList.end() ? nullptr : &i->second;
}
void AudioManager::Play(const std::string& path, const std::string& file, bool loop, bool force, f32 loudness) {
  if (file.empty()) return;
  std::string key = path + file;
  if (auto* d = GetAudioData(key)) {
    d->Loop = loop, d->Force = force;
    return d->Play(loudness);
  }
  auto* source = object->add<AudioSource>();
  source->group = the<AudioMixer>().group("Effects");
  AudioDataList[key] = {key, loop, force, true, source, 0, loudness};
  start(LoadClipC(path, file));
}
Routine AudioManager::LoadClipC(std::string path, std::string file) {
  auto load = AssetManager::LoadClipAsync(AssetBundleID::SOUND, path, file);
  if (load && !load->done) co_await load;
  auto* d = GetAudioData(path + file);
  if (!d) co_return;
  auto* clip = dynamic_cast<AudioClip*>(AssetManager::GetAsyncObject(load));
  if (clip) d->SetVolume(100);
  d->Begin(clip);
}

// ---- volumes ------------------------------------------------------------------------------------------------------
void AudioManager::SetVolume(Type t, i32 percent) {
  f32 decibels = mix(kQuietest, _maxVolume[size_t(t)], clamp01(f32(percent) / 100));
  the<AudioMixer>().setLevel(levelOf(t), decibels == kQuietest ? kSilence : decibels);
}
void AudioManager::HandleVolume(Type t, i32 percent) {
  if (percent != 0) _previousValue[size_t(t)] = percent;
  SetVolume(t, percent);
}
bool AudioManager::IsMuted(Type t) const { return the<AudioMixer>().level(levelOf(t)).value_or(0) <= kQuietest; }

void AudioManager::SwitchMute(std::initializer_list<Type> types) {
  bool muted = IsMuted(*types.begin());
  for (Type t : types) {
    i32& before = _previousValue[size_t(t)];
    if (!muted) before = stored(t, 100);
    SettingsManager::UpdateSetting(kSettings[size_t(t)], !muted ? 0 : before ? before : 100);
  }
  for (Type t : types) SetVolume(t, stored(t, 0));
}
void AudioManager::SwitchMusicMute() { SwitchMute({Type::Music}); }
void AudioManager::SwitchSoundMute() { SwitchMute({Type::Sound, Type::Ambient}); }
void AudioManager::SetFullMute(bool on, MuteReason why) {
  _muteReasons = u8(on ? _muteReasons | why : _muteReasons & ~why);
  the<AudioMixer>().setLevel(kMaster, _muteReasons ? kSilence : 0);
}

// ---- footsteps ----------------------------------------------------------------------------------------------------
void AudioManager::BeginMovementSound(std::function<PlayerSteps()> now) {
  if (!_movementSoundRoutine.running()) _movementSoundRoutine = start(MovementSoundC(std::move(now)));
}
void AudioManager::EndMovementSound() { _movementSoundRoutine.stop(); }

Routine AudioManager::MovementSoundC(std::function<PlayerSteps()> now) {
  PlayerSteps me = now();
  if (!me.there) co_return;
  if (!me.swims) co_await seconds(0.2);
  while ((me = now()).there) {
    if (me.flies || me.sound == MovementSound::None) {
      co_await nextFrame();
      continue;
    }
    auto [steps, time] = cadenceOf(me.sound);
    for (; steps > 0; --steps, me.sound = nextOf(me.sound)) {
      Play(std::string(nameOf(me.sound)));
      co_await seconds(time);
    }
  }
}
