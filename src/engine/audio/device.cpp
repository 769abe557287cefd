#include "engine/audio/device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include "engine/core/log.h"

namespace {
constexpr int kRate = 48000, kPiecesAhead = 5;
constexpr size_t kPiece = 12000;  // samples of one channel that a long sound decodes at a time
constexpr size_t kMostVoices = 128;
constexpr f32 kMiddle = 0.85f;  // what the device leaves of a mono sound that comes from everywhere

struct PlayingVoice {
  u32 id = 0;
  ALuint source = 0;
  std::shared_ptr<const Sound> sound;
  VoiceState state;
  bool loop = false;
  f64 from = 0;
  f32 fade = 1, fadeSpeed = 0;          // a second; below 0 it ends the voice
  bool waits = true;                    // short: for its samples
  std::unique_ptr<SoundReader> reader;  // long
  bool lent = false, readToEnd = false;
};
void sayNothing(const char*, int, const char*, int, const char*, ...) {}
// Once is enough: without a card, ALSA prints nine lines for every attempt to open one.
void quietDriver() {
  void* alsa = dlopen("libasound.so.2", RTLD_LAZY | RTLD_NOLOAD);
  if (!alsa) return;
  if (auto set = reinterpret_cast<int (*)(decltype(&sayNothing))>(dlsym(alsa, "snd_lib_error_set_handler"))) set(sayNothing);
  dlclose(alsa);
}
ALenum formatOf(const Sound& s) { return s.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }
}  // namespace

// The main thread steers the voices, another one decodes. Whoever touches them holds the lock; decoding goes on without it.
struct AudioDevice::Inside {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool inMemory = false;
  std::atomic<bool> open = false;

  mutable std::mutex lock;
  std::condition_variable wake;
  std::vector<PlayingVoice> voices;
  std::map<std::shared_ptr<const Sound>, ALuint> decoded;  // short sounds
  u32 lastId = 0, lostUpTo = 0;
  bool stop = false;
  std::thread thread;

