#include "app/audio_manager.h"

#include "app/gameplay_settings.h"
#include "assets/asset_bundle_id.h"
#include "assets/scene_loader.h"
#include "client/start.h"
#include "engine/audio/mixer.h"
#include "engine/core/hooks.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"

namespace {
Bytes silence(f64 seconds) { return writeSound(std::vector<f32>(size_t(seconds * 8000)), 1, 8000, 0.1f); }

struct AudioManagerTest : ClientTest {
  AudioManager* audio = nullptr;

  AudioManagerTest() {
    BundleWriter builtIn, sounds;
    builtIn.add("theme", EntryType::Sound, silence(5));
    for (auto name : {"iButtonClick", "Bow", "pHorseStep1", "pHorseStep2", "pHorseStep3", "pSwim"})
      sounds.add(name, EntryType::Sound, silence(0.5));
    openContents(Bundle::read(builtIn.finish(), "built-in"), true);
    AssetManager::AddAssetBundle(AssetBundleID::SOUND, Bundle::read(sounds.finish(), "sound"));
    the<AudioMixer>().read(
        "Master = Master Volume, 0\nMaster/Music = Music Volume, 0\nMaster/Effects = Sound Volume, -10\n"
        "Master/Ambient = Ambient Volume, -50",
        "mixer");
  }
  void begin() {
    auto* o = object("audio");
    o->setActive(false);
    audio = o->add<AudioManager>();
    auto* music = object("music")->add<AudioSource>();
    music->clip = AudioClip::find("theme"), music->loop = true;
    audio->MainSceneSource = music;
    o->setActive(true);
  }
  bool hears(sv key) {
    auto* d = audio->GetAudioData(key);
    return d && d->AudioSource && d->AudioSource->isPlaying();
  }
  f32 level(sv name) { return the<AudioMixer>().level(name).value(); }
};
}  // namespace

TEST_F(AudioManagerTest, VolumesMapToDecibels) {
  SettingsManager::UpdateSetting(SettingId::SoundVolume, 50);
  begin();
  EXPECT_FLOAT_EQ(level("Sound Volume"), -25) << "the stored volume holds from the start";
  auto& settings = the<GlobalSettingsEvents>();
  struct {
    Signal<i32>& signal;
    sv name;
    i32 volume;
    f32 decibels;
    bool muted;
  } cases[] = {
      {settings.OnMusicVolume, "Music Volume", 100, 0, false},   {settings.OnMusicVolume, "Music Volume", 50, -20, false},
      {settings.OnMusicVolume, "Music Volume", 0, -80, true},    {settings.OnMusicVolume, "Music Volume", 300, 0, false},
      {settings.OnSoundVolume, "Sound Volume", 100, -10, false}, {settings.OnAmbientVolume, "Ambient Volume", 100, -50, true}};
  for (auto& c : cases) {
    c.signal.raise(c.volume);
    EXPECT_FLOAT_EQ(level(c.name), c.decibels) << c.name << " " << c.volume;
    EXPECT_EQ(c.name == "Music Volume"   ? audio->IsMusicMuted()
              : c.name == "Sound Volume" ? audio->IsSoundMuted()
                                         : audio->IsAmbientMuted(),
              c.muted);
  }
}

TEST_F(AudioManagerTest, MuteSwitchesRestoreWhatWasSet) {
  SettingsManager::UpdateSetting(SettingId::MusicVolume, 0);
  SettingsManager::UpdateSetting(SettingId::AmbientVolume, 30);
  begin();
  auto setting = [](SettingId id) { return SettingsManager::GetInt(id, -1); };
  audio->SwitchMusicMute();
  EXPECT_EQ(setting(SettingId::MusicVolume), 100) << "no other volume was ever seen";
  audio->HandleMusicVolume(70);
  SettingsManager::UpdateSetting(SettingId::MusicVolume, 70);
  audio->SwitchMusicMute();
  EXPECT_EQ(setting(SettingId::MusicVolume), 0);
  EXPECT_FLOAT_EQ(level("Music Volume"), -80);
  audio->SwitchMusicMute();
  EXPECT_EQ(setting(SettingId::MusicVolume), 70);

  audio->SwitchSoundMute();
  EXPECT_EQ(setting(SettingId::SoundVolume), 0);
  EXPECT_EQ(setting(SettingId::AmbientVolume), 0);
  audio->SwitchSoundMute();
  EXPECT_EQ(setting(SettingId::SoundVolume), 100);
  EXPECT_EQ(setting(SettingId::AmbientVolume), 30);
}

