// What the renderer's parts share on the card: linked shaders, materials set on them, textures, the values of a camera.
// Included by the renderer's own .cpp files only.
#pragma once
#include "engine/render/program_store.h"
#include "engine/render/shaders.h"
#include "engine/render/sprite.h"

struct GpuShader {
  const Shader* shader = nullptr;
  Program program;
  int place = -1;  // matrix of a list of quads
  struct Slot {
    const Shader::Property* property;
    int at, textureAt, unit;  // at: of the value, or of the texture's place
  };
  std::vector<Slot> slots;
  u64 look = 0;         // of the material it carries
  bool digits = false;  // shows numbers from the glyph atlas
  u32 digitsEpoch = 0;

  void compile(const Shader&, Points, ProgramStore&);  // throws with the compiler's words
};

struct FrameValues {  // as the block Frame in content/shaders/common.glsl
  Mat4 toClip, toShadow;
  Vec4 eye, sunDirection, sun, sky, bounce, rim, fill, fog, fogRange, view;
};

class Gpu {
 public:
  enum Unit { kShadow, kPoses, kGlyphs, kSprites, kFirstOfMaterial, kUpload = 15 };

  void prepare();  // when there is a context
  void end();
  bool ready() const { return white_; }
  bool software() const { return software_; }  // there is no card: the processor draws

  GpuShader& use(const Shader&, Points);    // compiled at its first use; sets how it blends
  void expect(const Shader&, Points);       // somebody will use it: what can be done before is done now
  void apply(GpuShader&, const Material*);  // none: what the shader has by itself
  void setFrame(const FrameValues&);
  void setGlows(bool on) { glows_ = on, current_ = nullptr; }  // the picture's alpha is its glow

  void bind(int unit, u32 texture, GLenum kind = GL_TEXTURE_2D, u32 sampler = 0);
  void bindPicture(const Material&, Texture*, bool dots);  // of quads: their own, or the material's _MainTex
  u32 plain(u32 rgba, bool layers = false);                // a texture of one colour
  // meanwhile: colour of what is shown until a slow texture is there.
  u32 textureId(Texture*, bool data = false, bool layers = false, bool mipmaps = false, u32 meanwhile = 0);
  void release(Texture&);
  void forget() { bound_ = {}, current_ = nullptr; }  // something was set behind its back
  void sweep();                                       // frees textures whose owner is gone

 private:
  bool arrives(Texture&, bool data, bool layers, bool mipmaps);
  void dropUnfinished(Texture&);
  void uploadAlpha(Texture&, bool whole);
  void setDigits(const GpuShader&);
  void setBlend(const Shader&);
  std::map<std::pair<const Shader*, Points>, GpuShader> shaders_;
  GpuShader* current_ = nullptr;
  std::map<std::pair<u32, bool>, u32> plain_;
  std::unordered_map<u32, Ref<Texture>> textures_;  // on the card, by id
  std::array<std::pair<u32, u32>, 16> bound_{};     // texture and sampler, by unit
  u32 repeating_ = 0, ofDots_ = 0, frame_ = 0, white_ = 0;
  size_t uploaded_ = 0;  // bytes of slow textures in this frame
  bool glows_ = false, software_ = false;
  ProgramStore programs_;
};
