// Small components around the sound: repeated sounds, the two mute buttons, films on images.
#include "app/audio_manager.h"
#include "engine/audio/video.h"
#include "engine/ui/control.h"

namespace {
// Plays one sound Count times for as long as the component is enabled. With Delay 1,
// RepeatFrequency 2 and Count 3 it sounds after 1, 3 and 5 seconds.
struct SoundRepeat : Component {
  ENUM_IN_CLASS(SoundRepeatSection, None, Attack, Monster)
  f32 Delay = 0, RepeatFrequency = 0;
  // The default of 0 plays nothing.
  i32 Count = 0;
  SoundRepeatSection SoundGroup = SoundRepeatSection::Attack;
  bool Force = true;
  std::string _assetName;

  void onEnable() override {
    if (!_assetName.empty()) start(PlayC());
  }
  // Enabling again starts from the delay with the full count.
  void onDisable() override { stopRoutines(); }

 private:
  Routine PlayC() {
    if (Delay > 0) co_await seconds(Delay);
    // The group's name becomes the folder, as in "Attack/"; None leaves the path empty.
    std::string path = SoundGroup == SoundRepeatSection::None ? "" : str(nameOf(SoundGroup), "/");
    for (i32 i = 0; i < Count; ++i) {
      AudioManager::PlayClip({path, _assetName, Force, false});
      co_await seconds(RepeatFrequency);
    }
  }
};
CONTENT_COMPONENT(SoundRepeat, Component, Delay, Count, RepeatFrequency, SoundGroup, Force, _assetName)

struct UIAudioMenu : Component {
  std::vector<Ref<Sprite>> _musicOnOff, _sfxOnOff;  // heard, muted
  Need<Image> _musicImage, _sfxImage;
  bool _visible = true;

  // Toggles once at the start, so a _visible of true begins with the buttons hidden.
  void onFirstFrame() override { ToggleMenu(); }
  void ToggleMenu() {
    _visible = !_visible;
    Refresh();
    for (Image* i : {_musicImage.get(), _sfxImage.get()}) {
      // A button above the image is switched with everything in it; without one, only the image's
      // own object is.
      auto* button = i->object->above<Button>();
      (button ? button->object : i->object)->setActive(_visible);
    }
  }
  void SwitchMusic() { Switch(&AudioManager::SwitchMusicMute); }
  void SwitchSound() { Switch(&AudioManager::SwitchSoundMute); }

 private:
  // The member pointer lets both buttons share these steps. The pictures are refreshed after the
  // switch, so they show the new state.
  void Switch(void (AudioManager::*mute)()) {
    if (auto* audio = AudioManager::Instance()) (audio->*mute)();
    Refresh();
  }
  void Refresh() {
    auto* audio = AudioManager::Instance();
    if (!audio) return;
    Show(*_musicImage, _musicOnOff, audio->IsMusicMuted());
    Show(*_sfxImage, _sfxOnOff, audio->IsSoundMuted());
  }
  // The mute state serves as index: false is 0, true is 1. A list too short for it leaves the
  // picture unchanged.
  static void Show(Image& image, const std::vector<Ref<Sprite>>& onOff, size_t muted) {
    if (muted < onOff.size()) image.setSprite(onOff[muted]);
  }
};
COMPONENT(UIAudioMenu, Component, _musicOnOff, _sfxOnOff, _musicImage, _sfxImage, _visible, ToggleMenu, SwitchMusic, SwitchSound)

struct StreamVideo : Component {
  Need<RawImage> rawImage;
  Need<VideoPlayer> videoPlayer;
  bool PlayOnAwake = true;
  std::string Bundle, Asset;
  bool Prepared = false;

  void onFirstFrame() override {
    if (PlayOnAwake) Play();
  }
  void Play() {
    // Once prepared, the film starts directly. A call during preparation starts no second routine,
    // since PrepareC plays at its end.
    if (Prepared) videoPlayer->play();
    else if (!_preparing.running()) _preparing = start(PrepareC());
  }
  void Stop() {
    if (Prepared) videoPlayer->stop();
  }

 private:
  Routine PrepareC() {
    // With no Bundle, the clip already set on the player is used.
    if (!Bundle.empty()) {
      auto load = AssetManager::LoadAssetAsync(Bundle, "", Asset, EntryType::Video);
      // Waits only for a load that exists and is still under way.
      if (load && !load->done) co_await load;
      auto* clip = dynamic_cast<VideoClip*>(AssetManager::GetAsyncObject(load));
      // A missing asset, or one that is no video, ends the routine with Prepared still false, so a
      // later Play tries again.
      if (!clip) co_return;
      videoPlayer->clip = clip;
    }
    if (!videoPlayer->clip) co_return;
    videoPlayer->prepare();
    // The texture is fetched only after the player reports that it is ready.
    co_await until([this] { return videoPlayer->prepared(); });
    Prepared = true;
    rawImage->setTexture(videoPlayer->texture());
    // Opaque white leaves the film's colours untinted.
    rawImage->setColor({1, 1, 1, 1});
    videoPlayer->play();
  }
  RoutineHandle _preparing;
};
COMPONENT(StreamVideo, Component, rawImage, videoPlayer, PlayOnAwake, Bundle, Asset, Play, Stop)

struct StreamVideoUI : Component {  // the image that shows the film has its size
  Need<VideoPlayer> VideoPlayer;
  void Play() { VideoPlayer->play(); }
};
COMPONENT(StreamVideoUI, Component, VideoPlayer, Play)
}  // namespace
