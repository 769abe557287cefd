// Short films: Ogg Theora, with Vorbis sound if there is any, drawn into a texture.
#pragma once
#include "engine/audio/source.h"
#include "engine/render/sprite.h"

struct VideoClip : Asset {
  std::shared_ptr<const Bytes> ogg;
  std::unique_ptr<AudioClip> sound;  // none: silent
  static VideoClip* find(sv name);
};

class VideoReader {
 public:
  explicit VideoReader(std::shared_ptr<const Bytes> ogg);  // throws std::runtime_error
  ~VideoReader();
  int width() const;
  int height() const;
  bool picture(f64 second, Picture&);  // the one shown then, never an earlier one; false: the film is over

 private:
  struct Inside;
  std::unique_ptr<Inside> in_;
};

struct VideoPlayer : Component {
  Ref<VideoClip> clip;
  bool loop = false;
  Ref<AudioSource> source;  // for its sound

  void prepare();  // its first picture comes some frames later
  bool prepared() const { return prepared_; }
  void play();
  void stop();
  bool isPlaying() const { return playing_; }
  Texture* texture() { return &texture_; }

  void onFrame() override;

 private:
  void ask();
  Texture texture_;
  std::shared_ptr<VideoReader> reader_;  // one job at a time has it
  f64 time_ = 0;
  bool prepared_ = false, playing_ = false, asked_ = false;
};