TEST_F(AudioManagerTest, ASoundNeverOverlapsItself) {
  AudioManager::PlayClip("iButtonClick");  // nobody there: nothing
  begin();
  kPlayClip->RaiseEvent("iButtonClick");
  EXPECT_TRUE(hears("iButtonClick"));
  frames(3, 0.1);
  AudioManager::PlayClip("iButtonClick");  // still playing: ignored
  frames(3, 0.1);
  EXPECT_FALSE(hears("iButtonClick"));
  AudioManager::PlayClip({"Attack/", "Bow"});
  frames(3, 0.1);
  AudioManager::PlayClip({"Attack/", "Bow", true});  // from the beginning
  frames(3, 0.1);
  EXPECT_TRUE(hears("Attack/Bow"));
  audio->Play("unknown");
  audio->Play("unknown");
  EXPECT_FALSE(audio->GetAudioData("unknown")->AudioSource);
  BundleWriter more;
  more.add("unknown", EntryType::Sound, silence(0.5));
  AssetManager::AddAssetBundle(AssetBundleID::SOUND, Bundle::read(more.finish(), "sound"));
  audio->Play("unknown");
  frames(1);
  EXPECT_TRUE(hears("unknown")) << "a bundle that came later had it";
  audio->Play(UIClip::None);
  EXPECT_FALSE(audio->GetAudioData("None"));
}

TEST_F(AudioManagerTest, AFarBlowDoesNotSwallowANearOne) {
  begin();
  auto strike = [&](f32 loudness) {
    AudioManager::PlayClip({.Path = "Attack/", .Asset = "Bow", .Loudness = loudness});
    frames(3, 0.1);
    return audio->GetAudioData("Attack/Bow")->AudioSource->volume;
  };
  EXPECT_FLOAT_EQ(strike(0.25f), 0.25f);
  EXPECT_FLOAT_EQ(strike(1), 1);
  EXPECT_FLOAT_EQ(strike(0.25f), 1) << "the near one still plays";
  frames(5, 0.1);
  EXPECT_FLOAT_EQ(strike(0.25f), 0.25f);
}

TEST_F(AudioManagerTest, StepsFollowTheirCadence) {
  begin();
  PlayerSteps me{true, false, false, MovementSound::pHorseStep1};
  auto steps = [&] { return me; };
  audio->BeginMovementSound(steps);
  audio->BeginMovementSound(steps);
  std::string heard;
  std::set<std::string> before;
  for (int i = 0; i < 44; ++i) {  // 1.1 s
    frames(1, 0.025);
    for (std::string s : {"1", "2", "3"}) {
      bool on = hears("pHorseStep" + s);
      if (on && before.insert(s).second) heard += s;
      if (!on) before.erase(s);
    }
  }
  EXPECT_EQ(heard, "12312");
  me.there = false;
  frames(20, 0.1);
  me = {true, true, false, MovementSound::pSwim};
  audio->EndMovementSound();
  EXPECT_FALSE(hears("pSwim"));
  audio->BeginMovementSound(steps);
  EXPECT_TRUE(hears("pSwim")) << "swimming sounds at once";
}

