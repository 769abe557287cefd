/*
 * Keeps sources and device voices in step. play() and playOnce() start voices and enter the source
 * in the list of AudioSources, whose update at the end of each frame moves the listener, then the
 * sources, then the device. A source counts its own time, so it can end without a card or rejoin
 * its sound in the right place.
 */
#include "engine/audio/source.h"

#include "engine/audio/mixer.h"
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"

COMPONENT(AudioSource, Component, clip, group, volume, pitch, loop, mute, playOnEnable, placed, nearest, farthest, fade, play,
          stop, pause, resume)
COMPONENT(AudioListener, Component)

static constexpr f32 kNoClick = 0.02f;  // seconds in which a sound that is cut off fades

AudioSources::AudioSources() { the<Frame>().at(Moment::EndOfFrame).on(this, &AudioSources::update); }
void AudioSources::update() {
  auto& device = the<AudioDevice>();
  f64 passed = Time::unscaledDelta();
  if (listener_) device.placeListener(listener_->object->position(), listener_->object->rotation());
  std::erase_if(sounding_, [&](Ref<AudioSource>& s) {
    if (!s) return true;
    s->update(passed);
    // A paused source still has playing_ set and therefore stays in the list.
    return !s->playing_ && s->once_.empty();
  });
  device.update(passed);
}

void AudioSources::add(AudioSource* s) {
  if (std::ranges::find(sounding_, s) == sounding_.end()) sounding_.push_back(s);
}

void AudioListener::onEnable() { the<AudioSources>().listener_ = this; }

VoiceState AudioSource::state() const {
  f32 gain = mute ? 0 : volume * the<AudioMixer>().gain(group);
  return {gain, pitch, paused_, placed, placed ? object->position() : Vec3{}, nearest, farthest};
}
void AudioSource::play() {
  // Comes before the checks, so play() without a clip still ends the old sound.
  stop();
  if (!clip || !isRunning()) return;
  sound_ = clip->sound;
  playing_ = true, elapsed_ = 0;
  voice_ = the<AudioDevice>().start(sound_, state(), loop, 0, fade);
  the<AudioSources>().add(this);
}
void AudioSource::playOnce(AudioClip* c) {
  if (!c || !isRunning()) return;
  if (auto v = the<AudioDevice>().start(c->sound, state(), false)) once_.push_back(v);
  the<AudioSources>().add(this);
}
void AudioSource::stop() {
  if (voice_) the<AudioDevice>().end(voice_, std::max(fade, kNoClick));
  voice_ = 0, playing_ = paused_ = false;
}
void AudioSource::onEnable() {
  if (playOnEnable) play();
}
void AudioSource::onDisable() {
  stop();
  for (auto v : once_) the<AudioDevice>().end(v, kNoClick);
  once_.clear();
}
void AudioSource::update(f64 passed) {
  auto& device = the<AudioDevice>();
  std::erase_if(once_, [&](auto v) { return !device.playing(v); });
  for (auto v : once_) device.change(v, state());
  // Time stands still during a pause. The return also keeps sound_ from being read in a source
  // that has only used playOnce().
  if (!playing_ || paused_) {
    if (voice_) device.change(voice_, state());
    return;
  }
  f64 length = f64(sound_->length) / sound_->rate;
  elapsed_ += passed * f64(pitch);
  // A lost voice is not an ended one: clearing voice_ first leaves playing_ set, so the sound can
  // be started again below.
  if (device.lost(voice_)) voice_ = 0;
  if (voice_) {
    if (device.playing(voice_)) device.change(voice_, state());
    else voice_ = 0, playing_ = false;
  } else if (!loop && elapsed_ >= length) {
    playing_ = false;
  } else if ((loop || sound_->isLong()) && device.isOpen()) {  // the card opened late, came back, or had no voice left
    // A looping sound of 3 seconds with 7.5 elapsed goes on at 1.5.
    voice_ = device.start(sound_, state(), loop, std::fmod(elapsed_, length), fade);
  }
}