  PlayingVoice* find(u32 id) {
    for (auto& v : voices)
      if (v.id == id) return &v;
    return nullptr;
  }
  bool begin(ALCdevice* d, const ALCint* wishes) {
    if (!d) return false;
    ALCcontext* c = alcCreateContext(d, wishes);
    if (!c || !alcMakeContextCurrent(c)) {
      if (c) alcDestroyContext(c);
      alcCloseDevice(d);
      return false;
    }
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    alListenerf(AL_GAIN, 1 / kMiddle);
    std::lock_guard held(lock);
    device = d, context = c, open = true;
    return true;
  }
  void close() {
    std::lock_guard held(lock);
    if (!device) return;
    for (auto& v : voices) free(v);
    for (auto& [sound, buffer] : decoded) alDeleteBuffers(1, &buffer);
    voices.clear(), decoded.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    device = nullptr, context = nullptr, open = inMemory = false;
    lostUpTo = lastId;
  }
  void apply(PlayingVoice& v) {
    const VoiceState& s = v.state;
    bool stereo = v.sound->channels == 2;
    alSourcef(v.source, AL_GAIN, std::clamp(s.gain * v.fade, 0.f, 1.f) * (stereo ? kMiddle : 1));
    alSourcei(v.source, AL_DIRECT_CHANNELS_SOFT, stereo);
    alSourcef(v.source, AL_PITCH, std::clamp(s.pitch, 0.25f, 4.f));
    alSourcei(v.source, AL_SOURCE_RELATIVE, !s.placed);
    alSourcef(v.source, AL_ROLLOFF_FACTOR, s.placed ? 1.f : 0.f);
    alSourcef(v.source, AL_REFERENCE_DISTANCE, s.nearest);
    alSourcef(v.source, AL_MAX_DISTANCE, std::max(s.farthest, s.nearest + 0.01f));
    if (s.placed) alSource3f(v.source, AL_POSITION, s.at.x, s.at.y, -s.at.z);
    else alSource3f(v.source, AL_POSITION, 0, 0, 0);
    ALint now;
    alGetSourcei(v.source, AL_SOURCE_STATE, &now);
    if (s.paused && now == AL_PLAYING) alSourcePause(v.source);
    if (!s.paused && (now == AL_PAUSED || (now == AL_INITIAL && hasPieces(v)))) alSourcePlay(v.source);
  }
  static bool hasPieces(const PlayingVoice& v) {  // of a long sound
    ALint queued;
    alGetSourcei(v.source, AL_BUFFERS_QUEUED, &queued);
    return v.sound->isLong() && queued > 0;
  }
  void free(PlayingVoice& v) {
    alSourceStop(v.source);
    freePlayed(v);
    alSourcei(v.source, AL_BUFFER, 0);
    alDeleteSources(1, &v.source);
  }
  static void freePlayed(PlayingVoice& v) {
    if (!v.reader && !v.lent) return;
    ALint n = 0;
    for (alGetSourcei(v.source, AL_BUFFERS_PROCESSED, &n); n > 0; --n) {
      ALuint buffer;
      alSourceUnqueueBuffers(v.source, 1, &buffer);
      alDeleteBuffers(1, &buffer);
    }
  }
  static bool ended(const PlayingVoice& v) {
    if (v.fadeSpeed < 0 && v.fade <= 0) return true;
    if (v.sound->isLong() ? !v.readToEnd : v.waits) return false;
    ALint state;
    alGetSourcei(v.source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED || state == AL_INITIAL;
  }

  // ---- decoding: one piece of work at a time; false when there is none
  bool decodeSome() {
    std::unique_lock held(lock);
    for (auto& v : voices) {
      if (!v.sound->isLong()) {
        if (!v.waits) continue;
        if (auto d = decoded.find(v.sound); d != decoded.end()) playShort(v, d->second);
        else decodeWhole(v.sound, held);
        return true;
      }
      if (v.readToEnd || v.lent) continue;
      freePlayed(v);
      ALint queued;
      alGetSourcei(v.source, AL_BUFFERS_QUEUED, &queued);
      if (queued >= kPiecesAhead) continue;
      decodePiece(v, held);
      return true;
    }
    return false;
  }
  void playShort(PlayingVoice& v, ALuint buffer) {
    alSourcei(v.source, AL_BUFFER, ALint(buffer));
    alSourcei(v.source, AL_LOOPING, v.loop);
    if (v.from > 0) alSourcef(v.source, AL_SEC_OFFSET, f32(v.from));
    v.waits = false;
    alSourcePlay(v.source);
    if (v.state.paused) alSourcePause(v.source);
  }
  void decodeWhole(std::shared_ptr<const Sound> s, std::unique_lock<std::mutex>& held) {
    held.unlock();
    std::vector<i16> samples(s->length * size_t(s->channels));
    SoundReader(s).read(samples, false);  // what is damaged stays silent
    held.lock();
    ALuint buffer;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, formatOf(*s), samples.data(), ALsizei(samples.size() * 2), s->rate);
    decoded.emplace(s, buffer);
  }
  void decodePiece(PlayingVoice& voice, std::unique_lock<std::mutex>& held) {
    u32 id = voice.id;
    auto sound = voice.sound;
    auto reader = std::move(voice.reader);
    bool loop = voice.loop;
    f64 from = voice.from;
    voice.lent = true;
    held.unlock();
    if (!reader) reader = std::make_unique<SoundReader>(sound, from);
    std::vector<i16> samples(kPiece * size_t(sound->channels));
    samples.resize(reader->read(samples, loop));
    held.lock();
    PlayingVoice* v = find(id);
    if (!v) return;
    v->reader = std::move(reader), v->lent = false;
    if (samples.empty()) {
      v->readToEnd = true;
      return;
    }
    ALuint buffer;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, formatOf(*sound), samples.data(), ALsizei(samples.size() * 2), sound->rate);
    alSourceQueueBuffers(v->source, 1, &buffer);
    ALint state;
    alGetSourcei(v->source, AL_SOURCE_STATE, &state);
    if (!v->state.paused && state != AL_PLAYING) alSourcePlay(v->source);  // the first piece, or it came too late
  }
  void work() {
    constexpr std::chrono::seconds kFirst(3), kLongest(60);  // each attempt without a card costs time
    for (auto pause = kFirst;;) {
      bool served = begin(alcOpenDevice(nullptr), nullptr);
      if (served) serve(), pause = kFirst;
      else if (pause == kFirst) log(Log::Info, "No sound: no device could be opened"), quietDriver();
      std::unique_lock held(lock);
      if (wake.wait_for(held, pause, [&] { return stop; })) return;
      if (!served) pause = std::min(pause * 2, kLongest);
    }
  }
  void serve() {  // until the card is gone, or the program ends
    for (ALCint connected = 1;;) {
      while (decodeSome()) {}
      {
        std::unique_lock held(lock);
        if (!stop) wake.wait_for(held, std::chrono::milliseconds(50));
        if (stop) return;
      }
      alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
      if (connected) continue;
      log(Log::Info, "The sound card is gone");
      return close();
    }
  }
};