TEST_F(AudioManagerTest, MenuMusicPlaysOutsideTheWorldAndEverythingStopsWithoutFocus) {
  begin();
  auto& music = *audio->MainSceneSource;
  EXPECT_TRUE(music.isPlaying());
  audio->HandleLoadScene(SceneLoader::kGameplay);
  EXPECT_FALSE(music.isPlaying());
  audio->HandleLoadScene(SceneLoader::kCharacterSelect);
  EXPECT_TRUE(music.isPlaying());
  the<Hooks>().focus(false);
  EXPECT_FLOAT_EQ(level("Master Volume"), -80);
  audio->SetFullMute(true, AudioManager::Saver);
  the<Hooks>().focus(true);
  EXPECT_FLOAT_EQ(level("Master Volume"), -80) << "the saver still holds";
  audio->SetFullMute(false, AudioManager::Saver);
  EXPECT_FLOAT_EQ(level("Master Volume"), 0);
}

TEST(AudioStart, TheMenuMusicIsHeardWithTheContentAsItIsShipped) {
  setenv("BUNDLES", kBundles, 1);
  Client client;
  openBuiltIn();
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  the<Scenes>().load("scene-update");
  f64 power = 0;
  size_t n = 0;
  for (int i = 0; i < 100; ++i) {
    the<Frame>().run(0.05);
    for (f32 x : the<AudioDevice>().render(0.05)) power += x * x, ++n;
  }
  ASSERT_TRUE(AudioManager::Instance());
  f64 decibels = 10 * std::log10(power / f64(n));
  EXPECT_GT(decibels, -50);
  EXPECT_LT(decibels, -15);
}

TEST(AudioStart, ACrowdedFightDoesNotOverdriveTheOutput) {
  setenv("BUNDLES", kBundles, 1);
  Client client;
  openBuiltIn();
  ASSERT_TRUE(the<AudioDevice>().openInMemory());
  the<Scenes>().load("scene-update");
  AssetManager::AddAssetBundle(AssetBundleID::SOUND, Bundle::open(std::filesystem::path(kBundles) / "content" / "sound"));
  the<Frame>().run(0.05);
  f32 peak = 0;
  for (int i = 0; i < 200; ++i) {
    if (i % 6 == 0) {  // all at once, as when one strikes among many
      for (int k : {i % 5, (i + 2) % 5, (i + 3) % 5}) AudioManager::PlayClip({"Attack/", str("MeleeHit", 1 + k)});
      for (auto* name : {"Skill_Weapon01", "Skill_Weapon02", "Bow"}) AudioManager::PlayClip({"Attack/", name});
      for (auto* name : {"RamHurt", "GolemAttack", "BoarDie"}) AudioManager::PlayClip({"Monster/", name});
      AudioManager::PlayClip(str("Interrupt0", 1 + i % 5));
    }
    the<Frame>().run(0.05);
    for (f32 x : the<AudioDevice>().render(0.05)) peak = std::max(peak, std::abs(x));
  }
  EXPECT_GT(peak, 0.2f);
  EXPECT_LT(peak, 1);
}

TEST(AudioStart, TheMenuBeginsShutAndItsButtonsMute) {
  setenv("BUNDLES", kBundles, 1);
  Client client;
  openBuiltIn();
  the<Scenes>().load("scene-update");
  the<Frame>().run(0.05);
  auto* menu = Template::find("audio-menu")->make(the<Scenes>().current());
  auto* picture = menu->find("music")->find("picture")->get<Image>();
  the<Frame>().run(0.05);
  auto press = [&](sv button) { menu->find(button)->get<Button>()->onClick.raise(); };
  EXPECT_FALSE(menu->find("music")->active());
  press("toggle");
  EXPECT_TRUE(menu->find("music")->active());
  EXPECT_EQ(picture->shown()->name, "icon-music");
  press("music");
  EXPECT_EQ(picture->shown()->name, "icon-music-off");
  EXPECT_TRUE(AudioManager::Instance()->IsMusicMuted());
  EXPECT_FALSE(AudioManager::Instance()->IsSoundMuted());
}
