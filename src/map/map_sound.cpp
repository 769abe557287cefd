#include "map/map_sound.h"

#include "engine/audio/mixer.h"
#include "engine/core/chance.h"
#include "map/map_editor.h"

CONTENT_COMPONENT(MapSoundManager, Component, _updatePositionEvent, _updateSafeZoneEvent, _insideRoofEvent, _audioClipEvent,
                  _background, _ambience, _area, _backgroundAudioSource, _areaAudioSource)

static constexpr i32 kUsual = 0, kUnderRoofs = -1;

static void change(AudioSource& s, AudioClip* clip, bool loop) {
  if (s.clip == clip) return;
  s.stop();
  s.clip = clip;
  s.loop = loop;
  if (clip) s.play();
}

void MapSoundManager::onCreate() {
  auto route = [this](Ref<AudioSource>& s, sv group) {
    constexpr f32 kFade = 1.5f;
    if (!s) {
      s = object->add<AudioSource>();
      s->fade = kFade;
    }
    s->group = the<AudioMixer>().group(group);
  };
  route(_backgroundAudioSource, "Music");
  route(_areaAudioSource, "Ambient");
  for (auto& a : _ambience) route(a.Source, "Ambient");

  _insideRoofEvent->OnEventRaised.on(this, &MapSoundManager::HandleInsideRoof);
  _updatePositionEvent->OnEventRaised.on(this, [this](Vec2 p) { HandleUpdatePosition(p.x, p.y); });
  _updateSafeZoneEvent->OnEventRaised.on(this, &MapSoundManager::HandleUpdateSafeZone);
  _audioClipEvent->OnEventRaised.on(this, [this](Ref<AudioClip> c, bool loop) { HandlePlayAudioClip(c.get(), loop); });
  if (auto* map = object->above<MapEditor>())
    map->OnPlayBackground.on(this, [this](i32 id, bool loop) { PlayBackground(id, loop); });
  PlayBackground(kUsual, true);
  PlayAmbience(false);
}

// ---- music
AudioClip* MapSoundManager::GetBackground(i32 id) const {
  for (auto& b : _background)
    if (b.Id == id) return b.Clip.get();
  return nullptr;
}
void MapSoundManager::PlayBackground(i32 id, bool loop) {
  if (id == kUsual && _isRoof) return;
  AudioClip* clip = GetBackground(id);
  if (clip) _backgroundId = id;
  PlayBackground(clip, loop);
}
void MapSoundManager::PlayBackground(AudioClip* clip, bool loop) { change(*_backgroundAudioSource, clip, loop); }

void MapSoundManager::HandleInsideRoof(bool inside) {
  _isRoof = inside;
  if (inside) {
    PlayBackground(kUnderRoofs, true);
    StopAmbience();
  } else {
    PlayBackground(_backgroundId == kUnderRoofs ? kUsual : _backgroundId, true);
    PlayAmbience(!_isSafe);
  }
}

// ---- loops
void MapSoundManager::HandleUpdateSafeZone(bool safe) {
  if (safe == _isSafe) return;
  _isSafe = safe;
  PlayAmbience(!safe);
}
void MapSoundManager::PlayAmbience(bool battle) {
  for (auto& a : _ambience) change(*a.Source, _isRoof || (a.Battle && !battle) ? nullptr : a.Clip.get(), true);
}
void MapSoundManager::StopAmbience() {
  for (auto& a : _ambience) change(*a.Source, nullptr, false);
}
AudioClip* MapSoundManager::GetAreaSound(f32 x, f32 z) const {
  for (auto& a : _area)
    if (x >= a.X1 && x <= a.X2 && z >= a.Y1 && z <= a.Y2) return a.Clip.get();
  return nullptr;
}
void MapSoundManager::HandleUpdatePosition(f32 x, f32 z) { change(*_areaAudioSource, GetAreaSound(x, z), true); }
void MapSoundManager::HandlePlayAudioClip(AudioClip* clip, bool loop) {
  if (clip && !loop) _areaAudioSource->playOnce(clip);
}

// ---- props
namespace {
struct MapObjectSound : Component {
  Ref<AudioClip> _audioClip;
  AudioClip* Clip() const { return _audioClip.get(); }
};
CONTENT_COMPONENT(MapObjectSound, Component, _audioClip)

struct EnvironmentSound : Component {  // once, or again and again
  std::string Clip;
  bool Loop = false;
  f32 LoopDelay = 0, LoopDelayMax = 0;  // seconds, any time between the two

  void onCreate() override {
    if (!(LoopDelayMax > 0)) LoopDelayMax = LoopDelay;
  }
  void onEnable() override {
    if (Loop) start(PlayC());
    else Play();
  }
  void onDisable() override { stopRoutines(); }

 private:
  void Play() {
    if (auto* audio = AudioManager::Instance()) audio->Play(Clip);
  }
  Routine PlayC() {
    for (;;) {
      Play();
      if (LoopDelay > 0) co_await seconds(the<Chance>().between(LoopDelay, LoopDelayMax));
      else co_await nextFrame();
    }
  }
};
CONTENT_COMPONENT(EnvironmentSound, Component, Clip, Loop, LoopDelay, LoopDelayMax)
}  // namespace