AudioDevice::AudioDevice() : in_(std::make_unique<Inside>()) {}
AudioDevice::~AudioDevice() {
  {
    std::lock_guard held(in_->lock);
    in_->stop = true;
  }
  in_->wake.notify_all();
  if (in_->thread.joinable()) in_->thread.join();
  in_->close();
}

void AudioDevice::openCard() {
  if (in_->thread.joinable() || in_->open) return;
  setenv("ALSOFT_LOGLEVEL", "0", 0);  // we say ourselves when no card can be opened
  in_->thread = std::thread([in = in_.get()] { in->work(); });
}
bool AudioDevice::openInMemory() {
  if (in_->thread.joinable() || in_->open) return false;
  const ALCint wishes[] = {
      ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, kRate, 0};
  return in_->inMemory = in_->begin(alcLoopbackOpenDeviceSOFT(nullptr), wishes);
}
void AudioDevice::closeMemory() {
  if (in_->inMemory) in_->close();
}
bool AudioDevice::isOpen() const { return in_->open; }

std::vector<f32> AudioDevice::render(f64 seconds) {
  size_t left = in_->inMemory ? size_t(seconds * kRate) : 0;
  std::vector<f32> out(left * 2);
  for (size_t at = 0; left;) {
    while (in_->decodeSome()) {}
    size_t n = std::min<size_t>(left, 800);
    alcRenderSamplesSOFT(in_->device, &out[at], ALCsizei(n));
    at += n * 2, left -= n;
    update(f64(n) / kRate);
  }
  return out;
}

AudioDevice::Voice AudioDevice::start(std::shared_ptr<const Sound> sound, const VoiceState& s, bool loop, f64 from, f32 fadeIn) {
  std::lock_guard held(in_->lock);
  if (!in_->open || !sound || in_->voices.size() >= kMostVoices) return 0;
  PlayingVoice v;
  alGetError();
  alGenSources(1, &v.source);
  if (alGetError() != AL_NO_ERROR) return 0;
  v.id = ++in_->lastId, v.sound = std::move(sound), v.state = s, v.loop = loop, v.from = from;
  if (fadeIn > 0) v.fade = 0, v.fadeSpeed = 1 / fadeIn;
  in_->apply(v);
  in_->voices.push_back(std::move(v));
  in_->wake.notify_one();
  return in_->lastId;
}
void AudioDevice::change(Voice id, const VoiceState& s) {
  std::lock_guard held(in_->lock);
  if (auto* v = in_->find(id)) v->state = s, in_->apply(*v);
}
void AudioDevice::end(Voice id, f32 fadeOut) {
  std::lock_guard held(in_->lock);
  if (auto* v = in_->find(id)) v->fadeSpeed = -1 / std::max(fadeOut, 0.001f);
}
bool AudioDevice::playing(Voice id) const {
  std::lock_guard held(in_->lock);
  auto* v = in_->find(id);
  return v && v->fadeSpeed >= 0 && !Inside::ended(*v);
}
bool AudioDevice::lost(Voice id) const {
  std::lock_guard held(in_->lock);
  return id <= in_->lostUpTo;
}
void AudioDevice::placeListener(Vec3 at, Quat facing) {
  std::lock_guard held(in_->lock);
  if (!in_->open) return;
  Vec3 ahead = facing * Vec3{0, 0, 1}, up = facing * Vec3{0, 1, 0};
  const f32 turned[] = {ahead.x, ahead.y, -ahead.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, at.x, at.y, -at.z);
  alListenerfv(AL_ORIENTATION, turned);
}
void AudioDevice::update(f64 seconds) {
  std::lock_guard held(in_->lock);
  if (!in_->open) return;
  std::erase_if(in_->voices, [&](PlayingVoice& v) {
    if (v.fadeSpeed != 0) {
      v.fade = clamp01(v.fade + v.fadeSpeed * f32(seconds));
      if (v.fadeSpeed > 0 && v.fade >= 1) v.fadeSpeed = 0;
      in_->apply(v);
    }
    if (!Inside::ended(v)) return false;
    in_->free(v);
    return true;
  });
  std::erase_if(in_->decoded, [](auto& d) {
    if (d.first.use_count() > 1) return false;  // a clip or a voice still knows it
    alDeleteBuffers(1, &d.second);
    return true;
  });
}
